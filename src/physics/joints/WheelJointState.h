#pragma once

#include <span>

#include "physics/joints/WheelJointSolveProcess.h"

namespace KeloPhysics {

// The solver's record of a wheel joint, which is kept from step to step. `processBuffer` is the part that is
// worked out anew for each. Motion 0 is the chassis, motion 1 the wheel.
struct WheelJointState {
    using Motion = Kelo::Physics::Solver::Motion;
    using SolverSettings = Kelo::Physics::SolverSettings;
    using Vec2 = Kelo::Math::Vec2;
    enum class State : uint8_t { PastLowerLimit = 0, WithinLimits = 1, PastUpperLimit = 2 };

    WheelJointSettings joint;  // copied from the component for every step
    WheelJointSolveProcess processBuffer;
    // Where the bodies are joined, in the frame of each and measured from its centre of mass.
    Vec2 pivot;
    Vec2 connectedPivot;

    // Along the two axes of the process. "Vel" impulses are the part that corrected a velocity error.
    float velImpulse_SinceIntegration[2] = {};
    float fullImpulse_SinceIntegration[2] = {};
    float sumVelImpulses_InFrame[2] = {};
    State state = State::WithinLimits;
    State prevState = State::WithinLimits;

    // The motor. Its speeds are those of the chassis minus those of the wheel, in degrees per second: if
    // positive, the vehicle rolls to the right.
    float angVelImpulse_SinceIntegration = 0.0f;
    float motorVelocity = 0.0f;   // at the last solve
    float prevMotorError = 0.0f;  // by how much the last solve changed the speed, in radians per integration
    float prevTorque = 0.0f;
    float avgTorque = 0.0f;  // the mean of the step's iterations
    float avgVelocity = 0.0f;
    // Solve the motor after the joints' warm start, because it has to hold the wheel, not to drive it.
    bool lastMomentBeforeRelease_SolveMotorAfterWarmStartingToStopWheelsFromRolling = false;
    bool parkingBrakesOn = false;
    float timeElapsedUnderThresholdSpeed = 0.0f;
    float refAngleForParkingBrake = 0.0f;  // the angle at which the brake holds the wheel, in degrees

    // To be called before every step, once the settings are copied. The indices are those of the motions.
    void PrepForSolving(const SolverSettings& settings, const RigidbodyState& body0, int motionIdx0,
                        const RigidbodyState& body1, int motionIdx1);

    // Each of these goes through all joints, in the order of the world's list.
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
    void SolveLockedAxis(int axisIdx, Motion& motion0, Motion& motion1, const SolverSettings& settings);
    void SolveLimitedAxis(Motion& motion0, Motion& motion1, const SolverSettings& settings);
    void SolveSpring(Motion& motion0, Motion& motion1, const SolverSettings& settings) const;
    void Solve_Position(Motion& motion0, Motion& motion1, const SolverSettings& settings) const;

    void SolveMotor(Motion& motion0, Motion& motion1, const SolverSettings& settings);
    float AccelerationLimitedChange(float velocity, float strength, const SolverSettings& settings) const;
    void SolveSimpleVelocityMotor(Motion& motion0, Motion& motion1, const SolverSettings& settings);
    void SolveSimplePositionMotor_OnlyTauWithoutDamping(Motion& motion0, Motion& motion1,
                                                        const SolverSettings& settings);
    void UpdateParkingBrake(float velocity, const Motion& motion0, const Motion& motion1,
                            const SolverSettings& settings);
};

}  // namespace KeloPhysics
