/*
 * Looks through the contacts of a physics step for a crash that loads the bridge, and keeps the
 * latest one in m_Latest. AfterSolve hands each contact to FindCrash twice, once for each of its
 * shapes, with `push` pointing from the other shape into the one being tested. FindCrash chooses
 * the test by layer: vehicles are checked for a blow from above, other bodies for hitting the
 * bridge. A BreakReason with an empty text means that there was no crash.
 */
#include "sim/vehicles/CrashListener.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/collision/CollisionInfo.h"
#include "physics/joints/Vehicle.h"
#include "physics/world/World.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"

FIELDS_OF(CrashListener)

using Kelo::Math::Vec2;
using Kelo::Physics::ShapeHandle;
using Kelo::Physics::ShapeHandleIndex;
using KeloPhysics::CollisionInfo;
using KeloPhysics::Layer;

namespace {

// Depends on the order of the Layer enum: whatever stands between these two values counts as
// bridge.
bool IsBridge(Layer layer) {
    return layer >= Layer::Bridge && layer <= Layer::DebrisRoadEdge;
}

// How hard the contact pushes, as a multiple of the weight of `mass`.
float PushRelativeToWeight(const CollisionInfo& contact, float mass) {
    const Kelo::Physics::SolverSettings& settings = KeloPhysics::World::instance()->settings;
    // The solver measures speeds per substep, so its impulses are smaller by that factor.
    const float weight =
        mass * settings.gravityMagnitude * settings.frameDeltaTime * settings.deltaTimeForVelocity;
    // With a weight of 0.2, an impulse of 0.1 gives 0.5, which is just not enough for MinPush.
    // Without mass or gravity the result is 0 instead of a division by zero.
    return weight > 0.0f ? contact.sumFullImpulses_InFrame / weight : 0.0f;
}

// Only a push from above presses the vehicle onto the bridge. An obstacle that stops the vehicle takes the
// blow itself.
BreakReason FindCrashOfVehicle(const CollisionInfo& contact, const engine::SceneObject& body,
                               const ShapeHandle& other, Vec2 push) {
    constexpr float MinPush = 0.5f, FromAbove = -0.5f;
    // For a push of length 1, a y of -0.5 points 30 degrees below the horizontal. Flatter pushes
    // don't count.
    if (other.layer == Layer::Vehicle || push.y > FromAbove) return {};
    const auto* physics = body.GetInParents<KeloPhysics::Vehicle>();
    for (Vehicle* vehicle : Vehicles::m_Vehicles)
        if (vehicle->Physics() == physics && PushRelativeToWeight(contact, vehicle->m_Mass) > MinPush)
            return {"UI_BUMPED_HEAD", vehicle};
    return {};
}

BreakReason FindCrashIntoBridge(const KeloPhysics::Rigidbody& body, Vec2 push) {
    constexpr float MinSpeed = 1.0f;  // metres per second; slower bodies are a normal load
    // Below a boat or an aircraft in the scene tree, a body counts at any speed. MinSpeed is for
    // the other bodies.
    for (ZedAxisVehicle* vehicle : ZedAxisVehicles::m_Vehicles)
        if (vehicle->m_Physics && body.Object().IsBelow(*vehicle->m_Physics))
            return {"UI_BRIDGE_RAMMED", nullptr, vehicle};
    // The push points out of the bridge, so a body moving into it gives a negative product:
    // velocity (3, -2) and push (0, 1) give -2, which is a hit.
    return Dot(Vec2(body.linearVelocity()), push) < -MinSpeed ? BreakReason{"UI_BRIDGE_HIT"} : BreakReason{};
}

BreakReason FindCrash(const CollisionInfo& contact, const ShapeHandle& shape, const ShapeHandle& other,
                      Vec2 push) {
    const engine::SceneObject* object = shape.GetSceneObject();
    if (!object) return {};
    if (shape.layer == Layer::Vehicle) return FindCrashOfVehicle(contact, *object, other, push);
    const auto* body = IsBridge(other.layer) ? object->Get<KeloPhysics::Rigidbody>() : nullptr;
    return body ? FindCrashIntoBridge(*body, push) : BreakReason();
}

}  // namespace

void CrashListener::AfterSolve(std::span<const CollisionInfo> contacts) {
    constexpr int RecentSteps = 30;  // steps after which a crash is forgotten
    const int step = KeloPhysics::World::instance()->frameCount;
    // A crash in step 100 is still known in step 130 and forgotten in step 131.
    if (step > m_Latest.m_Step + RecentSteps) m_Latest = BreakReason();
    for (const CollisionInfo& contact : contacts) {
        if (contact.sumFullImpulses_InFrame <= 0.0f) continue;
        const ShapeHandle& a = ShapeHandleIndex(contact.shapeHandleIdx0).Get();
        const ShapeHandle& b = ShapeHandleIndex(contact.shapeHandleIdx1).Get();
        for (BreakReason crash :
             {FindCrash(contact, a, b, -contact.normal), FindCrash(contact, b, a, contact.normal)}) {
            // The text is "" by default and not null, so its first character can be read.
            if (!*crash.m_Text) continue;
            crash.m_Step = step;
            m_Latest = crash;
        }
    }
}
