#include "physics/solver/generic/EdgeSolver.h"

#include <algorithm>
#include <cmath>

#include "foundation/Mathf.h"
#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics::Solver {

namespace {

// What limits the impulses of all edges in one pass.
struct ImpulseLimit {
    bool isOn;
    bool isSharedByFrame;
    float multiplier;
    float integrationsPerFrame;
};

void ApplyImpulse(const SolverEdge& edge, SolverNode& nodeA, SolverNode& nodeB, float impulse) {
    const Vec2 direction(edge.directionX, edge.directionY);
    nodeA.vel += direction * (impulse * nodeA.invMass);
    nodeB.vel -= direction * (impulse * nodeB.invMass);
}

void CacheNormal(SolverEdge& edge, const SolverNode& nodeA, const SolverNode& nodeB,
                 const SolverSettings& settings) {
    const Vec2 difference = nodeB.pos - nodeA.pos;
    const float length = difference.magnitude();
    edge.virtualMass_Stiffness_Tau = edge.virtualMass * edge.stiffness * settings.edgeTau;
    edge.virtualMass_Damping_Damping = edge.virtualMass * edge.damping * settings.edgeDamping;
    const Vec2 direction = difference * (1.0f / (length + Zv::Mathf::MinDenominator));
    edge.directionX = direction.x;
    edge.directionY = direction.y;
    edge.cachedPosError = length - edge.length;

    // Comes after the two factors above: so the edge still holds in this integration and lets go in the next.
    if (settings.applyBreakageInSolver && edge.isForceClamped && !edge.pin_isUnbreakable) {
        edge.isBroken = true;
        edge.stiffness = edge.damping = 0.0f;
    }
}

// Adds the impulses of the last integration to the sum of the step. A factor of 0 begins a new sum.
void GatherSumImpulses(SolverEdge& edge, float factor) {
    edge.sumFullImpulsesInFrame = factor * (edge.sumFullImpulsesInFrame + edge.sumFullImpulses);
}

// Cuts an impulse down so that the sum of the integration, or of the whole step, stays within what the edge
// can bear. The multiplier lies a thousandth above 1, so that the check at the end of the step still sees an
// overload.
float ClampImpulse(const SolverEdge& edge, float impulse, const ImpulseLimit& limit) {
    float maxImpulse = edge.maxImpulsePerIntegration * limit.multiplier;
    float low = -maxImpulse - edge.sumFullImpulses;
    float high = maxImpulse - edge.sumFullImpulses;
    if (limit.isSharedByFrame) {
        maxImpulse *= limit.integrationsPerFrame;
        low = -maxImpulse - edge.sumFullImpulses - edge.sumFullImpulsesInFrame;
        high = maxImpulse - edge.sumFullImpulses - edge.sumFullImpulsesInFrame;
    }
    if (impulse < low) return low;
    return impulse > high ? high : impulse;
}

// SimdEdgeSolver.cpp derives the arithmetic. Here, an edge may be solved several times in an integration, so
// the sums of its impulses count, too: that of a rope never falls below 0.
void SolveEdge(SolverEdge& edge, SolverNode& nodeA, SolverNode& nodeB, const ImpulseLimit& limit) {
    const float sumBefore = edge.sumFullImpulses;
    const Vec2 velocity = nodeB.vel - nodeA.vel;
    const float stretchRate =
        edge.directionX * velocity.x + edge.directionY * velocity.y - edge.lengthVelocity;
    const bool isSlack = edge.isRope && edge.cachedPosError < 0.0f;
    const float velError = isSlack ? edge.cachedPosError + stretchRate : stretchRate;
    const float posError = isSlack ? 0.0f : edge.cachedPosError;

    float velImpulse = edge.virtualMass_Damping_Damping * velError;
    const float posImpulse = edge.virtualMass_Stiffness_Tau * posError;
    if (edge.isRope) {
        const float sum = posImpulse + (velImpulse + sumBefore);
        velImpulse = std::max(sum, 0.0f) - sumBefore - posImpulse;
    }

    float impulse = posImpulse + velImpulse;
    if (limit.isOn && impulse != 0.0f) {
        const float wanted = impulse;
        impulse = ClampImpulse(edge, wanted, limit);
        const float ratio = impulse / wanted;
        edge.isForceClamped = ratio != 1.0f;
        velImpulse *= ratio;
    }
    edge.sumVelImpulses += velImpulse;
    edge.sumFullImpulses += impulse;
    ApplyImpulse(edge, nodeA, nodeB, impulse);
}

// Takes a share of the length error (posError above) out of the positions of the nodes, and moves the lighter
// node farther. Springs keep their stretch, and slack ropes stay slack.
void SolveEdgePosition(const SolverEdge& edge, SolverNode& nodeA, SolverNode& nodeB, float posEdgeTau) {
    const Vec2 difference = nodeB.pos - nodeA.pos;
    const float length = difference.magnitude();
    float posError = length - edge.length;
    if ((edge.isRope && posError < 0.0f) || edge.isSpring) posError = 0.0f;

    const float correction = edge.virtualMass * edge.stiffness * posEdgeTau * posError;
    const Vec2 direction = difference * (1.0f / (length + Zv::Mathf::MinDenominator));
    nodeA.pos += direction * (nodeA.invMass * correction);
    nodeB.pos -= direction * (nodeB.invMass * correction);
}

}  // namespace

