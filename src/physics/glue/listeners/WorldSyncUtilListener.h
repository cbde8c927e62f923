#pragma once

#include "physics/glue/listeners/ListenerBase.h"
#include "physics/world/IEdgeListener.h"
#include "physics/world/INodeListener.h"

namespace Kelo::Physics::Scene {

// Gives a scene object to every node and edge that the simulation makes by itself, and takes it away again.
class WorldSyncUtilListener : public ListenerBase, public INodeListener, public IEdgeListener {
    FIELDS(WorldSyncUtilListener)
    engine::Ref<engine::SceneObject> container;  // where they go; its own object when none is set

    void Created() override;
    void OnNodeAdded(NodeHandle& n) override;
    void OnNodeRemoved(NodeHandle& n) override;
    void OnEdgeAdded(EdgeHandle& e) override;
    void OnEdgeRemoved(EdgeHandle& e) override;
    void OnEdgeDetachedFromNode(EdgeHandle&, NodeHandle&) override {}
    void OnEdgeAttachedToNode(EdgeHandle&, NodeHandle&) override {}
};

}  // namespace Kelo::Physics::Scene
