#include "physics/glue/RigidbodiesVisibleAboveWaterBed.h"

#include <algorithm>

#include "engine/Log.h"
#include "physics/Rigidbody.h"
#include "physics/joints/Vehicle.h"

namespace Kelo::Physics::Scene {

void RigidbodiesVisibleAboveWaterBed::UpdateFixed_Manual() {
    const KeloPhysics::World* world = KeloPhysics::World::instance();
    if (!world) return;
    for (const auto& action : world->actions) {
        auto* vehicle = dynamic_cast<KeloPhysics::Vehicle*>(action.Get());
        if (!vehicle || !vehicle->isVisible) continue;
        const auto& bodies = vehicle->allBodies();
        const bool isAbove = std::any_of(bodies.begin(), bodies.end(), [this](const auto& body) {
            return overlappingBodies.contains(body.Get());
        });
        if (isAbove) continue;
        vehicle->isVisible = false;
        vehicle->DisableCollisions();
    }
}

}  // namespace Kelo::Physics::Scene
