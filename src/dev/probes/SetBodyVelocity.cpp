/*
 * Looks up the body once at creation, then waits in fixed steps until the world has it, so that
 * both velocities are written just once.
 */
#include "dev/probes/SetBodyVelocity.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/math/Vec2Fields.h"

namespace Kelo::Tests {

FIELDS_OF(SetBodyVelocity, velocity, angularVelocity)

void SetBodyVelocity::Created() {
    body = Object().Get<KeloPhysics::Rigidbody>();
}

void SetBodyVelocity::FixedUpdate() {
    if (!body || !body->isAddedToWorld()) return;
    body->SetLinearVelocity(velocity);
    body->SetAngularVelocityDeg(angularVelocity);
    // With the reference cleared, a further FixedUpdate before the removal would return at the
    // first check.
    body = nullptr;
    Destroy();
}

}  // namespace Kelo::Tests
