#include "physics/solver/SimdEdgeSolver.h"

#include <limits>

#include "engine/math/Numbers.h"
#include "foundation/Mathf.h"
#include "physics/solver/Solver.h"
#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics::Solver {

using Kelo::Math::Abs;
using Kelo::Math::Float4;
using Kelo::Math::FourRecords;
using Kelo::Math::IsAny;
using Kelo::Math::LaneMask;

namespace {

constexpr float MaxFloat = std::numeric_limits<float>::max();

}  // namespace

// In this file, 0.0f + x, x - 0.0f and 0.0f * x look idle, but decide whether a zero is +0 or -0. With other
// settings (generic/EdgeSolver.cpp), a sum of earlier impulses stands in the place of that 0, and both ways
// have to end in the same bits.

SimdEdgeSolver::SimdEdgeSolver(const SolverInput& input)
    : m_Edges(input.edges.data()),
      m_Nodes(input.nodes.data()),
      m_IsLimited(input.settings.limitImpulsesInSolver && input.areEdgesBreakable),
      m_LimitMultiplier(input.settings.inSolverImpulseLimitMultiplier) {
    const SolverSettings& settings = input.settings;
    for (SolverEdge& edge : input.edges) {
        edge.virtualMass_Stiffness_Tau = edge.virtualMass * edge.stiffness * settings.edgeTau;
        edge.virtualMass_Damping_Damping = edge.virtualMass * edge.damping * settings.edgeDamping;
        edge.sumFullImpulsesInFrame = 0.0f * (edge.sumFullImpulsesInFrame + edge.sumFullImpulses);
        m_HasRopes |= edge.isRope;
        m_HasClampedEdges |= edge.isForceClamped;
    }

    const float deltaTime = settings.deltaTimeForVelocityEdge;
    m_DragFactor = engine::Pow(1.0f - settings.nodeVelocityDrag, deltaTime);
    m_Gravity = settings.scaledGravity * deltaTime * deltaTime;
    m_MaxSpeed = settings.maxLinearVelocityDisplacement_perIntegrationIteration;
    m_MaxSpeedSqr =
        settings.clipNodeVelocities ? m_MaxSpeed * m_MaxSpeed : std::numeric_limits<float>::infinity();
}

void SimdEdgeSolver::SolveEdges(std::span<const EdgeSchedule::EdgeBatch> batches) {
    m_HasRopes ? Solve<true>(batches) : Solve<false>(batches);
}

