/*
 * Slows the bodies of registered vehicles while they are in water. Add and Remove maintain the
 * list, and UpdateFixed_Manual passes the chassis of each vehicle in water, or all its bodies if
 * applyToWheels is set, to Slow. It has to run once per fixed step, because Slow scales the drag
 * by FixedStep.
 */
#include "sim/vehicles/VehiclesUnderWater.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"
#include "sim/vehicles/Vehicle.h"

using KeloPhysics::Rigidbody;

FIELDS_OF(VehiclesUnderWater, applyToWheels, linearDrag, angularDrag, proprtionalToSqareVelocity,
          linearQuadDrag, angularQuadDrag)
FIELDS_OF(VehiclesUnderWaterManager, implementation)

namespace {

// Height 0 is the limit for the first wheel's centre; if that isn't below it, WheelsUnderWater
// decides. The caller must have checked m_Physics.
bool IsInWater(const Vehicle& vehicle) {
    const auto& wheels = vehicle.m_Physics->wheels();
    return (!wheels.empty() && wheels.front() && wheels.front()->motion().com.y < 0.0f) ||
           vehicle.WheelsUnderWater();
}

}  // namespace

void VehiclesUnderWater::Add(Vehicle& vehicle) {
    instance().Enable();
    vehicles.emplace_back(&vehicle);
}

void VehiclesUnderWater::Remove(Vehicle& vehicle) {
    std::erase(vehicles, &vehicle);
}

void VehiclesUnderWater::UpdateFixed_Manual() const {
    for (const Vehicle* vehicle : vehicles) {
        if (!vehicle || !vehicle->m_Physics || !IsInWater(*vehicle)) continue;
        for (Rigidbody* body :
             applyToWheels ? vehicle->m_Physics->allBodies() : vehicle->m_Physics->chassis())
            if (body) Slow(*body);
    }
}

void VehiclesUnderWater::Slow(Rigidbody& body) const {
    // The fraction of its speed that a body keeps in this step.
    const auto kept = [this](float drag, float quadDrag, float speed) {
        // With a drag of 0.5, the second formula keeps half the speed per second, whatever the
        // step length. The first takes more from faster bodies, and its floor of 0.2 prevents a
        // negative fraction, which would reverse the motion.
        return proprtionalToSqareVelocity ? std::max(0.2f, 1.0f - engine::Time::FixedStep * quadDrag * speed)
                                          : engine::Pow(1.0f - drag, engine::Time::FixedStep);
    };
    body.motion().linVel *= kept(linearDrag, linearQuadDrag, body.linearVelocity().Length());
    // The sign is dropped because a negative spin would give a fraction above 1 and speed the body
    // up.
    body.motion().angVel *=
        kept(angularDrag, angularQuadDrag, std::fabs(body.angularVelocityDeg()) * engine::DegreesToRadians);
}

std::string VehiclesUnderWaterManager::status() const {
    return &implementation == &VehiclesUnderWater::instance() ? "This is active instance"
                                                              : "Not used in world";
}
