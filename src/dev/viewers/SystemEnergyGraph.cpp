/*
 * Before each step, adds up the energy of the world's bodies, appends the sum to a bounded history
 * and draws that history as a red line.
 */
#include "dev/viewers/SystemEnergyGraph.h"

#include "dev/drawing/DebugColors.h"
#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/world/World.h"

namespace Kelo::Utils {

FIELDS_OF(SystemEnergyGraph, historySize)

void SystemEnergyGraph::BeforeStep() {
    energyHistory.push_back(CalcSystemEnergy());
    // Each call adds one value, so dropping one keeps the limit: with 1000, the 1001st value
    // pushes out the first.
    if (std::ssize(energyHistory) > historySize) energyHistory.erase(energyHistory.begin());
    Draw();
}

float SystemEnergyGraph::CalcSystemEnergy() {
    const KeloPhysics::World& world = *KeloPhysics::World::instance();
    const float gravity = world.settings.gravity.magnitude();
    float energy = 0.0f;
    for (const auto& body : world.bodies) {
        const Physics::Solver::Motion& motion = body->motion();
        // Height counts from y = 0, so bodies below it lower the sum. A mass of 2 at y = 3 with a
        // gravity of 10 adds 60.
        energy += gravity * body->mass() * motion.com.y + 0.5f * body->mass() * motion.linVel.sqrMagnitude() +
                  0.5f * body->inertia() * motion.angVel * motion.angVel;
    }
    return energy;
}

void SystemEnergyGraph::Draw() const {
    using namespace KeloPhysics::Viewers;
    const Math::Vec2 origin(GetTransform().Position()), scale(GetTransform().Scale());
    const auto point = [&](size_t i) {
        // Neighbouring values lie 0.02 apart before scaling, so 1000 of them span about 20 units
        // at a scale of 1.
        return At(origin + Scale(Math::Vec2(static_cast<float>(i) * 0.02f, energyHistory[i]), scale));
    };
    GlDrawer::SetColor(Colors::Red);
    for (size_t i = 1; i < energyHistory.size(); i++) GlDrawer::DrawLine(point(i - 1), point(i));
}

}  // namespace Kelo::Utils