void EdgeSolver::CacheNormals(EdgeSolverInput input, bool gatherSumImpulses) {
    SolverNode* const nodes = input.nodes.data();
    const float factor = gatherSumImpulses ? 1.0f : 0.0f;
    for (SolverEdge& edge : input.edges) {
        CacheNormal(edge, nodes[edge.nodeIdxA], nodes[edge.nodeIdxB], input.settings);
        GatherSumImpulses(edge, factor);
        edge.sumVelImpulses = edge.sumFullImpulses = 0.0f;
    }
}

void EdgeSolver::CacheNormalsAndWarmStart(EdgeSolverInput input, bool gatherSumImpulses) {
    SolverNode* const nodes = input.nodes.data();
    const float factor = gatherSumImpulses ? 1.0f : 0.0f;
    for (SolverEdge& edge : input.edges) {
        SolverNode& nodeA = nodes[edge.nodeIdxA];
        SolverNode& nodeB = nodes[edge.nodeIdxB];
        CacheNormal(edge, nodeA, nodeB, input.settings);
        GatherSumImpulses(edge, factor);
        if (edge.isBroken || edge.isSpring) {
            edge.sumVelImpulses = edge.sumFullImpulses = 0.0f;
            continue;
        }
        // What the last integration needed is likely to be needed again, but only against the velocities: the
        // length error that it corrected is gone.
        const float impulse = edge.sumVelImpulses * input.settings.warmStartingRatio;
        edge.sumVelImpulses = edge.sumFullImpulses = impulse;
        ApplyImpulse(edge, nodeA, nodeB, impulse);
    }
}

void EdgeSolver::SolveVelocityAndPosition(EdgeSolverInput input) {
    const SolverSettings& settings = input.settings;
    const ImpulseLimit limit{settings.limitImpulsesInSolver && input.areEdgesBreakable,
                             settings.useSharedLimitForEntireFrameDuration,
                             settings.inSolverImpulseLimitMultiplier,
                             static_cast<float>(settings.numEdgeIntegrationsPerFrame)};
    SolverNode* const nodes = input.nodes.data();
    for (SolverEdge& edge : input.edges) SolveEdge(edge, nodes[edge.nodeIdxA], nodes[edge.nodeIdxB], limit);
}

void EdgeSolver::SolvePosition(EdgeSolverInput input) {
    SolverNode* const nodes = input.nodes.data();
    for (const SolverEdge& edge : input.edges)
        SolveEdgePosition(edge, nodes[edge.nodeIdxA], nodes[edge.nodeIdxB], input.settings.posEdgeTau);
}

void EdgeSolver::GatherLastImpulses(std::span<SolverEdge> edges) {
    for (SolverEdge& edge : edges) edge.sumFullImpulsesInFrame += edge.sumFullImpulses;
}

}  // namespace Kelo::Physics::Solver
