#include "physics/solver/EdgeLanes.h"

#include <limits>

#include "engine/math/Numbers.h"
#include "foundation/Mathf.h"
#include "physics/solver/Solver.h"
#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics::Solver {

using Kelo::Math::Abs;
using Kelo::Math::FourRecords;
using Kelo::Math::IsAny;
using Kelo::Math::LaneMask;
using Kelo::Math::Lanes;

namespace {

constexpr float Greatest = std::numeric_limits<float>::max();

}  // namespace

// In this file, 0.0f + x, x - 0.0f and 0.0f * x look idle, but decide whether a zero is +0 or -0. With other
// settings (othersettings/EdgeSolver.cpp), a sum of earlier impulses stands in the place of that 0, and both
// ways have to end in the same bits.

EdgeLanes::EdgeLanes(const SolverInput& input)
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
    m_KeptSpeed = engine::Pow(1.0f - settings.nodeVelocityDrag, deltaTime);
    m_Gravity = settings.scaledGravity * deltaTime * deltaTime;
    m_MostSpeed = settings.maxLinearVelocityDisplacement_perIntegrationIteration;
    m_MostSpeedSqr =
        settings.clipNodeVelocities ? m_MostSpeed * m_MostSpeed : std::numeric_limits<float>::infinity();
}

void EdgeLanes::SolveEdges(std::span<const EdgeSchedule::Four> fours) {
    m_HasRopes ? Solve<true>(fours) : Solve<false>(fours);
}

// Holds two nodes at a distance. What is wrong with it, and how much that grows in one integration:
//
//     posError = |posB - posA| - length
//     velError = direction * (velB - velA) - lengthVelocity
//
// An impulse pulls A and B together, which lowers velError by impulse / virtualMass, where
// 1 / virtualMass = invMassA + invMassB. The next move of the nodes leaves an error of posError + velError,
// so the impulse virtualMass * (posError + velError) would leave none. But each edge knows only itself, and
// neighbours that all correct everything would overshoot together. So each takes a share:
//
//     impulse = virtualMass * (stiffness * edgeTau * posError + damping * edgeDamping * velError)
//
// A rope only pulls: its impulse is never below 0. While it is slack, only that part of velError counts that
// would stretch it past its length.
template <bool HasRopes>
void EdgeLanes::Solve(std::span<const EdgeSchedule::Four> fours) {
    // Copies of the members, which the compiler would otherwise read again after every store below.
    SolverEdge* const allEdges = m_Edges;
    SolverNode* const allNodes = m_Nodes;
    const bool isLimited = m_IsLimited;
    const float limitMultiplier = m_LimitMultiplier;
    for (const EdgeSchedule::Four& four : fours) {
        const FourRecords edges(allEdges, four.edges);
        const FourRecords nodesA(allNodes, four.nodesA), nodesB(allNodes, four.nodesB);
        Lanes length, lengthVelocity, stiffness, damping;
        edges.Load(&SolverEdge::length, length, lengthVelocity, stiffness, damping);
        Lanes strength, sumInFrame;
        edges.Load(&SolverEdge::maxImpulsePerIntegration, strength, sumInFrame);
        Lanes posAx, posAy, posBx, posBy, velAx, velAy, velBx, velBy;
        nodesA.Load(&SolverNode::pos, posAx, posAy);
        nodesB.Load(&SolverNode::pos, posBx, posBy);
        nodesA.Load(&SolverNode::vel, velAx, velAy);
        nodesB.Load(&SolverNode::vel, velBx, velBy);

        const Lanes differenceX = posBx - posAx, differenceY = posBy - posAy;
        const Lanes distance = Kelo::Math::Sqrt(differenceX * differenceX + differenceY * differenceY);
        const Lanes invDistance = 1.0f / (distance + Zv::Mathf::MinDenominator);
        const Lanes directionX = differenceX * invDistance, directionY = differenceY * invDistance;

        Lanes posError = distance - length;
        Lanes velError = directionX * (velBx - velAx) + directionY * (velBy - velAy) - lengthVelocity;
        LaneMask isRope{};
        if constexpr (HasRopes) {
            for (int i = 0; i < 4; i++) isRope[i] = edges.records[i]->isRope ? -1 : 0;
            const LaneMask isSlack = isRope & (posError < 0.0f);
            velError = isSlack ? posError + velError : velError;
            posError = isSlack ? Lanes{} : posError;
        }
        Lanes velImpulse = damping * velError;
        const Lanes posImpulse = stiffness * posError;
        if constexpr (HasRopes) {
            const Lanes sum = posImpulse + (velImpulse + 0.0f);
            velImpulse = isRope ? (sum < 0.0f ? Lanes{} : sum) - 0.0f - posImpulse : velImpulse;
        }
        Lanes impulse = posImpulse + velImpulse;
        if (isLimited) {
            const Lanes most = strength * limitMultiplier;
            const LaneMask isBelow = Abs(impulse) <= (most < Greatest ? most : Greatest);
            if (m_HasClampedEdges || IsAny(~isBelow)) {
                const Impulses clamped = Clamp(four, most, {impulse, velImpulse});
                impulse = clamped.full;
                velImpulse = clamped.velocity;
            }
        }

        const Lanes sumFullImpulses = 0.0f + impulse;
        edges.Store(&SolverEdge::maxImpulsePerIntegration, strength, sumInFrame + sumFullImpulses);
        if (four.hasLast) edges.Store(&SolverEdge::sumFullImpulses, sumFullImpulses, 0.0f + velImpulse);
        const Lanes changeA = impulse * nodesA.Load(&SolverNode::invMass);
        const Lanes changeB = impulse * nodesB.Load(&SolverNode::invMass);
        nodesA.Store(&SolverNode::vel, velAx + directionX * changeA, velAy + directionY * changeA);
        nodesB.Store(&SolverNode::vel, velBx - directionX * changeB, velBy - directionY * changeB);
    }
}

