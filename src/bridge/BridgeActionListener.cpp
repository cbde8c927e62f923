#include "bridge/BridgeActionListener.h"

#include "bridge/BridgeRopes.h"
#include "engine/FieldValues.h"
#include "engine/Log.h"
#include "physics/Action.h"
#include "physics/Rope.h"

FIELDS_OF_DERIVED(BridgeActionListener, KeloPhysics::ActionListener, enableLogging)

using KeloPhysics::Rope;

void BridgeActionListener::OnActionAdded(KeloPhysics::Action& action) {
    auto* rope = dynamic_cast<Rope*>(&action);
    if (rope) BridgeRopes::Add(*rope);
    if (!enableLogging) return;
    if (!rope)
        return engine::LogInfo(std::string(action.Type().name) + " action added: " + action.Object().name);
    const auto positions = rope->ComputeNodePositions();
    engine::LogInfo("Rope action #" + std::to_string(rope->persistentId()) + " added; has " +
                    std::to_string(positions.size()) + " vertices; first vert at " +
                    (positions.empty() ? "" : positions.front().ToString()));
}

void BridgeActionListener::OnActionRemoved(KeloPhysics::Action& action) {
    auto* rope = dynamic_cast<Rope*>(&action);
    if (rope) BridgeRopes::Remove(*rope);
    if (!enableLogging) return;
    engine::LogInfo(rope ? "Rope action #" + std::to_string(rope->persistentId()) + " removed"
                         : std::string(action.Type().name) + " action removed");
}
