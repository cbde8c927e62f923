/*
 * Enters itself in the world's list of hydraulic listeners while enabled, and writes a line to the
 * log for each event that a derived class doesn't override.
 */
#include "physics/joints/HydraulicListener.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "physics/bodies/Node.h"
#include "physics/glue/Edge.h"
#include "physics/world/World.h"

namespace Kelo::Physics {

using KeloPhysics::Edge;
using KeloPhysics::Node;
using KeloPhysics::World;

FIELDS_OF(HydraulicListener)

void HydraulicListener::Enabled() {
    // Listeners are called in the order in which they were enabled. Without a world, this one
    // isn't entered and hears nothing until it is enabled again.
    if (World* world = World::instance()) world->hydraulicListeners.push_back(this);
}

void HydraulicListener::Disabled() {
    // Needs no check for whether it was entered, since erasing a value that isn't in the list does
    // nothing.
    if (World* world = World::instance()) std::erase(world->hydraulicListeners, this);
}

void HydraulicListener::OnNodeSplit(Node& originalNode, Node& additionalNewNode) {
    engine::LogInfo("Node " + originalNode.nameWithId() + " splits off " + additionalNewNode.nameWithId());
}

void HydraulicListener::OnEdgeReattached(Edge& edge, Node& oldEndpoint, Node& newEndpoint) {
    engine::LogInfo("Edge " + edge.nameWithId() + " reattached from " + oldEndpoint.nameWithId() + " to " +
                    newEndpoint.nameWithId());
}

void HydraulicListener::OnPhaseStart() {
    engine::LogInfo("Hydraulics Phase Start");
}

void HydraulicListener::OnPhaseComplete(const std::vector<Node*>&) {
    engine::LogInfo("Hydraulics Phase Complete");
}

void HydraulicListener::OnNodesMergedEarly(Node&, Node&) {
    engine::LogInfo("Hydraulics Early Merge of two nodes");
}

void HydraulicListener::ClearAndReset() {
    engine::LogInfo("Scene cleared before restarting simulation.");
}

}  // namespace Kelo::Physics
