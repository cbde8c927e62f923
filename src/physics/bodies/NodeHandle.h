#pragma once

#include <memory>
#include <vector>

#include "physics/solver/SolverNode.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class Node;
}

namespace Kelo::Physics {

// A node of the bridge. Its record stands in the world's array while it is in a world, and here otherwise.
class NodeHandle final : public WorldObjectImpl, public std::enable_shared_from_this<NodeHandle> {
  public:
    engine::Ref<KeloPhysics::Node> sceneNodeComponent;
    bool isAnchor = false;            // a fixed joint of the level
    bool isSplittableAnchor = false;  // and one that hydraulics may split
    float massWithoutEdges = 0.0f;    // its own, as it joined the world
    std::vector<EdgePtr> edges;       // those in the world
    std::vector<EdgePtr> pins;        // hold the parts of a split joint together

    static NodePtr Create(KeloPhysics::MotionType motionType, float mass, Kelo::Math::Vec2 position,
                          Kelo::Math::Vec2 velocityDisplacement = {});
    static NodePtr Create(const NodeDefinition& define, const NodeShapeDefinition& shapeDefine,
                          Kelo::Math::Vec2 position);
    // Its edges leave the world and are destroyed, too.
    static void DestroyNode(const NodePtr& node);

    NodeHandle() : WorldObjectImpl(Kind::Node) {}

    Solver::SolverNode& solverNode();
    const Solver::SolverNode& solverNode() const;
    Kelo::Math::Vec2& oldPos();  // before the last step, to draw the way between
    Kelo::Math::Vec2 pos() const { return solverNode().pos; }

    float mass() const;  // 0 for what cannot be moved
    float GetMassWhenDynamic() const { return m_MassWhenDynamic; }
    // Below a millionth the node stands still.
    void SetMass(float mass);
    bool isKinematic() const { return m_IsKinematic; }
    void SetKinematic(bool isKinematic);

    bool isDynamic() const override { return solverNode().invMass != 0.0f; }
    void SetWorldAndIndex(KeloPhysics::WorldRecords* newWorld, int index) override;

  private:
    friend class KeloPhysics::WorldRecords;

    Solver::SolverNode m_OwnRecord;
    Kelo::Math::Vec2 m_OwnOldPos;
    float m_MassWhenDynamic = 0.0f;
    bool m_IsKinematic = false;
};

}  // namespace Kelo::Physics
