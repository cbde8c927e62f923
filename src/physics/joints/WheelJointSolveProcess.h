#pragma once

#include <cstdint>

#include "physics/joints/JointDirection.h"
#include "physics/joints/WheelJointSettings.h"

namespace Kelo::Physics {
struct SolverSettings;
}

namespace KeloPhysics {

struct RigidbodyState;

// What a wheel joint's solve needs, built anew for every step. A hinge holds the pivots together along x and
// y; a suspension limits the way along its axis, which is its first direction, and holds across it.
struct WheelJointSolveProcess {
    using Motion = Kelo::Physics::Solver::Motion;
    using Vec2 = Kelo::Math::Vec2;

    static constexpr int16_t StandingStill = -1;  // in place of a motion: the world itself

    int16_t motionIdx0 = -1;
    int16_t motionIdx1 = StandingStill;
    JointDirection directions[2];
    float springStiffness = 0.0f;
    float springDamping = 0.0f;

    // From here on as of the last integration.
    float posErrors[2] = {};
    float limitError = 0.0f;  // how far the wheel is past a limit, negative below the lower one
    Vec2 fromLimit;           // how far it is above the lower limit and above the upper one

    void BuildProcess_PerFrame(const RigidbodyState& body0, const RigidbodyState& body1, Vec2 pivot,
                               Vec2 connectedPivot, const WheelJointSettings& joint);
    void ComputeAndCacheSpringParams(const WheelJointSettings& joint,
                                     const Kelo::Physics::SolverSettings& settings);
    void RecalculatePositionErrors_PerIntegration(const Motion& motion0, const Motion& motion1,
                                                  const WheelJointSettings& joint);

    static float ErrorPastLimits(float offset, Vec2 limits);
};

}  // namespace KeloPhysics