// Holds two nodes at a distance. What is wrong with it, and how much that grows in one integration:
//
//     posError = |posB - posA| - length
//     velError = direction * (velB - velA) - lengthVelocity
//
// An impulse pulls A and B together, which lowers velError by impulse / virtualMass, where
// 1 / virtualMass = invMassA + invMassB. The next move of the nodes leaves an error of posError + velError,
// so the impulse virtualMass * (posError + velError) would leave none. But each edge knows only itself, and
// neighbours that all correct everything would overshoot together. So each corrects a part:
//
//     impulse = virtualMass * (stiffness * edgeTau * posError + damping * edgeDamping * velError)
//
// A rope only pulls: its impulse is never below 0. While it is slack, only that part of velError counts that
// would stretch it past its length.
template <bool HasRopes>
void SimdEdgeSolver::Solve(std::span<const EdgeSchedule::EdgeBatch> batches) {
    // Copies of the members, which the compiler would otherwise read again after every store below.
    SolverEdge* const allEdges = m_Edges;
    SolverNode* const allNodes = m_Nodes;
    const bool isLimited = m_IsLimited;
    const float limitMultiplier = m_LimitMultiplier;
    for (const EdgeSchedule::EdgeBatch& batch : batches) {
        const FourRecords edges(allEdges, batch.edges);
        const FourRecords nodesA(allNodes, batch.nodesA), nodesB(allNodes, batch.nodesB);
        Float4 length, lengthVelocity, stiffness, damping;
        edges.Load(&SolverEdge::length, length, lengthVelocity, stiffness, damping);
        Float4 strength, sumInFrame;
        edges.Load(&SolverEdge::maxImpulsePerIntegration, strength, sumInFrame);
        Float4 posAx, posAy, posBx, posBy, velAx, velAy, velBx, velBy;
        nodesA.Load(&SolverNode::pos, posAx, posAy);
        nodesB.Load(&SolverNode::pos, posBx, posBy);
        nodesA.Load(&SolverNode::vel, velAx, velAy);
        nodesB.Load(&SolverNode::vel, velBx, velBy);

        const Float4 differenceX = posBx - posAx, differenceY = posBy - posAy;
        const Float4 distance = Kelo::Math::Sqrt(differenceX * differenceX + differenceY * differenceY);
        const Float4 invDistance = 1.0f / (distance + Zv::Mathf::MinDenominator);
        const Float4 directionX = differenceX * invDistance, directionY = differenceY * invDistance;

        Float4 posError = distance - length;
        Float4 velError = directionX * (velBx - velAx) + directionY * (velBy - velAy) - lengthVelocity;
        LaneMask isRope{};
        if constexpr (HasRopes) {
            for (int i = 0; i < 4; i++) isRope[i] = edges.records[i]->isRope ? -1 : 0;
            const LaneMask isSlack = isRope & (posError < 0.0f);
            velError = isSlack ? posError + velError : velError;
            posError = isSlack ? Float4{} : posError;
        }
        Float4 velImpulse = damping * velError;
        const Float4 posImpulse = stiffness * posError;
        if constexpr (HasRopes) {
            const Float4 sum = posImpulse + (velImpulse + 0.0f);
            velImpulse = isRope ? (sum < 0.0f ? Float4{} : sum) - 0.0f - posImpulse : velImpulse;
        }
        Float4 impulse = posImpulse + velImpulse;
        if (isLimited) {
            const Float4 maxImpulse = strength * limitMultiplier;
            const LaneMask isBelow = Abs(impulse) <= (maxImpulse < MaxFloat ? maxImpulse : MaxFloat);
            if (m_HasClampedEdges || IsAny(~isBelow)) {
                const Impulses clamped = Clamp(batch, maxImpulse, {impulse, velImpulse});
                impulse = clamped.full;
                velImpulse = clamped.velocity;
            }
        }

        const Float4 sumFullImpulses = 0.0f + impulse;
        edges.Store(&SolverEdge::maxImpulsePerIntegration, strength, sumInFrame + sumFullImpulses);
        if (batch.storesImpulses)
            edges.Store(&SolverEdge::sumFullImpulses, sumFullImpulses, 0.0f + velImpulse);
        const Float4 changeA = impulse * nodesA.Load(&SolverNode::invMass);
        const Float4 changeB = impulse * nodesB.Load(&SolverNode::invMass);
        nodesA.Store(&SolverNode::vel, velAx + directionX * changeA, velAy + directionY * changeA);
        nodesB.Store(&SolverNode::vel, velBx - directionX * changeB, velBy - directionY * changeB);
    }
}

// Cuts impulses down to what the edges can bear. A function of its own, because few edges ever need it.
SimdEdgeSolver::Impulses SimdEdgeSolver::Clamp(const EdgeSchedule::EdgeBatch& batch, Float4 max,
                                               Impulses wanted) {
    const Float4 full = wanted.full < -max ? -max : (wanted.full > max ? max : wanted.full);
    const Float4 ratio = full / wanted.full;
    const LaneMask isClamped = ratio != 1.0f, isLoaded = wanted.full != 0.0f;
    m_HasClampedEdges = true;
    for (int i = 0; i < 4; i++)
        if (isLoaded[i]) m_Edges[batch.edges[i]].isForceClamped = isClamped[i];
    return {full, isLoaded ? wanted.velocity * ratio : wanted.velocity};
}

void SimdEdgeSolver::MoveNodes(std::span<const EdgeSchedule::NodeBatch> batches) const {
    SolverNode* const allNodes = m_Nodes;
    const float dragFactor = m_DragFactor, maxSpeedSqr = m_MaxSpeedSqr;
    const Vec2 gravity = m_Gravity;
    for (const EdgeSchedule::NodeBatch& batch : batches) {
        const FourRecords nodes(allNodes, batch.nodes);
        Float4 posX, posY, velX, velY;
        nodes.Load(&SolverNode::pos, posX, posY);
        nodes.Load(&SolverNode::vel, velX, velY);
        const Float4 speedSqr = velX * velX + velY * velY;
        const LaneMask isTooFast = speedSqr > maxSpeedSqr;
        if (IsAny(isTooFast)) {
            const Float4 ratio = m_MaxSpeed / Kelo::Math::Sqrt(speedSqr);
            velX = isTooFast ? velX * ratio : velX;
            velY = isTooFast ? velY * ratio : velY;
        }
        const Float4 gravityScale = nodes.Load(&SolverNode::gravityScale);
        nodes.Store(&SolverNode::pos, posX + velX, posY + velY, velX * dragFactor + gravity.x * gravityScale,
                    velY * dragFactor + gravity.y * gravityScale);
    }
}

}  // namespace Kelo::Physics::Solver
