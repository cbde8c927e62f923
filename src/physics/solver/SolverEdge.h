#pragma once

#include <cstddef>
#include <cstdint>

namespace Kelo::Physics {
struct SolverSettings;
}

namespace Kelo::Physics::Solver {

// A beam, rope, spring or piston as the solver sees it: it holds two nodes at a distance. SimdEdgeSolver.cpp
// derives how. Positive impulses pull the ends together, so a positive sum means tension.
//
// The record fills one cache line, and the solver's inner loop reads the first two groups of fields.
struct SolverEdge {
    float length = 0.0f;                       // at rest, in metres
    float lengthVelocity = 0.0f;               // how much a moving piston changes `length` per integration
    float virtualMass_Stiffness_Tau = 0.0f;    // turns a length error into an impulse
    float virtualMass_Damping_Damping = 0.0f;  // turns a velocity error into an impulse

    float maxImpulsePerIntegration = 0.0f;  // the edge breaks when the mean impulse of a step is higher
    float sumFullImpulsesInFrame = 0.0f;    // of the step's integrations so far
    float sumFullImpulses = 0.0f;           // of the current integration
    float sumVelImpulses = 0.0f;            // the part of sumFullImpulses that corrected a velocity error

    float virtualMass = 0.0f;  // what the two ends weigh against a pull along the edge
    float stiffness = 0.0f;    // how hard a length error is corrected: 1 for a beam, 0 for a frozen edge
    float damping = 0.0f;      // how hard a velocity error is corrected, in the same way

    // Measured at the start of each integration.
    float directionX = 0.0f;  // from A to B, of length 1
    float directionY = 0.0f;
    float cachedPosError = 0.0f;  // how much longer the edge is than at rest

    int16_t nodeIdxA = -1;
    int16_t nodeIdxB = -1;
    bool isForceClamped : 1 = false;     // its last impulse was cut down to its strength
    bool pin_isUnbreakable : 1 = false;  // a pin that gives way to hydraulics, which is no break
    bool isBroken : 1 = false;
    bool isRope : 1 = false;    // can only pull
    bool isSpring : 1 = false;  // `stiffness` and `damping` are those of a spring, see Spring.cpp

    void InitDefaults() { stiffness = damping = 1.0f; }
    // The mean force of the last step as a share of what breaks the edge.
    float NormalizedTension(int numIntegrations) const {
        if (sumFullImpulsesInFrame == 0.0f) return 0.0f;  // an edge without strength would divide by 0
        return sumFullImpulsesInFrame / (static_cast<float>(numIntegrations) * maxImpulsePerIntegration);
    }
    // The mean force of the last step, to compare with EdgeMaterial::strength. Positive under tension.
    float GetLastFrameForce(const SolverSettings& settings) const;
};
static_assert(sizeof(SolverEdge) == 64);
// SimdEdgeSolver reads and writes these fields in one go, as numbers in a row.
static_assert(offsetof(SolverEdge, lengthVelocity) == offsetof(SolverEdge, length) + 4 &&
              offsetof(SolverEdge, virtualMass_Stiffness_Tau) == offsetof(SolverEdge, length) + 8 &&
              offsetof(SolverEdge, virtualMass_Damping_Damping) == offsetof(SolverEdge, length) + 12);
static_assert(offsetof(SolverEdge, sumFullImpulsesInFrame) ==
              offsetof(SolverEdge, maxImpulsePerIntegration) + 4);
static_assert(offsetof(SolverEdge, sumVelImpulses) == offsetof(SolverEdge, sumFullImpulses) + 4);

}  // namespace Kelo::Physics::Solver
