/*
 * Hands a wheel joint to the solver before a step and gives out the motor's results afterwards.
 * The settings are copied into the joint's solver state, which then builds its axes from the
 * states of the two bodies; without a second body, a motionless world takes its place. A setting
 * that is changed later therefore reaches the solver at the next PrepForSolving.
 */
#include "physics/joints/WheelJoint.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/math/GlDrawer.h"
#include "physics/math/Vec2Fields.h"
#include "physics/world/World.h"

namespace KeloPhysics {

using engine::Color;
using Kelo::Math::Vec2;
using Viewers::GlDrawer;

FIELDS_OF_DERIVED(WheelJoint, Joint, stiffness, damping, enablePrismaticMovement, prismaticAxis,
                  prismaticLimits, enableSpring, springConstant, dampingConstant, dampingConstantMultiplier,
                  regressionFixup_DampingMultiplier, enableMotor, useSimpleVelocityMotor, idleOnDownhill,
                  targetMotorVelocity, maxMotorTorque, brakingForceMultiplier,
                  highSpeedBrakingForceMultiplier, desiredAcceleration, topSpeed, drawGizmos)

void WheelJoint::Created() {
    Joint::Created();
    // The solver measures the wheel's travel as a dot product with this axis and compares it with
    // prismaticLimits. Only an axis of length 1 gives true distances: (0, 2) would double them. An
    // axis that is set after this must already have length 1.
    prismaticAxis = prismaticAxis.normalized();
}

void WheelJoint::PrepForSolving(const Kelo::Physics::SolverSettings& settings) {
    ASSERT(body0 && body0->isAddedToWorld() && (!body1 || body1->isAddedToWorld()));
    static const RigidbodyState staticWorld;
    // Has to come before the call below, which reads the settings from this copy.
    state().joint = *this;
    state().PrepForSolving(settings, body0->state(), body0->worldIdx, body1 ? body1->state() : staticWorld,
                           body1 ? body1->worldIdx : WheelJointSolveProcess::FixedToWorld);
    if (drawGizmos) DrawGizmos();
}

float WheelJoint::currentTorque() const {
    return isAddedToWorld() ? state().avgTorque : 0.0f;
}

float WheelJoint::currentVelocity() const {
    return isAddedToWorld() ? state().avgVelocity : 0.0f;
}

void WheelJoint::DrawGizmos() const {
    const auto draw = [](Vec2 from, Vec2 to, Color color) {
        GlDrawer::SetColor(color);
        GlDrawer::DrawLine({from.x, from.y}, {to.x, to.y});
    };
    const Transform2& own = body0->state().t2;
    const Transform2 other = body1 ? body1->state().t2 : Transform2();
    const Vec2 pivot = own * anchor;
    draw(own.position, pivot, Color::White());
    if (enablePrismaticMovement) {
        // The axis is fixed to the chassis and turns with it.
        const Vec2 axis = own.rotation * prismaticAxis;
        draw(pivot + axis * prismaticLimits.x, pivot + axis * prismaticLimits.y, {0.0f, 1.0f, 0.0f});
    }
    draw(other.position, other * connectedAnchor, {1.0f, 0.92f, 0.016f});
}

}  // namespace KeloPhysics