// Cuts impulses down to what the edges can bear. A function of its own, because few edges ever need it.
EdgeLanes::Impulses EdgeLanes::Clamp(const EdgeSchedule::Four& four, Lanes most, Impulses wanted) {
    const Lanes full = wanted.full < -most ? -most : (wanted.full > most ? most : wanted.full);
    const Lanes share = full / wanted.full;
    const LaneMask isClamped = share != 1.0f, isLoaded = wanted.full != 0.0f;
    m_HasClampedEdges = true;
    for (int i = 0; i < 4; i++)
        if (isLoaded[i]) m_Edges[four.edges[i]].isForceClamped = isClamped[i];
    return {full, isLoaded ? wanted.velocity * share : wanted.velocity};
}

void EdgeLanes::MoveNodes(std::span<const EdgeSchedule::FourNodes> fours) const {
    SolverNode* const allNodes = m_Nodes;
    const float keptSpeed = m_KeptSpeed, mostSpeedSqr = m_MostSpeedSqr;
    const Vec2 gravity = m_Gravity;
    for (const EdgeSchedule::FourNodes& four : fours) {
        const FourRecords nodes(allNodes, four.nodes);
        Lanes posX, posY, velX, velY;
        nodes.Load(&SolverNode::pos, posX, posY);
        nodes.Load(&SolverNode::vel, velX, velY);
        const Lanes speedSqr = velX * velX + velY * velY;
        const LaneMask isTooFast = speedSqr > mostSpeedSqr;
        if (IsAny(isTooFast)) {
            const Lanes share = m_MostSpeed / Kelo::Math::Sqrt(speedSqr);
            velX = isTooFast ? velX * share : velX;
            velY = isTooFast ? velY * share : velY;
        }
        const Lanes gravityScale = nodes.Load(&SolverNode::gravityScale);
        nodes.Store(&SolverNode::pos, posX + velX, posY + velY, velX * keptSpeed + gravity.x * gravityScale,
                    velY * keptSpeed + gravity.y * gravityScale);
    }
}

}  // namespace Kelo::Physics::Solver
