/*
 * Hides each vehicle that has no body in the visibility area after a fixed update, and switches
 * off its collisions. The list of overlapping bodies is emptied before a step, filled through Add
 * and read afterwards, so it must not be read before the overlaps are reported.
 */
#include "physics/glue/RigidbodiesVisibleAboveWaterBed.h"

#include <algorithm>

#include "physics/bodies/Rigidbody.h"
#include "physics/collision/FastAabbTrigger.h"
#include "physics/joints/Vehicle.h"

namespace Kelo::Physics::Scene {

namespace {

// Whether the level has a trigger box above the bed of its water. Without one, nothing can sink below the
// bed.
bool HasVisibilityArea(const KeloPhysics::World& world) {
    return std::any_of(world.fastTriggers.begin(), world.fastTriggers.end(), [](const TriggerPtr& trigger) {
        return trigger->layer == KeloPhysics::Layer::VisibilityArea_Trigger;
    });
}

}  // namespace

void RigidbodiesVisibleAboveWaterBed::UpdateFixed_Manual() {
    const KeloPhysics::World* world = KeloPhysics::World::instance();
    // Without such a trigger the list would stay empty and every vehicle would vanish.
    if (!world || !HasVisibilityArea(*world)) return;
    for (const auto& action : world->actions) {
        auto* vehicle = dynamic_cast<KeloPhysics::Vehicle*>(action.Get());
        if (!vehicle || !vehicle->isVisible) continue;
        const auto& bodies = vehicle->allBodies();
        // One body above the bed keeps the whole vehicle visible. A vehicle without bodies counts
        // as sunk.
        const bool isAbove = std::any_of(bodies.begin(), bodies.end(), [this](const auto& body) {
            return std::ranges::find(overlappingBodies, body.Get()) != overlappingBodies.end();
        });
        if (isAbove) continue;
        vehicle->isVisible = false;
        vehicle->DisableCollisions();
    }
}

}  // namespace Kelo::Physics::Scene
