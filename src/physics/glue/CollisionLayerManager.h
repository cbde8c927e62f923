#pragma once

#include <vector>

#include "physics/bodies/ShapeHandle.h"
#include "physics/glue/listeners/ListenerBase.h"
#include "physics/world/INodeListener.h"
#include "physics/world/IShapeListener.h"
#include "physics/world/IWorldListener.h"
#include "physics/world/WorldObjectImpl.h"

namespace Kelo::Physics::Scene {

// Decides what pieces of the bridge touch, by giving each its collision layer. The layer depends on what is
// attached: road or not, whole or debris, and whether hydraulics can split a joint. So a piece joins the
// world on a layer that touches nothing, and gets its own layer before the next step. Every piece whose shape
// was reported as changed gets its layer again in the same way.
class CollisionLayerManager : public ListenerBase,
                              public KeloPhysics::IWorldListener,
                              public INodeListener,
                              public IShapeListener {
    FIELDS(CollisionLayerManager)
    void Enabled() override;
    void Disabled() override;

    void RegisterSplittableNode(const NodePtr& n);  // for a node of a joint that hydraulics can split
    std::vector<NodePtr> splittableNodesCopy() const { return m_SplittableHandles; }

    void BeforeStep() override;
    void AfterWorldCleared() override { m_ChangedShapes.clear(); }
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override {}
    void OnNodeAdded(NodeHandle&) override {}
    void OnNodeRemoved(NodeHandle& n) override;
    void OnShapeAdded(ShapeHandleIndex s) override { m_ChangedShapes.push_back(s); }
    void OnShapeModified(ShapeHandleIndex s) override { m_ChangedShapes.push_back(s); }
    void OnShapeRemoved(ShapeHandleIndex) override {}

    KeloPhysics::Layer CalcNodeLayer(const NodeHandle& node, KeloPhysics::Layer currentLayer) const;
    KeloPhysics::Layer CalcEdgeLayer(const EdgeHandle& edge, KeloPhysics::Layer currentLayer) const;

  private:
    bool IsSplittable(const NodeHandle& node) const;

    std::vector<NodePtr> m_SplittableHandles;
    std::vector<ShapeHandleIndex> m_ChangedShapes;
};

}  // namespace Kelo::Physics::Scene
