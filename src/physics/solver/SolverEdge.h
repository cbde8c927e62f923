#pragma once

#include <cstddef>
#include <cstdint>

namespace Kelo::Physics {
struct SolverSettings;
}

namespace Kelo::Physics::Solver {

// A member of the bridge as the solver sees it: a distance constraint between two nodes. Impulses are mass
// times displacement per integration, and positive ones pull the ends together. The record fills one cache
// line; the fields of the first two groups are read together.
struct SolverEdge {
    float length = 0.0f;          // at rest
    float lengthVelocity = 0.0f;  // by which a piston changes it per integration
    float virtualMass_Stiffness_Tau = 0.0f;
    float virtualMass_Damping_Damping = 0.0f;

    float maxImpulsePerIntegration = 0.0f;  // the edge breaks above it
    float sumFullImpulsesInFrame = 0.0f;
    float sumFullImpulses = 0.0f;  // since the normals were cached
    float sumVelImpulses = 0.0f;   // the part of it that damps

    float virtualMass = 0.0f;
    float stiffness = 0.0f;  // 1 for a rigid edge, 0 for one that is broken or disabled
    float damping = 0.0f;

    // Cached once per integration.
    float directionX = 0.0f;  // from A to B
    float directionY = 0.0f;
    float cachedPosError = 0.0f;  // how much longer than at rest

    int16_t nodeIdxA = -1;
    int16_t nodeIdxB = -1;
    bool isForceClamped : 1 = false;
    bool pin_isUnbreakable : 1 = false;
    bool isBroken : 1 = false;
    bool isRope : 1 = false;    // can only pull
    bool isSpring : 1 = false;  // stiffness and damping hold spring values

    void InitDefaults() { stiffness = damping = 1.0f; }
    // The mean impulse of the last step's integrations as a share of what breaks the edge.
    float LoadInFrame(int numIntegrations) const {
        if (sumFullImpulsesInFrame == 0.0f) return 0.0f;  // also for an edge without strength
        return sumFullImpulsesInFrame / (static_cast<float>(numIntegrations) * maxImpulsePerIntegration);
    }
    // The mean force of the last step, positive under tension.
    float GetLastFrameForce(const SolverSettings& settings) const;
};
static_assert(sizeof(SolverEdge) == 64);
// FourRecords takes these together, by the name of the first.
static_assert(offsetof(SolverEdge, lengthVelocity) == offsetof(SolverEdge, length) + 4 &&
              offsetof(SolverEdge, virtualMass_Stiffness_Tau) == offsetof(SolverEdge, length) + 8 &&
              offsetof(SolverEdge, virtualMass_Damping_Damping) == offsetof(SolverEdge, length) + 12);
static_assert(offsetof(SolverEdge, sumFullImpulsesInFrame) ==
              offsetof(SolverEdge, maxImpulsePerIntegration) + 4);
static_assert(offsetof(SolverEdge, sumVelImpulses) == offsetof(SolverEdge, sumFullImpulses) + 4);

}  // namespace Kelo::Physics::Solver
