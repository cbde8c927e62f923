#pragma once

#include <span>

#include "physics/joints/WheelJointSolveProcess.h"

namespace KeloPhysics {

// A wheel joint while it is in the world. Body 0 is the chassis, body 1 the wheel.
struct WheelJointState {
    using Motion = Kelo::Physics::Solver::Motion;
    using SolverSettings = Kelo::Physics::SolverSettings;
    using Vec2 = Kelo::Math::Vec2;
    enum class State : uint8_t { PastLowerLimit = 0, WithinLimits = 1, PastUpperLimit = 2 };

    WheelJointSettings joint;  // copied from the component for every step
    WheelJointSolveProcess processBuffer;
    Vec2 pivot;  // from each body's centre of mass, in the body's frame
    Vec2 connectedPivot;

    // Along the two directions of the process.
    float velImpulse_SinceIntegration[2] = {};
    float fullImpulse_SinceIntegration[2] = {};
    float sumVelImpulses_InFrame[2] = {};
    State state = State::WithinLimits;
    State prevState = State::WithinLimits;

    // The motor. Speeds are in degrees per second, chassis minus wheel: a positive one rolls to the right.
    float angVelImpulse_SinceIntegration = 0.0f;
    float motorVelocity = 0.0f;
    float prevMotorError = 0.0f;
    float prevTorque = 0.0f;
    float avgTorque = 0.0f;  // over the iterations of the step
    float avgVelocity = 0.0f;
    bool lastMomentBeforeRelease_SolveMotorAfterWarmStartingToStopWheelsFromRolling = false;
    bool parkingBrakesOn = false;
    float timeElapsedUnderThresholdSpeed = 0.0f;
    float refAngleForParkingBrake = 0.0f;

    // Due for every step, once the settings are copied. The indices are those of the bodies' motions.
    void PrepForSolving(const SolverSettings& settings, const RigidbodyState& body0, int motionIdx0,
                        const RigidbodyState& body1, int motionIdx1);

    // Each runs over all joints in the order of the world's list.
    using Joints = std::span<WheelJointState>;
    static void All_NotWarmstarted(Joints joints, Motion* motions, bool isFirstAfterIntegration,
                                   const SolverSettings& settings);
    static void All_Warmstart(Joints joints, Motion* motions, const SolverSettings& settings);
    static void All_SolveMotorsFirst(Joints joints, Motion* motions, const SolverSettings& settings);
    static void All_Solve(Joints joints, Motion* motions, const SolverSettings& settings);
    static void All_SolvePosition(Joints joints, Motion* motions, const SolverSettings& settings);

  private:
    void ClearImpulses(const SolverSettings& settings);
    void UpdateState();

    void Solve_NotWarmstarted(Motion& motion0, Motion& motion1, bool isFirstAfterIntegration,
                              const SolverSettings& settings);
    void Warmstart(Motion& motion0, Motion& motion1, const SolverSettings& settings);
    void SolveAcross(int direction, Motion& motion0, Motion& motion1, const SolverSettings& settings);
    void SolveAlongAxis(Motion& motion0, Motion& motion1, const SolverSettings& settings);
    void SolveSpring(Motion& motion0, Motion& motion1, const SolverSettings& settings) const;
    void Solve_Position(Motion& motion0, Motion& motion1, const SolverSettings& settings) const;

    void SolveMotor(Motion& motion0, Motion& motion1, const SolverSettings& settings);
    void SolveSimpleVelocityMotor(Motion& motion0, Motion& motion1, const SolverSettings& settings);
    void SolveSimplePositionMotor_OnlyTauWithoutDamping(Motion& motion0, Motion& motion1,
                                                        const SolverSettings& settings);
    void UpdateParkingBrake(float velocity, const Motion& motion0, const Motion& motion1,
                            const SolverSettings& settings);
};

}  // namespace KeloPhysics
