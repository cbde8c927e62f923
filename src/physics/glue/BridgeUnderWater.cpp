/*
 * Gathers what is under water during a step and scales down its velocities after the step.
 * BeforeStep empties both lists, so an Add counts only for the step it belongs to. Nodes are kept
 * alive by their entries, but bodies are held by plain pointers and must exist until the lists are
 * cleared.
 */
#include "physics/glue/BridgeUnderWater.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/debug/DeterminismLog.h"

namespace Kelo::Physics::Scene {

using KeloPhysics::DeterminismLog;
using KeloPhysics::EventType;
using KeloPhysics::Rigidbody;

FIELDS_OF(BridgeUnderWater, linearDrag, bodyLinearDrag, bodyAngularDrag)

void BridgeUnderWater::Add(NodeHandle& n) {
    instance().overlappingNodes.push_back(n.shared_from_this());
}

void BridgeUnderWater::Add(Rigidbody& body) {
    std::vector<Rigidbody*>& bodies = instance().overlappingBodies;
    if (std::find(bodies.begin(), bodies.end(), &body) == bodies.end()) bodies.push_back(&body);
}

void BridgeUnderWater::Clear() {
    instance().overlappingNodes.clear();
    instance().overlappingBodies.clear();
}

void BridgeUnderWater::UpdateFixed_Manual() {
    if (overlappingNodes.empty() && overlappingBodies.empty()) return;
    // Spreads the loss of one second over its steps. With a drag of 0.97, the factors of all steps
    // in a second multiply to 0.03, whatever the step length. A drag above 1 would make the base
    // negative.
    const auto dragFactor = [](float drag) { return engine::Pow(1.0f - drag, engine::Time::FixedStep); };
    const float nodeFactor = dragFactor(linearDrag);
    for (const NodePtr& node : overlappingNodes) {
        DeterminismLog::LogEvent(node->sceneNodeComponent, EventType::WaterDrag);
        node->solverNode().vel *= nodeFactor;
    }
    const float linearFactor = dragFactor(bodyLinearDrag), angularFactor = dragFactor(bodyAngularDrag);
    for (Rigidbody* body : overlappingBodies) {
        body->motion().linVel *= linearFactor;
        body->motion().angVel *= angularFactor;
    }
}

}  // namespace Kelo::Physics::Scene
