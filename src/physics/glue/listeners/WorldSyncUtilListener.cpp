/*
 * Keeps scene objects in step with the world's nodes and edges. A handle that already has a
 * component when it is added keeps it and gets no second object. On removal, doNotDestroy spares
 * the object once, since reading the flag also clears it.
 */
#include "physics/glue/listeners/WorldSyncUtilListener.h"

#include "engine/content/FieldValues.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/glue/WorldSyncUtil.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

using KeloPhysics::Edge;
using KeloPhysics::Node;
using KeloPhysics::World;

FIELDS_OF(WorldSyncUtilListener, container)

void WorldSyncUtilListener::Created() {
    if (!container) container = &Object();
}

void WorldSyncUtilListener::OnNodeAdded(NodeHandle& n) {
    if (n.sceneNodeComponent) return;
    const Node* node = WorldSyncUtil::CreateAndBindNodeObject(n.shared_from_this(), container);
    if (node) WorldSyncUtil::SetObjectVisible(node->Object(), static_cast<World*>(n.world)->showNodes);
}

void WorldSyncUtilListener::OnNodeRemoved(NodeHandle& n) {
    Node* node = n.sceneNodeComponent;
    // With the flag set, the node isn't unbound from its handle either, unlike an edge in
    // OnEdgeRemoved.
    if (!node || std::exchange(node->doNotDestroy, false)) return;
    WorldSyncUtil::UnbindNode(n, *node);
    node->Object().Destroy();
}

void WorldSyncUtilListener::OnEdgeAdded(EdgeHandle& e) {
    if (e.sceneEdgeComponent) return;
    Edge* edge = WorldSyncUtil::CreateAndBindSceneObject(e.shared_from_this(), container);
    if (edge) static_cast<World*>(e.world)->AddEdge(*edge);
}

void WorldSyncUtilListener::OnEdgeRemoved(EdgeHandle& e) {
    Edge* edge = e.sceneEdgeComponent;
    // A spared edge is unbound, but its object stays.
    if (edge && std::exchange(edge->doNotDestroy, false))
        WorldSyncUtil::Unbind(e, *edge);
    else
        WorldSyncUtil::TryDestroySceneObject(e);
}

}  // namespace Kelo::Physics::Scene
