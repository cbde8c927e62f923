#pragma once

#include <cstdint>
#include <span>

#include "physics/Motion.h"
#include "physics/joints/WheelJointSettings.h"

namespace Kelo::Physics {
struct SolverSettings;
}

namespace KeloPhysics {

struct RigidbodyState;

// The joint linearised about where its bodies stand at the start of a step, along two directions: across a
// hinge x and y, on a suspension first along its axis, then across.
struct WheelJointSolveProcess {
    using Vec2 = Kelo::Math::Vec2;

    int16_t motionIdx0 = -1;
    int16_t motionIdx1 = -1;
    Vec2 posError;
    float errorOffset_Dir0 = 0.0f;
    float errorOffset_Dir1 = 0.0f;
    Vec2 dir0;
    Vec2 dir1;
    float deltaAngle0ToDeltaDistance_Dir0 = 0.0f;
    float deltaAngle0ToDeltaDistance_Dir1 = 0.0f;
    float deltaAngle1ToDeltaDistance_Dir0 = 0.0f;
    float deltaAngle1ToDeltaDistance_Dir1 = 0.0f;
    Vec2 invVirtualMass;
    float springStiffness = 0.0f;
    float springDamping = 0.0f;
    Vec2 prism_posError;
    Vec2 fromLimit;
    float prism_errorOffset_Dir1 = 0.0f;
    float prism_deltaAngle0ToDeltaDistance_Dir1 = 0.0f;
    Vec2 prism_invVirtualMass;
};

// A wheel joint while it is in the world.
struct WheelJointState {
    using Vec2 = Kelo::Math::Vec2;
    enum class State : uint8_t { PastLowerLimit = 0, WithinLimits = 1, PastUpperLimit = 2 };

    WheelJointSettings settings;  // copied from the component for every step
    WheelJointSolveProcess processBuffer;
    Vec2 pivot;  // in the frame of each body's centre of mass
    Vec2 connectedPivot;

    float motorVelocity = 0.0f;
    float prevMotorError = 0.0f;
    float prevTorque = 0.0f;
    float avgTorque = 0.0f;  // over the iterations of the step
    float avgVelocity = 0.0f;
    Vec2 velImpulse_SinceIntegration;  // x along the first direction, y along the second
    Vec2 fullImpulse_SinceIntegration;
    Vec2 sumVelImpulses_InFrame;
    float angVelImpulse_SinceIntegration = 0.0f;
    State state = State::WithinLimits;
    State prevState = State::WithinLimits;
    bool lastMomentBeforeRelease_SolveMotorAfterWarmStartingToStopWheelsFromRolling = false;
    bool parkingBrakesOn = false;
    float timeElapsedUnderThresholdSpeed = 0.0f;
    float refAngleForParkingBrake = 0.0f;

    // Each runs over all joints in the order of the world's list.
    using Joints = std::span<WheelJointState>;
    using Motion = Kelo::Physics::Solver::Motion;
    using SolverSettings = Kelo::Physics::SolverSettings;
    static void All_NotWarmstarted(Joints joints, Motion* motions, bool isFirstAfterIntegration,
                                   const SolverSettings& settings);
    static void All_Warmstart(Joints joints, Motion* motions, const SolverSettings& settings);
    static void All_SolveMotorsFirst(Joints joints, Motion* motions, const SolverSettings& settings);
    static void All_Solve(Joints joints, Motion* motions, const SolverSettings& settings);
    static void All_SolvePosition(Joints joints, Motion* motions, const SolverSettings& settings);
};

}  // namespace KeloPhysics
