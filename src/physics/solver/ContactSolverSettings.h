#pragma once

#include "engine/content/Fields.h"
#include "physics/math/Vec2.h"

namespace Kelo::Physics {

// How contacts are solved. The world has one set for solid ground and bodies, and one for moving bridge
// pieces.
struct ContactSolverSettings {
    FIELDS(ContactSolverSettings)
    float tau = 0.8f;      // share of the position error that a normal impulse corrects
    float damping = 0.8f;  // share of the velocity error
    float frictionDamping = 0.8f;
    float maxPosError = 0.2f;              // deeper penetration is corrected no faster than this
    float maxReferencePenetration = 1.0f;  // the deepest first contact that is left as it was found
    bool useTauOffset = true;              // lets shapes rest 0.01 apart
    bool useContactWarmstarting = false;
    float contactWarmstartingRatio = 1.0f;
    float frictionWarmstartingRatio = 1.0f;
    float posTau = 1.0f;
    bool runPostProjectionInCollisionOnEveryIntegration = false;
    float maxPositionCorrection = 0.2f;
    bool hackTest = true;  // inactive contacts lose their impulses in every iteration, not only the first

    // A fast body meets a light road piece as if that were heavier: fully above the second speed, not at all
    // below the first one (units per second).
    Kelo::Math::Vec2 highSpeedBlendRange{10.0f, 20.0f};
    float highSpeedBlendDuration = 1.0f;
    bool highSpeedBlend_forPosition = false;
    bool highSpeedBlend_forVelocity = false;

    // Copied from the solver's settings for every step.
    float deltaTimeForVelocity = 0.0f;
    int numIterations = 0;
    float nodeToMotionVelocityMultiplier = 1.0f;
    float motionToNodeVelocityMultiplier = 1.0f;
    bool integrateInSolverIterations = false;
    bool enableFriction = false;

    bool usePrevFramesImpulseForCappingFriction = false;
    bool trackContactImpulseThroughFrame = true;
    bool legacy_convertPosErrorToVelError = true;
    bool useTwoPointSolver = false;
    bool useCentralFriction = false;
};

}  // namespace Kelo::Physics
