/*
 * Remembers the start position at creation and, in each fixed step, turns the force of a damped
 * spring into a change of the body's velocity.
 */
#include "dev/probes/TestVelocityDamping.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/scene/SceneObject.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/math/Transform3.h"

FIELDS_OF(TestVelocityDamping, springConstant, dampingConstant)

void TestVelocityDamping::Created() {
    initalPosition = GetTransform().Position().XY();
}

void TestVelocityDamping::FixedUpdate() {
    auto* body = Object().Get<KeloPhysics::Rigidbody>();
    if (!body || !body->isAddedToWorld()) return;
    const engine::Vector2 velocity = body->linearVelocity();
    const engine::Vector2 force =
        (initalPosition - body->discreteTransform().position.XY()) * springConstant -
        velocity * dampingConstant;
    // Force times step times inverse mass is the change in velocity, so a body with an inverse
    // mass of 0 keeps the velocity it had.
    body->SetLinearVelocity(velocity + force * (engine::Time::FixedStep * body->motion().invMass));
}
