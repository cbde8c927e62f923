#pragma once

#include <cstdint>

#include "physics/joints/JointAxis.h"
#include "physics/joints/WheelJointSettings.h"

namespace Kelo::Physics {
struct SolverSettings;
}

namespace KeloPhysics {

struct RigidbodyState;

// What the solver needs to know of a wheel joint, worked out anew for every step. A joint has two axes. A
// plain one holds the pivots together along both, which are x and y. With a suspension, the wheel can move
// along the first axis between two limits, and the second one is square to that and holds the wheel.
struct WheelJointSolveProcess {
    using Motion = Kelo::Physics::Solver::Motion;
    using Vec2 = Kelo::Math::Vec2;

    static constexpr int16_t FixedToWorld = -1;  // for the world itself, which has no motion

    int16_t motionIdx0 = -1;
    int16_t motionIdx1 = FixedToWorld;
    JointAxis axes[2];
    // The spring's impulse in one solve, for each metre of posError and of velError.
    float springStiffness = 0.0f;
    float springDamping = 0.0f;

    // Measured again after every integration.
    float posErrors[2] = {};
    float limitError = 0.0f;  // how far the wheel is past a limit: negative below the lower one, 0 between
    Vec2 fromLimit;           // how far the wheel is above the lower limit (x), and above the upper one (y)

    void BuildProcess_PerFrame(const RigidbodyState& body0, const RigidbodyState& body1, Vec2 pivot,
                               Vec2 connectedPivot, const WheelJointSettings& joint);
    void ComputeAndCacheSpringParams(const WheelJointSettings& joint,
                                     const Kelo::Physics::SolverSettings& settings);
    void RecalculatePositionErrors_PerIntegration(const Motion& motion0, const Motion& motion1,
                                                  const WheelJointSettings& joint);

    static float ErrorPastLimits(float offset, Vec2 limits);
};

}  // namespace KeloPhysics
