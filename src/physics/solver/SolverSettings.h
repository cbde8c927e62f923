#pragma once

#include "engine/content/Fields.h"
#include "physics/math/Vec2.h"
#include "physics/solver/ContactSolverSettings.h"
#include "physics/solver/JointSolverSettings.h"

namespace Kelo::Physics {

// Every number that steers the solver. The world works on a copy of the shipped settings, because each step
// derives values from them. Node and body velocities are displacements per integration, so a change of the
// time step or of the number of iterations changes what they mean.
struct SolverSettings {
    FIELDS(SolverSettings)
    Kelo::Math::Vec2 gravity{0.0f, -9.81f};
    float gravityFadeinDuration = 0.0f;

    int numIterations = 4;
    bool integrateInSolverIterations = true;  // otherwise once, at the end of the step
    int numEdgeSubIterations = 1;
    float edgeTau = 1.0f;      // share of an edge's position error that one impulse corrects
    float edgeDamping = 0.7f;  // share of its velocity error
    bool warmStarting = false;
    float warmStartingRatio = 1.0f;
    bool usePostProjection = false;
    int posSubIterations = 2;
    float posEdgeTau = 0.8f;
    bool testOnly_integrateInEdgeSubIterations = false;
    bool solveNodesLast = false;
    bool enableFriction = true;

    ContactSolverSettings bodyContact;    // bodies against bodies and against what stands still
    ContactSolverSettings bridgeContact;  // against bridge pieces that can move
    JointSolverSettings joints;
    JointSolverSettings dynamicAnchors;
    bool solveDynamicAnchorsInBridgeSolver = false;

    float collisionTolerance = 0.3f;
    float maxContactPointDistance = 0.05f;
    bool predictiveContactPoints = true;
    bool enableFastCollisions = true;
    bool enableWelding = true;
    bool betterFastCollisionSlicing = true;
    bool betterSlowCollisionSlicing = true;
    bool testFastCollisionsForAllMarked = false;
    bool debug_createPointsAtNegDistance = false;
    bool unwrapContactCaching = false;

    bool limitImpulsesInSolver = true;  // an edge never pulls or pushes harder than it can bear
    float inSolverImpulseLimitMultiplier = 1.001f;
    bool useSharedLimitForEntireFrameDuration = false;
    bool applyBreakageInSolver = false;
    bool debug_useCollisionCaches = true;

    float nodeVelocityDrag = 0.0f;  // drags are the share that is lost in a second
    bool clipNodeVelocities = true;
    float rigidbodyLinearDrag = 0.0f;
    float rigidbodyAngularDrag = 0.0f;
    bool clipBodyVelocities = true;
    float maxLinearVelocity = 100.0f;
    float maxAngularVelocity_degPerSec = 3600.0f;
    float strengthMultiplier = 1.0f;

    bool unlockFramerate = false;
    bool forceOneSimulationStepPerFrame = false;
    bool updateInertiaWithCenterOfMassModifier = false;

    float frameDeltaTime = 0.0f;  // the length of a step, set by the world when it wakes

    // Derived for every step.
    float gravityMagnitude = 0.0f;
    Kelo::Math::Vec2 scaledGravity;
    float invNumIterations = 0.0f;
    float oneLess_rigidbodyLinearDrag_PerIntegration = 1.0f;
    float oneLess_rigidbodyAngularDrag_PerIntegration = 1.0f;
    float maxLinearVelocityDisplacement_perIntegrationIteration = 0.0f;
    float maxAngularVelocity_radPerSec_perIntegrationIteration = 0.0f;
    float deltaTimeForVelocity = 0.0f;      // one integration of the bodies
    float deltaTimeForVelocityEdge = 0.0f;  // one integration of the nodes
    int numEdgeIterationsPerFrame = 0;
    int numEdgeIntegrationsPerFrame = 0;
    float nodeToMotionVelocityMultiplier = 1.0f;
    float motionToNodeVelocityMultiplier = 1.0f;

    // Due at the start of every step, with the time simulated so far.
    void CacheValuesForFrame(float timeElapsed);

    // The same values straight from the settings, for who asks before the first step.
    float _deltaTimeForVelocity() const;
    float _deltaTimeForVelocityEdge() const;
    float _force2Impulse() const;
};

}  // namespace Kelo::Physics
