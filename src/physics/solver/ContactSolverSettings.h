#pragma once

#include "engine/content/Fields.h"
#include "physics/math/Vec2.h"

namespace Kelo::Physics {

// How contacts are solved; ContactImpulse.cpp has the mathematics. The world has one set for contacts with
// bodies and solid ground, and one for those with moving pieces of the bridge.
struct ContactSolverSettings {
    FIELDS(ContactSolverSettings)
    float tau = 0.8f;              // the share of an overlap that one impulse corrects
    float damping = 0.8f;          // the share of the closing velocity that one impulse stops
    float frictionDamping = 0.8f;  // the share of the sliding velocity that one impulse stops
    float maxPosError = 0.2f;      // the most overlap that one impulse works on, in metres

    // Shapes that overlap when they first touch aren't pushed apart at once: that overlap is accepted, up to
    // this depth, and then shrinks slowly.
    float maxReferencePenetration = 1.0f;
    bool useTauOffset = true;  // surfaces no more than 0.01 metres apart count as touching

    // Begin each integration with the impulses of the last one, as the game does. At the end of a step,
    // overlaps are then also taken out of the positions.
    bool useContactWarmstarting = false;
    float contactWarmstartingRatio = 1.0f;
    float frictionWarmstartingRatio = 1.0f;
    float posTau = 1.0f;                 // the share of an overlap that is taken out of the positions
    float maxPositionCorrection = 0.2f;  // the most overlap that is taken out at once, in metres
    // Contacts that don't act forget the impulses of the last integration in every iteration. If false, only
    // in the first iteration of a step.
    bool hackTest = true;
    bool trackContactImpulseThroughFrame = true;  // a contact may take back what it gave earlier in the step

    // A loose road piece that flies into a body would kick it hard. So it counts as lighter than it is if it
    // is faster than the first of these speeds (metres per second), and as nearly weightless from the second
    // one on. While the two touch, its weight comes back within the duration (seconds).
    Kelo::Math::Vec2 highSpeedBlendRange{10.0f, 20.0f};
    float highSpeedBlendDuration = 1.0f;

    // Other ways, which the game never takes.
    bool highSpeedBlend_forPosition = false;  // until its weight is back, also correct overlaps more slowly
    bool highSpeedBlend_forVelocity = false;  // also stop less of the velocity; every step switches this off
    bool runPostProjectionInCollisionOnEveryIntegration = false;  // take overlaps out not only after a step
    bool usePrevFramesImpulseForCappingFriction = false;  // limit friction by the pressure of the last step
    // Iterations that share one integration each work on the whole overlap, not on a part of it. Without
    // this, the two-point solver leaves overlaps alone.
    bool legacy_convertPosErrorToVelError = true;
    bool useTwoPointSolver = false;   // solve both points between two bodies at once
    bool useCentralFriction = false;  // with useTwoPointSolver: one friction impulse between the two points

    // Copied from the solver's settings at the start of every step.
    float deltaTimeForVelocity = 0.0f;
    int numIterations = 0;
    float nodeToMotionVelocityMultiplier = 1.0f;
    float motionToNodeVelocityMultiplier = 1.0f;
    bool integrateInSolverIterations = false;
    bool enableFriction = false;
};

}  // namespace Kelo::Physics
