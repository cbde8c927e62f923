/*
 * Solves the edges as impulses between pairs of nodes, in settings.numIterations rounds. Each
 * round prepares all edges from the current positions, then applies their impulses one after the
 * other, then moves the nodes. Velocities are distances per round, so they are added to positions
 * without a time step. An edge sees the velocities that earlier edges have changed, so the order
 * of the edges affects the result.
 */
#include "bench/PlainEdgeLoop.h"

#include "engine/math/Numbers.h"
#include "foundation/Mathf.h"
#include "physics/solver/SolverSettings.h"

using Kelo::Math::Vec2;
using Kelo::Physics::SolverSettings;
using Kelo::Physics::Solver::SolverEdge;
using Kelo::Physics::Solver::SolverNode;

namespace {

void StartIntegration(SolverEdge& edge, const SolverNode& a, const SolverNode& b, bool isFirst,
                      const SolverSettings& settings) {
    const Vec2 difference = b.pos - a.pos;
    const float length = difference.magnitude();
    // The small addend keeps two nodes at the same place from a division by zero; their direction
    // is then zero.
    const Vec2 direction = difference * (1.0f / (length + Zv::Mathf::MinDenominator));
    edge.directionX = direction.x;
    edge.directionY = direction.y;
    edge.cachedPosError = length - edge.length;
    edge.virtualMass_Stiffness_Tau = edge.virtualMass * edge.stiffness * settings.edgeTau;
    edge.virtualMass_Damping_Damping = edge.virtualMass * edge.damping * settings.edgeDamping;
    // Adds the previous round's impulse before it is reset below. The first round starts from
    // zero, and RunPlainEdgeLoop adds the last round's at the end.
    edge.sumFullImpulsesInFrame =
        (isFirst ? 0.0f : 1.0f) * (edge.sumFullImpulsesInFrame + edge.sumFullImpulses);
    edge.sumVelImpulses = edge.sumFullImpulses = 0.0f;
}

void SolveEdge(SolverEdge& edge, SolverNode& a, SolverNode& b, const SolverSettings& settings) {
    const Vec2 direction(edge.directionX, edge.directionY);
    const float stretchRate = Dot(direction, b.vel - a.vel) - edge.lengthVelocity;
    float velImpulse = edge.virtualMass_Damping_Damping * stretchRate;
    float impulse = edge.virtualMass_Stiffness_Tau * edge.cachedPosError + velImpulse;
    // Without this test, the ratio could be 0 / 0. With a limit of 2, an impulse of 8 gives the
    // ratio 0.25: the impulse becomes 2 and its velocity part shrinks to a quarter.
    if (impulse != 0.0f) {
        const float maxImpulse = edge.maxImpulsePerIntegration * settings.inSolverImpulseLimitMultiplier;
        const float ratio = engine::Clamp(impulse, -maxImpulse, maxImpulse) / impulse;
        edge.isForceClamped = ratio != 1.0f;
        impulse = engine::Clamp(impulse, -maxImpulse, maxImpulse);
        velImpulse *= ratio;
    }
    edge.sumVelImpulses += velImpulse;
    edge.sumFullImpulses += impulse;
    a.vel += direction * (impulse * a.invMass);
    b.vel -= direction * (impulse * b.invMass);
}

void MoveNodes(std::span<SolverNode> nodes, const SolverSettings& settings) {
    const float deltaTime = settings.deltaTimeForVelocityEdge;
    const float dragFactor = engine::Pow(1.0f - settings.nodeVelocityDrag, deltaTime);
    // Squared, since a velocity here is a distance per round: acceleration times time gives a
    // speed, and times time again the distance.
    const Vec2 gravity = settings.scaledGravity * deltaTime * deltaTime;
    const float maxSpeed = settings.maxLinearVelocityDisplacement_perIntegrationIteration;
    for (SolverNode& node : nodes) {
        if (node.vel.sqrMagnitude() > maxSpeed * maxSpeed) node.vel *= maxSpeed / node.vel.magnitude();
        node.pos += node.vel;
        node.vel = dragFactor * node.vel + gravity * node.gravityScale;
    }
}

}  // namespace

void RunPlainEdgeLoop(std::span<SolverEdge> edges, std::span<SolverNode> nodes,
                      const SolverSettings& settings) {
    for (int i = 0; i < settings.numIterations; i++) {
        for (SolverEdge& edge : edges)
            StartIntegration(edge, nodes[edge.nodeIdxA], nodes[edge.nodeIdxB], i == 0, settings);
        for (SolverEdge& edge : edges) SolveEdge(edge, nodes[edge.nodeIdxA], nodes[edge.nodeIdxB], settings);
        MoveNodes(nodes, settings);
    }
    for (SolverEdge& edge : edges) edge.sumFullImpulsesInFrame += edge.sumFullImpulses;
}
