#include <cmath>

#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "physics/joints/WheelJointState.h"
#include "physics/solver/SolverSettings.h"

// The part of WheelJointState for the motor and the parking brake.

namespace KeloPhysics {

using engine::Clamp;
using engine::DegreesToRadians;
using engine::RadiansToDegrees;

namespace {

// What the motor can do at its current speed.
struct MotorRange {
    float strength;  // 1 while it drives, another factor while it brakes
    float minImpulse;
    float maxImpulse;
};

// The drive fades towards the top speed. For the brake there are two strengths, one up to the top speed and
// one from twice the top speed on, with a smooth change between them. `agreement` is positive when the wheel
// turns the way that it should.
MotorRange RangeAt(float velocity, float agreement, const WheelJointSettings& joint, float force2Impulse) {
    const float topSpeedRatio = std::fabs(velocity / (joint.topSpeed + 1e-6f));
    const float driveFade = Clamp(1.0f - topSpeedRatio, 0.0f, 1.0f);
    const float overspeed = Clamp(topSpeedRatio - 1.0f, 0.0f, 1.0f);
    const bool isBraking = velocity * joint.targetMotorVelocity <= 0.0f;
    const float strength = isBraking ? (1.0f - overspeed) * joint.brakingForceMultiplier +
                                           overspeed * joint.highSpeedBrakingForceMultiplier
                                     : 1.0f;

    // Factors on the torque that makes the wheel turn faster, and on that which makes it slower. On a vehicle
    // that may idle, a wheel that turns the right way is never slowed.
    float driveFactor = 1.0f;
    float brakeFactor = 1.0f;
    if (joint.idleOnDownhill) {
        if (agreement > 0.0f) brakeFactor = 0.0f;
        if (agreement < 0.0f || (agreement == 0.0f && joint.targetMotorVelocity == 0.0f)) driveFactor = 0.0f;
    }
    float high = strength * joint.maxMotorTorque * force2Impulse;
    float low = -high;
    if (velocity < 0.0f) {
        low = driveFactor * (driveFade * low);
        high = brakeFactor * high;
    } else if (velocity > 0.0f) {
        low = brakeFactor * low;
        high = driveFactor * (driveFade * high);
    }
    return {strength, low, high};
}

}  // namespace

// How much to change the wheel's speed in this solve, in radians per integration, so that it accelerates by
// desiredAcceleration. This is the change of the last solve, plus half of the acceleration that was still
// missing after it.
float WheelJointState::AccelerationLimitedChange(float velocity, float strength,
                                                 const SolverSettings& settings) const {
    const float deltaTime = settings.deltaTimeForVelocity;
    float maxAcceleration = strength * joint.desiredAcceleration;
    if (!settings.integrateInSolverIterations) maxAcceleration /= static_cast<float>(settings.numIterations);
    const float acceleration =
        Clamp((joint.targetMotorVelocity - velocity) / deltaTime, -maxAcceleration, maxAcceleration);
    const float lastAcceleration = (velocity - motorVelocity) / deltaTime;
    return deltaTime * DegreesToRadians * (deltaTime * ((acceleration - lastAcceleration) * 0.5f)) +
           prevMotorError;
}

// Drives the wheel towards its target speed. `spin` is how fast the two bodies turn against each other, in
// radians per integration, and an angular impulse changes that by impulse * (invInertia0 + invInertia1). The
// motor wants to give all that is missing to the target speed, or less, if that would accelerate the vehicle
// harder than it wants to (AccelerationLimitedChange). And it can give no more than its torque allows
// (RangeAt).
void WheelJointState::SolveMotor(Motion& motion0, Motion& motion1, const SolverSettings& settings) {
    const float invInertia = motion0.invInertia + motion1.invInertia;
    if (invInertia <= 0.0f) return;
    if (joint.useSimpleVelocityMotor) {
        SolveSimpleVelocityMotor(motion0, motion1, settings);
        return;
    }
    if (parkingBrakesOn) {
        parkingBrakesOn = settings.joints.useParkingBrakes && joint.targetMotorVelocity == 0.0f;
        if (parkingBrakesOn) SolveSimplePositionMotor_OnlyTauWithoutDamping(motion0, motion1, settings);
    }

    // Begin with the impulse that the last solve or the parking brake has stored, with the sign that it has
    // for the wheel. `impulse` takes it back at the end, so it only influences what is wanted, and every
    // solve can do this: in total it gives Clamp(wanted - stored).
    const float stored = angVelImpulse_SinceIntegration;
    motion0.angVel -= stored * motion0.invInertia;
    motion1.angVel += stored * motion1.invInertia;

    const float deltaTime = settings.deltaTimeForVelocity;
    const float force2Impulse = settings.joints.force2ImpulseRB;
    ASSERT(deltaTime > 0.0f && force2Impulse > 0.0f);
    const float targetPerIntegration = joint.targetMotorVelocity * deltaTime * DegreesToRadians;
    const float spin = motion0.angVel - motion1.angVel;
    UpdateParkingBrake(spin / deltaTime * RadiansToDegrees, motion0, motion1, settings);

    const float velocity = spin / (deltaTime * DegreesToRadians);
    const MotorRange range = RangeAt(velocity, targetPerIntegration * spin, joint, force2Impulse);
    const float limitedChange = AccelerationLimitedChange(velocity, range.strength, settings);
    motorVelocity = velocity;
    const float fullChange = (motion1.angVel - motion0.angVel) + targetPerIntegration;
    const bool isAccelerationLimited = limitedChange * limitedChange < fullChange * fullChange;
    const float wanted = (isAccelerationLimited ? limitedChange : fullChange) * (1.0f / invInertia);
    const float impulse = Clamp(wanted - stored, range.minImpulse, range.maxImpulse) + stored;

    prevMotorError = impulse * invInertia;
    prevTorque = impulse / force2Impulse;
    motion0.angVel += impulse * motion0.invInertia;
    motion1.angVel -= impulse * motion1.invInertia;
    if (settings.joints.warmstartVehicleEngine) angVelImpulse_SinceIntegration = -impulse;
    avgTorque += prevTorque * settings.invNumIterations;
    avgVelocity += motorVelocity * settings.invNumIterations;
}

// Puts on the parking brake once the wheel turns by less than 10 degrees per second, or has turned by less
// than 45 for two seconds. `velocity` is in degrees per second. A wheel that rolls backwards has a negative
// velocity, and is held at any speed.
void WheelJointState::UpdateParkingBrake(float velocity, const Motion& motion0, const Motion& motion1,
                                         const SolverSettings& settings) {
    const bool canEngage =
        joint.targetMotorVelocity == 0.0f && settings.joints.useParkingBrakes && !parkingBrakesOn;
    if (!canEngage || velocity >= 45.0f) {
        timeElapsedUnderThresholdSpeed = 0.0f;
        return;
    }
    if (velocity >= 10.0f && timeElapsedUnderThresholdSpeed <= 2.0f) return;
    parkingBrakesOn = true;
    refAngleForParkingBrake = (motion1.angle - motion0.angle) * RadiansToDegrees;
}

// Gives the wheel its target speed at once, as far as the torque allows. Unlike in SolveMotor, a speed is
// that of the wheel minus that of the chassis.
void WheelJointState::SolveSimpleVelocityMotor(Motion& motion0, Motion& motion1,
                                               const SolverSettings& settings) {
    const float limit = joint.maxMotorTorque * settings.joints.force2ImpulseRB;
    const float error = (motion1.angVel - motion0.angVel) -
                        joint.targetMotorVelocity * settings.deltaTimeForVelocity * DegreesToRadians;
    const float inertia = 1.0f / (motion0.invInertia + motion1.invInertia);
    const float sum = Clamp(angVelImpulse_SinceIntegration - error * inertia, -limit, limit);
    const float impulse = sum - angVelImpulse_SinceIntegration;
    motion0.angVel -= impulse * motion0.invInertia;
    motion1.angVel += impulse * motion1.invInertia;
    angVelImpulse_SinceIntegration += impulse;
}

// Holds a parked wheel at its angle. Against angleError, the angle by which the wheel has turned away, and
// velError, its speed in radians per integration, it gives
//
//     impulse = -inertia * (velError + angleError),   inertia = 1 / (invInertia0 + invInertia1)
//
// That leaves the wheel a speed of -angleError, which would take it back in one integration. So only the
// angle's error decides, in full (a tau of 1), and nothing of the old speed remains, as it would with a
// damping below 1. SolveMotor then brakes the new speed, too, so the wheel comes back more slowly. It begins
// with the impulse that is stored here: the part that stopped the wheel, without posImpulse, which was meant
// for this integration alone.
//
// Where something turns the wheel by force, the angle to hold follows. Otherwise the brake would later turn
// the wheel all the way back.
void WheelJointState::SolveSimplePositionMotor_OnlyTauWithoutDamping(Motion& motion0, Motion& motion1,
                                                                     const SolverSettings& settings) {
    constexpr float FullTurn = 2.0f * engine::Pi;
    float angleError = (motion1.angle - motion0.angle) - refAngleForParkingBrake * DegreesToRadians;
    // Whole turns don't count: the brake takes the shorter way back.
    for (int i = 0; i < 8 && (angleError <= -engine::Pi || angleError > engine::Pi); i++)
        angleError += angleError > 0.0f ? -FullTurn : FullTurn;

    const float limit = joint.maxMotorTorque * settings.joints.force2ImpulseRB;
    const float invInertia = motion0.invInertia + motion1.invInertia;
    const float maxError = limit * invInertia;
    if (maxError * maxError < angleError * angleError)
        refAngleForParkingBrake += (angleError - maxError * engine::Sign(angleError)) * RadiansToDegrees;

    const float inertia = 1.0f / invInertia;
    const float velError = (motion1.angVel - motion0.angVel) -
                           joint.targetMotorVelocity * settings.deltaTimeForVelocity * DegreesToRadians;
    const float posImpulse = angleError * inertia;
    const float sum = Clamp(angVelImpulse_SinceIntegration - velError * inertia - posImpulse, -limit, limit);
    const float impulse = sum - angVelImpulse_SinceIntegration;
    motion0.angVel -= impulse * motion0.invInertia;
    motion1.angVel += impulse * motion1.invInertia;
    angVelImpulse_SinceIntegration = posImpulse + sum;
}

}  // namespace KeloPhysics
