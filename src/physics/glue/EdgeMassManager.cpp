#include "physics/glue/EdgeMassManager.h"

#include "engine/content/FieldValues.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/EdgeMaterial.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/world/World.h"

namespace Kelo::Physics::Scene {

FIELDS_OF_DERIVED(EdgeMassManager, ListenerBase)

namespace {

float MassOf(const EdgeHandle& edge) {
    if (!edge.material) return 0.0f;
    const KeloPhysics::EdgeMaterial& material = *edge.material;
    const auto* world = static_cast<const KeloPhysics::World*>(edge.world);
    if (world && world->useAlternativeStrengthSettings && material.alternativeMassSettings.isInitialized)
        return edge.length() * material.alternativeMassSettings.massPerMeter;
    return material.baseMass + edge.length() * material.massPerMeter;
}

float& MassAddedTo(const NodeHandle& node, EdgeHandle& edge) {
    return edge.node0.get() == &node ? edge.massAddedToNode0 : edge.massAddedToNode1;
}

void AddMass(EdgeHandle& edge, NodeHandle& node) {
    const float half = MassOf(edge) * 0.5f;
    MassAddedTo(node, edge) = half;
    if (half != 0.0f) node.SetMass(node.GetMassWhenDynamic() + half);
    edge.world->AddDirtyEdge(edge);
}

// Subtracting what was added would leave a rounding error, and with that little mass, a node without edges
// could still move. So the mass is summed up again from what the other edges have added.
void RemoveMass(EdgeHandle& edge, NodeHandle& node) {
    MassAddedTo(node, edge) = 0.0f;
    float mass = node.massWithoutEdges;
    for (const EdgePtr& other : node.edges) mass += MassAddedTo(node, *other);
    node.SetMass(mass);
}

}  // namespace

void EdgeMassManager::OnEdgeAdded(EdgeHandle& e) {
    AddMass(e, *e.node0);
    AddMass(e, *e.node1);
}

void EdgeMassManager::OnEdgeRemoved(EdgeHandle& e) {
    RemoveMass(e, *e.node0);
    RemoveMass(e, *e.node1);
}

void EdgeMassManager::OnEdgeDetachedFromNode(EdgeHandle& e, NodeHandle& oldNode) {
    RemoveMass(e, oldNode);
}

void EdgeMassManager::OnEdgeAttachedToNode(EdgeHandle& e, NodeHandle& newNode) {
    AddMass(e, newNode);
}

}  // namespace Kelo::Physics::Scene
