/*
 * Writes a log line when an action is added or removed while logBrekage is set, with a message of
 * its own for ropes. The two static functions do the writing and don't look at the switch, so a
 * direct call logs in any case.
 */
#include "physics/glue/listeners/DefaultActionListener.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "physics/bodies/Rope.h"

namespace Kelo::Physics::Scene {

using KeloPhysics::Action;
using KeloPhysics::Rope;

FIELDS_OF_DERIVED(DefaultActionListener, KeloPhysics::ActionListener, logBrekage)

void DefaultActionListener::OnActionAdded(Action& a) {
    if (logBrekage) LogAdded(a);
}

void DefaultActionListener::OnActionRemoved(Action& a) {
    if (logBrekage) LogRemoved(a);
}

void DefaultActionListener::LogAdded(Action& a) {
    auto* rope = dynamic_cast<Rope*>(&a);
    if (!rope) return engine::LogInfo(std::string(a.Type().name) + " action added: " + a.Object().name);
    const auto& points = rope->ComputeNodePositions();
    // A rope without points is logged with 0 vertices and a blank in place of the first position.
    engine::LogInfo("Rope action #" + std::to_string(a.persistentId()) + " added; has " +
                    std::to_string(points.size()) + " vertices; first vert at " +
                    (points.empty() ? "" : points.front().ToString()));
}

void DefaultActionListener::LogRemoved(Action& a) {
    // The rope's positions are not computed here; its id is enough to find the matching line from
    // when it was added.
    engine::LogInfo(dynamic_cast<Rope*>(&a) ? "Rope action #" + std::to_string(a.persistentId()) + " removed"
                                            : std::string(a.Type().name) + " action removed");
}

}  // namespace Kelo::Physics::Scene
