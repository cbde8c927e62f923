#pragma once

#include "physics/bodies/Motion.h"

namespace KeloPhysics {

// One direction along which a joint holds the pivots of two bodies together. Nothing turns far within a step,
// so the distance between the pivots is taken as linear in how the bodies have moved since the start of the
// step:
//
//     posError = errorOffset + dir * (com1 - com0) + lever1 * angle1 - lever0 * angle0
//     velError =               dir * (vel1 - vel0) + lever1 * angVel1 - lever0 * angVel0
//
// A lever is how far a body's pivot moves along `dir` for each radian that the body turns
// (deltaAngle0ToDeltaDistance and deltaAngle1ToDeltaDistance). An impulse moves body 1 along `dir` and body 0
// the other way, and raises velError by impulse * invVirtualMass.
struct JointAxis {
    using Motion = Kelo::Physics::Solver::Motion;
    using Vec2 = Kelo::Math::Vec2;

    Vec2 dir;
    float errorOffset = 0.0f;
    float deltaAngle0ToDeltaDistance = 0.0f;
    float deltaAngle1ToDeltaDistance = 0.0f;
    float invVirtualMass = 0.0f;

    // `toPivot0` and `toPivot1` lead from the centre of mass of each body to its pivot, in world coordinates.
    static JointAxis Between(const Motion& motion0, const Motion& motion1, Vec2 toPivot0, Vec2 toPivot1,
                             Vec2 dir);

    float GetPosError(const Motion& motion0, const Motion& motion1) const {
        return Dot(dir, motion1.com - motion0.com) + errorOffset +
               deltaAngle1ToDeltaDistance * motion1.angle - deltaAngle0ToDeltaDistance * motion0.angle;
    }
    float GetVelError(const Motion& motion0, const Motion& motion1) const {
        return Dot(dir, motion1.linVel - motion0.linVel) + deltaAngle1ToDeltaDistance * motion1.angVel -
               deltaAngle0ToDeltaDistance * motion0.angVel;
    }
    void ApplyImpulse(float impulse, Motion& motion0, Motion& motion1) const {
        motion0.linVel -= dir * (impulse * motion0.invMass);
        motion0.angVel -= deltaAngle0ToDeltaDistance * impulse * motion0.invInertia;
        motion1.linVel += dir * (impulse * motion1.invMass);
        motion1.angVel += deltaAngle1ToDeltaDistance * impulse * motion1.invInertia;
    }
    void ApplyPositionCorrection(float correction, Motion& motion0, Motion& motion1) const {
        motion0.com -= dir * (correction * motion0.invMass);
        motion0.angle -= deltaAngle0ToDeltaDistance * correction * motion0.invInertia;
        motion1.com += dir * (correction * motion1.invMass);
        motion1.angle += deltaAngle1ToDeltaDistance * correction * motion1.invInertia;
    }
};

}  // namespace KeloPhysics
