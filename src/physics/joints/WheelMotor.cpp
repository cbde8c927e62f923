#include <cmath>

#include "engine/math/Numbers.h"
#include "physics/joints/WheelJointState.h"
#include "physics/solver/SolverSettings.h"

namespace KeloPhysics {

using engine::Clamp;
using engine::DegreesToRadians;
using engine::RadiansToDegrees;

// Drives the speed towards its target with no more torque than the wheel has, and no harder than the vehicle
// wants to accelerate. The torque fades towards the top speed and grows when the vehicle brakes.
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

    const float given = angVelImpulse_SinceIntegration;
    motion0.angVel -= given * motion0.invInertia;
    motion1.angVel += given * motion1.invInertia;

    const float deltaTime = settings.deltaTimeForVelocity;
    const float force2Impulse = settings.joints.force2ImpulseRB;
    const float target = joint.targetMotorVelocity;
    const float targetPerIntegration = target * deltaTime * DegreesToRadians;
    const float spin = motion0.angVel - motion1.angVel;
    UpdateParkingBrake(spin / deltaTime * RadiansToDegrees, motion0, motion1, settings);

    const float velocity = spin / (deltaTime * DegreesToRadians);
    const float shareOfTopSpeed = std::fabs(velocity / (joint.topSpeed + 1e-6f));
    const float drive = Clamp(1.0f - shareOfTopSpeed, 0.0f, 1.0f);
    const float overspeed = Clamp(shareOfTopSpeed - 1.0f, 0.0f, 1.0f);
    const bool isBraking = velocity * target <= 0.0f;
    const float strength = isBraking ? (1.0f - overspeed) * joint.brakingForceMultiplier +
                                           overspeed * joint.highSpeedBrakingForceMultiplier
                                     : 1.0f;

    float mostAcceleration = strength * joint.desiredAcceleration;
    if (!settings.integrateInSolverIterations) mostAcceleration /= static_cast<float>(settings.numIterations);
    const float acceleration = Clamp((target - velocity) / deltaTime, -mostAcceleration, mostAcceleration);
    const float lastAcceleration = (velocity - motorVelocity) / deltaTime;
    const float gentleChange =
        deltaTime * DegreesToRadians * (deltaTime * ((acceleration - lastAcceleration) * 0.5f)) +
        prevMotorError;
    motorVelocity = velocity;
    const float fullChange = (motion1.angVel - motion0.angVel) + targetPerIntegration;
    const bool isGentle = gentleChange * gentleChange < fullChange * fullChange;
    const float wanted = (isGentle ? gentleChange : fullChange) * (1.0f / invInertia);

    float drives = 1.0f;
    float brakes = 1.0f;
    if (joint.idleOnDownhill) {
        const float agreement = targetPerIntegration * spin;
        if (agreement > 0.0f) brakes = 0.0f;
        if (agreement < 0.0f || (agreement == 0.0f && target == 0.0f)) drives = 0.0f;
    }
    float high = strength * joint.maxMotorTorque * force2Impulse;
    float low = -high;
    if (velocity < 0.0f) {
        low = drives * (drive * low);
        high = brakes * high;
    } else if (velocity > 0.0f) {
        low = brakes * low;
        high = drives * (drive * high);
    }
    const float impulse = Clamp(wanted - given, low, high) + given;

    prevMotorError = impulse * invInertia;
    prevTorque = impulse / force2Impulse;
    motion0.angVel += impulse * motion0.invInertia;
    motion1.angVel -= impulse * motion1.invInertia;
    if (settings.joints.warmstartVehicleEngine) angVelImpulse_SinceIntegration = -impulse;
    avgTorque += prevTorque * settings.invNumIterations;
    avgVelocity += motorVelocity * settings.invNumIterations;
}

// Holds the wheel once it is slow, or has been rather slow for two seconds.
void WheelJointState::UpdateParkingBrake(float velocity, const Motion& motion0, const Motion& motion1,
                                         const SolverSettings& settings) {
    const bool mayEngage =
        joint.targetMotorVelocity == 0.0f && settings.joints.useParkingBrakes && !parkingBrakesOn;
    if (!mayEngage || velocity >= 45.0f) {
        timeElapsedUnderThresholdSpeed = 0.0f;
        return;
    }
    if (velocity >= 10.0f && timeElapsedUnderThresholdSpeed <= 2.0f) return;
    parkingBrakesOn = true;
    refAngleForParkingBrake = (motion1.angle - motion0.angle) * RadiansToDegrees;
}

// Turns the other way round than the full motor: its target is wheel minus chassis.
void WheelJointState::SolveSimpleVelocityMotor(Motion& motion0, Motion& motion1,
                                               const SolverSettings& settings) {
    const float most = joint.maxMotorTorque * settings.joints.force2ImpulseRB;
    const float error = (motion1.angVel - motion0.angVel) -
                        joint.targetMotorVelocity * settings.deltaTimeForVelocity * DegreesToRadians;
    const float inertia = 1.0f / (motion0.invInertia + motion1.invInertia);
    const float sum = Clamp(angVelImpulse_SinceIntegration - error * inertia, -most, most);
    const float impulse = sum - angVelImpulse_SinceIntegration;
    motion0.angVel -= impulse * motion0.invInertia;
    motion1.angVel += impulse * motion1.invInertia;
    angVelImpulse_SinceIntegration += impulse;
}

// Holds a parked wheel at its angle. A stronger pull drags that angle along, so that the brake never winds
// up.
void WheelJointState::SolveSimplePositionMotor_OnlyTauWithoutDamping(Motion& motion0, Motion& motion1,
                                                                     const SolverSettings& settings) {
    constexpr float FullTurn = 2.0f * engine::Pi;
    float angleError = (motion1.angle - motion0.angle) - refAngleForParkingBrake * DegreesToRadians;
    for (int i = 0; i < 8 && (angleError <= -engine::Pi || angleError > engine::Pi); i++)
        angleError += angleError > 0.0f ? -FullTurn : FullTurn;

    const float most = joint.maxMotorTorque * settings.joints.force2ImpulseRB;
    const float invInertia = motion0.invInertia + motion1.invInertia;
    const float mostError = most * invInertia;
    if (mostError * mostError < angleError * angleError)
        refAngleForParkingBrake += (angleError - mostError * engine::Sign(angleError)) * RadiansToDegrees;

    const float inertia = 1.0f / invInertia;
    const float velError = (motion1.angVel - motion0.angVel) -
                           joint.targetMotorVelocity * settings.deltaTimeForVelocity * DegreesToRadians;
    const float posImpulse = angleError * inertia;
    const float sum = Clamp(angVelImpulse_SinceIntegration - velError * inertia - posImpulse, -most, most);
    const float impulse = sum - angVelImpulse_SinceIntegration;
    motion0.angVel -= impulse * motion0.invInertia;
    motion1.angVel += impulse * motion1.invInertia;
    angVelImpulse_SinceIntegration = posImpulse + sum;
}

}  // namespace KeloPhysics
