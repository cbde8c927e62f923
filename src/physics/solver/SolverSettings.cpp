/*
 * Names the solver settings that count as fields, and derives from them the values that a step
 * works with. CacheValuesForFrame has to run before Solve and after frameDeltaTime is set. It
 * fills in the integration times first, since the drag factors, the speed limits and the copies
 * for contacts build on them. The helpers that begin with an underscore read only plain settings,
 * so they don't depend on that order.
 */
#include "physics/solver/SolverSettings.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "foundation/Mathf.h"
#include "physics/math/Vec2Fields.h"

namespace Kelo::Physics {

// force2ImpulseRB is absent from the joint fields, because CacheValuesForFrame sets it anew.
FIELDS_OF(ContactSolverSettings, tau, damping, frictionDamping, maxPosError, maxReferencePenetration,
          useTauOffset, useContactWarmstarting, contactWarmstartingRatio, frictionWarmstartingRatio, posTau,
          runPostProjectionInCollisionOnEveryIntegration, maxPositionCorrection, hackTest,
          highSpeedBlendRange, highSpeedBlendDuration, highSpeedBlend_forPosition, highSpeedBlend_forVelocity,
          usePrevFramesImpulseForCappingFriction, trackContactImpulseThroughFrame,
          legacy_convertPosErrorToVelError, useTwoPointSolver, useCentralFriction)
FIELDS_OF(JointSolverSettings, jointTau, jointDamping, useJointWarmstarting, jointWarmstartingRatio,
          jointPosTau, numJointPostProjectionIterations, maxJointPositionCorrection,
          clipSpringForceToWithinPrismaticLimits, warmstartVehicleEngine, useParkingBrakes)
FIELDS_OF(SolverSettings, gravity, gravityFadeinDuration, numIterations, integrateInSolverIterations,
          numEdgeSubIterations, edgeTau, edgeDamping, warmStarting, warmStartingRatio, usePostProjection,
          posSubIterations, posEdgeTau, testOnly_integrateInEdgeSubIterations, solveNodesLast, enableFriction,
          bodyContact, bridgeContact, joints, dynamicAnchors, solveDynamicAnchorsInBridgeSolver,
          collisionTolerance, maxContactPointDistance, predictiveContactPoints, enableFastCollisions,
          enableWelding, betterFastCollisionSlicing, betterSlowCollisionSlicing,
          testFastCollisionsForAllMarked, debug_createPointsAtNegDistance, unwrapContactCaching,
          limitImpulsesInSolver, inSolverImpulseLimitMultiplier, useSharedLimitForEntireFrameDuration,
          applyBreakageInSolver, debug_useCollisionCaches, nodeVelocityDrag, clipNodeVelocities,
          rigidbodyLinearDrag, rigidbodyAngularDrag, clipBodyVelocities, maxLinearVelocity,
          maxAngularVelocity_degPerSec, strengthMultiplier, unlockFramerate, forceOneSimulationStepPerFrame,
          updateInertiaWithCenterOfMassModifier)

float SolverSettings::_deltaTimeForVelocity() const {
    // A frame of 1/60 s with 4 iterations gives 1/240 s if each iteration moves the bodies,
    // otherwise the whole 1/60 s.
    return integrateInSolverIterations ? frameDeltaTime / static_cast<float>(numIterations) : frameDeltaTime;
}

// Shorter than the time for bodies only if edge sub-iterations integrate too: 2 of them turn 1/240
// s into 1/480 s.
float SolverSettings::_deltaTimeForVelocityEdge() const {
    const bool subIntegrate = integrateInSolverIterations && testOnly_integrateInEdgeSubIterations;
    const float deltaTime = _deltaTimeForVelocity();
    return subIntegrate ? deltaTime / static_cast<float>(numEdgeSubIterations) : deltaTime;
}

float SolverSettings::_force2Impulse() const {
    const float deltaTime = _deltaTimeForVelocity();
    const float squared = deltaTime * deltaTime;
    // Without integration in each iteration, all iterations share the impulse of one long
    // integration, so each solve gets an equal part. With 0.02 s and 4 iterations, that is 0.0004
    // / 4 = 0.0001, against 0.005 * 0.005 = 0.000025 when each iteration integrates.
    return integrateInSolverIterations ? squared : squared / static_cast<float>(numIterations);
}

// The results are copies, so a setting changed later has no effect on them until the next call.
// Both iteration counts have to be at least 1, as they end up as divisors.
void SolverSettings::CacheValuesForFrame(float timeElapsed) {
    ASSERT(frameDeltaTime > 0.0f);
    // Gravity grows linearly: 0.5 s into a fade of 2 s, about a quarter of it acts. The small
    // addend keeps a fade of 0 s from dividing by zero.
    scaledGravity =
        engine::Clamp01(timeElapsed / (gravityFadeinDuration + Zv::Mathf::MinDenominator)) * gravity;
    // Taken from the full gravity, so it doesn't fade in.
    gravityMagnitude = gravity.magnitude();

    const bool subIntegrate = integrateInSolverIterations && testOnly_integrateInEdgeSubIterations;
    deltaTimeForVelocity = _deltaTimeForVelocity();
    deltaTimeForVelocityEdge = _deltaTimeForVelocityEdge();
    joints.force2ImpulseRB = _force2Impulse();
    invNumIterations = 1.0f / static_cast<float>(numIterations);
    numEdgeIterationsPerFrame = numIterations * numEdgeSubIterations;
    // With 4 iterations of 2 sub-iterations each, this is 8, 4 or 1. The breakage check divides an
    // edge's summed impulses by it, so it has to match how often edges really integrate.
    numEdgeIntegrationsPerFrame = subIntegrate                  ? numEdgeIterationsPerFrame
                                  : integrateInSolverIterations ? numIterations
                                                                : 1;
    // Velocities are displacements per integration. If nodes integrate twice while a body does so
    // once, a node's velocity counts double when compared with the body's.
    nodeToMotionVelocityMultiplier = subIntegrate ? static_cast<float>(numEdgeSubIterations) : 1.0f;
    motionToNodeVelocityMultiplier = 1.0f / nodeToMotionVelocityMultiplier;

    // Drag is the share of velocity lost in one second, and the power spreads it evenly over
    // integrations. A drag of 0.36 over half a second leaves a factor of 0.8, and two of those
    // leave 0.64.
    oneLess_rigidbodyLinearDrag_PerIntegration =
        engine::Pow(1.0f - rigidbodyLinearDrag, deltaTimeForVelocity);
    oneLess_rigidbodyAngularDrag_PerIntegration =
        engine::Pow(1.0f - rigidbodyAngularDrag, deltaTimeForVelocity);
    // Limits become displacements too, to be compared with velocities directly. SimdEdgeSolver
    // clips nodes by this same linear limit.
    maxLinearVelocityDisplacement_perIntegrationIteration = maxLinearVelocity * deltaTimeForVelocity;
    maxAngularVelocity_radPerSec_perIntegrationIteration =
        maxAngularVelocity_degPerSec * deltaTimeForVelocity * engine::DegreesToRadians;

    for (ContactSolverSettings* contact : {&bodyContact, &bridgeContact}) {
        contact->nodeToMotionVelocityMultiplier = nodeToMotionVelocityMultiplier;
        contact->motionToNodeVelocityMultiplier = motionToNodeVelocityMultiplier;
        contact->integrateInSolverIterations = integrateInSolverIterations;
        contact->enableFriction = enableFriction;
        contact->numIterations = numIterations;
        contact->deltaTimeForVelocity = deltaTimeForVelocity;
        // Whatever this field held before, it is off in both sets from here on.
        contact->highSpeedBlend_forVelocity = false;
    }
}

}  // namespace Kelo::Physics
