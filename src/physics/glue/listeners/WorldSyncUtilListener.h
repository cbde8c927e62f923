#pragma once

#include "physics/glue/listeners/ListenerBase.h"
#include "physics/world/IEdgeListener.h"
#include "physics/world/INodeListener.h"

namespace Kelo::Physics::Scene {

// Makes a scene object for each node and edge that the simulation adds by itself, and destroys it when the
// node or edge leaves the world.
class WorldSyncUtilListener : public ListenerBase, public INodeListener, public IEdgeListener {
    FIELDS(WorldSyncUtilListener)
    // Parent of the new objects; by default this component's object.
    engine::Ref<engine::SceneObject> container;

    void Created() override;
    void OnNodeAdded(NodeHandle& n) override;
    void OnNodeRemoved(NodeHandle& n) override;
    void OnEdgeAdded(EdgeHandle& e) override;
    void OnEdgeRemoved(EdgeHandle& e) override;
    void OnEdgeDetachedFromNode(EdgeHandle&, NodeHandle&) override {}
    void OnEdgeAttachedToNode(EdgeHandle&, NodeHandle&) override {}
};

}  // namespace Kelo::Physics::Scene
