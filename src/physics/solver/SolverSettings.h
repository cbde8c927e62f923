#pragma once

#include "engine/content/Fields.h"
#include "physics/math/Vec2.h"
#include "physics/solver/ContactSolverSettings.h"
#include "physics/solver/JointSolverSettings.h"

namespace Kelo::Physics {

// Every number that steers the solver. What the game uses stands in content/physics/solver_settings.json; the
// world works on a copy of that, because each step derives values from it.
//
// A step runs several iterations, and each moves everything on by its share of the time, which is called an
// integration. Velocities are displacements per integration, so a change of the time step or of the number of
// iterations changes what they mean.
struct SolverSettings {
    FIELDS(SolverSettings)
    // What a run of the game depends on.
    Kelo::Math::Vec2 gravity{0.0f, -9.81f};
    float gravityFadeinDuration = 0.0f;  // seconds in which gravity sets in at the start of a run
    int numIterations = 4;
    bool enableFriction = true;

    // Edges; SimdEdgeSolver.cpp has the mathematics.
    float edgeTau = 1.0f;               // the share of a length error that one impulse corrects
    float edgeDamping = 0.7f;           // the share of a velocity error that one impulse corrects
    bool limitImpulsesInSolver = true;  // never pull or push harder than the strength of an edge...
    float inSolverImpulseLimitMultiplier = 1.001f;  // ...times this
    float strengthMultiplier = 1.0f;                // multiplies the strength of all edges

    ContactSolverSettings bodyContact;    // contacts between bodies, and with fixed pieces of the bridge
    ContactSolverSettings bridgeContact;  // contacts with pieces of the bridge that can move
    JointSolverSettings joints;           // wheels
    JointSolverSettings dynamicAnchors;   // joints of the bridge that are pinned to bodies

    // The search for contacts.
    float collisionTolerance = 0.3f;        // metres; shapes this near are looked at
    float maxContactPointDistance = 0.05f;  // metres; surfaces this near act on each other
    bool enableFastCollisions = true;       // continuous collision detection (HighFrequencyCollision)
    bool enableWelding = true;  // look for such contacts where the shapes are an integration later
    bool betterFastCollisionSlicing = true;  // contacts of very fast pairs act from farther away
    bool betterSlowCollisionSlicing = true;  // slow pairs are looked at less often on their way

    // Drags are the share of its velocity that something loses in a second.
    float nodeVelocityDrag = 0.0f;
    bool clipNodeVelocities = true;  // keep nodes within maxLinearVelocity
    float rigidbodyLinearDrag = 0.0f;
    float rigidbodyAngularDrag = 0.0f;
    bool clipBodyVelocities = true;    // keep bodies within both limits below
    float maxLinearVelocity = 100.0f;  // metres per second
    float maxAngularVelocity_degPerSec = 3600.0f;

    // Other ways to solve a step, which the game never takes. Their code is in generic/.
    bool integrateInSolverIterations = true;             // false: only the last iteration moves things on
    int numEdgeSubIterations = 1;                        // how often each iteration corrects the edges
    bool testOnly_integrateInEdgeSubIterations = false;  // each sub-iteration moves the nodes, too
    bool warmStarting = false;  // edges begin each integration with the impulses of the last one
    float warmStartingRatio = 1.0f;
    bool usePostProjection = false;  // after each integration, also correct lengths by moving the nodes
    int posSubIterations = 2;        // how often usePostProjection goes through the edges
    float posEdgeTau = 0.8f;         // the share of a length error that it corrects each time
    bool solveNodesLast = false;     // within an iteration, edges come after joints and contacts
    bool solveDynamicAnchorsInBridgeSolver = false;     // solve dynamicAnchors together with the edges
    bool useSharedLimitForEntireFrameDuration = false;  // limit the sum of a step, not each integration
    bool applyBreakageInSolver = false;  // an edge that has reached its strength lets go within the step

    // For experiments.
    bool testFastCollisionsForAllMarked = false;   // test fast bodies against everything, not only roads
    bool debug_createPointsAtNegDistance = false;  // contacts begin only when shapes overlap
    bool debug_useCollisionCaches = true;          // false: contacts remember nothing from step to step
    bool unlockFramerate = false;                  // draw as often as possible, to measure
    bool forceOneSimulationStepPerFrame = false;   // take one step for each drawn frame, however long that is
    bool updateInertiaWithCenterOfMassModifier = false;  // a shifted centre makes a body harder to turn
    bool predictiveContactPoints = true;                 // nothing reads it
    bool unwrapContactCaching = false;                   // nothing reads it

    float frameDeltaTime = 0.0f;  // the length of a step, set by the world when it wakes

    // Derived at the start of every step.
    float gravityMagnitude = 0.0f;
    Kelo::Math::Vec2 scaledGravity;
    float invNumIterations = 0.0f;
    float oneLess_rigidbodyLinearDrag_PerIntegration = 1.0f;
    float oneLess_rigidbodyAngularDrag_PerIntegration = 1.0f;
    float maxLinearVelocityDisplacement_perIntegrationIteration = 0.0f;
    float maxAngularVelocity_radPerSec_perIntegrationIteration = 0.0f;  // radians per integration
    float deltaTimeForVelocity = 0.0f;      // the length of one integration of the bodies, in seconds
    float deltaTimeForVelocityEdge = 0.0f;  // the length of one integration of the nodes, in seconds
    int numEdgeIterationsPerFrame = 0;
    int numEdgeIntegrationsPerFrame = 0;
    // Turn the velocity of a node into that of a motion, and back. They differ from 1 only if the nodes take
    // several integrations during one of the bodies.
    float nodeToMotionVelocityMultiplier = 1.0f;
    float motionToNodeVelocityMultiplier = 1.0f;

    // To be called at the start of every step, with the time simulated so far.
    void CacheValuesForFrame(float timeElapsed);

    // The derived values with these names, computed from the settings, for code that runs before the first
    // step.
    float _deltaTimeForVelocity() const;
    float _deltaTimeForVelocityEdge() const;
    float _force2Impulse() const;
};

}  // namespace Kelo::Physics
