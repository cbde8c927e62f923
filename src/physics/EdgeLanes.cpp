/*
 * Simulates edges as damped springs between nodes, in place in the arrays of the input. The
 * constructor prepares the factors that stay the same for the whole step. SolveEdges then changes
 * only the velocities of nodes, and MoveNodes applies these to the positions and adds drag and
 * gravity. Velocities are displacements per integration, so no time step appears after the
 * constructor. CanSolveWith has to accept the settings first.
 */
#include "physics/EdgeLanes.h"

#include <limits>

#include "engine/Numbers.h"
#include "foundation/Mathf.h"
#include "physics/SolverSettings.h"

namespace Kelo::Physics::Solver {

using Kelo::Math::IsAny;
using Kelo::Math::LaneMask;
using Kelo::Math::Lanes;
using Kelo::Math::LoadLanes;
using Kelo::Math::StoreLanes;
using Kelo::Math::StorePairs;
using Kelo::Math::Transpose;

// Each condition rules out work that has no code here, such as warm starting or a second
// sub-iteration. Relaxing one would make the setting silently ineffective.
bool EdgeLanes::CanSolveWith(const SolverSettings& settings) {
    return settings.integrateInSolverIterations && !settings.testOnly_integrateInEdgeSubIterations &&
           settings.numEdgeSubIterations == 1 && !settings.warmStarting && !settings.usePostProjection &&
           !settings.applyBreakageInSolver && !settings.useSharedLimitForEntireFrameDuration;
}

// Keeps plain pointers to the edges and nodes, so both arrays must outlive this object.
EdgeLanes::EdgeLanes(const EdgeSolverInput& input)
    : m_Edges(input.edges.data()),
      m_Nodes(input.nodes.data()),
      m_IsLimited(input.settings.limitImpulsesInSolver && input.areEdgesBreakable),
      m_LimitMultiplier(input.settings.inSolverImpulseLimitMultiplier) {
    const SolverSettings& settings = input.settings;
    for (SolverEdge& edge : input.edges) {
        edge.virtualMass_Stiffness_Tau = edge.virtualMass * edge.stiffness * settings.edgeTau;
        edge.virtualMass_Damping_Damping = edge.virtualMass * edge.damping * settings.edgeDamping;
        // Resets the sum to zero, but by multiplying: the zero keeps the sign of the old total,
        // and an infinite or NaN total stays visible as NaN.
        edge.sumFullImpulsesInFrame = 0.0f * (edge.sumFullImpulsesInFrame + edge.sumFullImpulses);
        edge.sumFullImpulses = -0.0f;  // changes no sum, not even a zero's sign
        m_HasRopes |= edge.isRope;
        m_HasClampedEdges |= edge.isForceClamped;
    }

    const float deltaTime = settings.deltaTimeForVelocityEdge;
    // Drag is the share of speed lost per unit of time: a drag of 0.19 over 0.5 keeps 0.81 to the
    // power 0.5, which is 0.9.
    const float keptSpeed = engine::Pow(1.0f - settings.nodeVelocityDrag, deltaTime);
    // One factor of time turns the acceleration into a velocity, the other into a displacement per
    // integration: 10 with a time step of 0.1 adds 0.1.
    const Vec2 gravity = settings.scaledGravity * deltaTime * deltaTime;
    m_KeptSpeed = Lanes{1.0f, 1.0f, keptSpeed, keptSpeed};
    m_Gravity = Lanes{0.0f, 0.0f, gravity.x, gravity.y};
    m_MostSpeed = settings.maxLinearVelocityDisplacement_perIntegrationIteration;
    // No speed exceeds infinity, so MoveNodes needs no separate test for the setting.
    m_MostSpeedSqr =
        settings.clipNodeVelocities ? m_MostSpeed * m_MostSpeed : std::numeric_limits<float>::infinity();
}

// The loops end only when they hit the end exactly, so a count of 6 would run past it. Ropes are
// tested once here, which spares levels without them the extra work in SolveFour.
void EdgeLanes::SolveEdges(std::span<const int16_t> edges) {
    const int16_t* const end = edges.data() + edges.size();
    if (m_HasRopes)
        for (const int16_t* four = edges.data(); four != end; four += 4) SolveFour<true>(four);
    else
        for (const int16_t* four = edges.data(); four != end; four += 4) SolveFour<false>(four);
}

// Reads all four edges before it writes any. If two different edges shared a node, the later store
// would wipe out the earlier one's change; a repeated edge is harmless, since its lanes compute
// and store the same values.
template <bool HasRopes>
void EdgeLanes::SolveFour(const int16_t* edges) {
    SolverEdge* const edge[] = {&m_Edges[edges[0]], &m_Edges[edges[1]], &m_Edges[edges[2]],
                                &m_Edges[edges[3]]};
    SolverNode* const nodeA[] = {&m_Nodes[edge[0]->nodeIdxA], &m_Nodes[edge[1]->nodeIdxA],
                                 &m_Nodes[edge[2]->nodeIdxA], &m_Nodes[edge[3]->nodeIdxA]};
    SolverNode* const nodeB[] = {&m_Nodes[edge[0]->nodeIdxB], &m_Nodes[edge[1]->nodeIdxB],
                                 &m_Nodes[edge[2]->nodeIdxB], &m_Nodes[edge[3]->nodeIdxB]};
    // Reads four consecutive floats from each address and transposes them, so that each result
    // holds one field of all four objects. The order of the fields in SolverEdge and SolverNode
    // therefore matters.
    const auto load = [](const float* a, const float* b, const float* c, const float* d, Lanes& w, Lanes& x,
                         Lanes& y, Lanes& z) {
        w = LoadLanes(a), x = LoadLanes(b), y = LoadLanes(c), z = LoadLanes(d);
        Transpose(w, x, y, z);
    };
    Lanes length, lengthVelocity, stiffness, damping;
    load(&edge[0]->length, &edge[1]->length, &edge[2]->length, &edge[3]->length, length, lengthVelocity,
         stiffness, damping);
    Lanes strength, sumVelImpulses, sumFullImpulses, sumInFrame;
    load(&edge[0]->maxImpulsePerIntegration, &edge[1]->maxImpulsePerIntegration,
         &edge[2]->maxImpulsePerIntegration, &edge[3]->maxImpulsePerIntegration, strength, sumVelImpulses,
         sumFullImpulses, sumInFrame);
    Lanes posAx, posAy, velAx, velAy, posBx, posBy, velBx, velBy;
    load(&nodeA[0]->pos.x, &nodeA[1]->pos.x, &nodeA[2]->pos.x, &nodeA[3]->pos.x, posAx, posAy, velAx, velAy);
    load(&nodeB[0]->pos.x, &nodeB[1]->pos.x, &nodeB[2]->pos.x, &nodeB[3]->pos.x, posBx, posBy, velBx, velBy);

    // The normal.
    const Lanes differenceX = posBx - posAx, differenceY = posBy - posAy;
    const Lanes distance = Kelo::Math::Sqrt(differenceX * differenceX + differenceY * differenceY);
    // The added term keeps the division finite when both nodes are at the same place.
    const Lanes invDistance = 1.0f / (distance + Zv::Mathf::MinDenominator);
    const Lanes directionX = differenceX * invDistance, directionY = differenceY * invDistance;
    Lanes posError = distance - length;

    // The impulse.
    Lanes velError = directionX * (velBx - velAx) + directionY * (velBy - velAy) - lengthVelocity;
    LaneMask isRope{};
    if constexpr (HasRopes) {
        for (int i = 0; i < 4; i++) isRope[i] = edge[i]->isRope ? -1 : 0;
        const LaneMask isSlack = isRope & (posError < 0.0f);
        // A slack rope resists only the part of the motion that goes beyond its slack: with 0.5 to
        // spare and nodes parting by 0.8, an error of 0.3 remains. This must come before posError
        // is zeroed.
        velError = isSlack ? posError + velError : velError;
        posError = isSlack ? Lanes{} : posError;
    }
    Lanes velImpulse = damping * velError;
    const Lanes posImpulse = stiffness * posError;
    if constexpr (HasRopes) {
        const Lanes sum = posImpulse + (velImpulse + 0.0f);
        // Ropes pull but never push. Position and velocity impulses of 2 and -5 sum to -3, so the
        // velocity part becomes -2 and the total 0.
        velImpulse = isRope ? (sum < 0.0f ? Lanes{} : sum) - 0.0f - posImpulse : velImpulse;
    }
    Lanes impulse = posImpulse + velImpulse;
    if (m_IsLimited) {
        const Lanes wanted = impulse;
        const Lanes most = strength * m_LimitMultiplier;
        impulse = wanted < -most ? -most : (wanted > most ? most : wanted);
        const LaneMask isSame = wanted - impulse == 0.0f;
        // Skips the division while no edge is clamped. Once one has been, this keeps running, so
        // that flags are also cleared again.
        if (m_HasClampedEdges || IsAny(~isSame)) {
            const Lanes share = impulse / wanted;
            // Without a wanted impulse the share is 0/0, so such lanes keep their velocity impulse
            // and their flag. Otherwise a wanted 8 with a limit of 6 gives a share of 0.75, which
            // scales the velocity part too.
            const LaneMask isLoaded = wanted != 0.0f;
            velImpulse = isLoaded ? velImpulse * share : velImpulse;
            MarkClampedEdges(edges, share != 1.0f, isLoaded);
        }
    }

    // What it changes.
    sumInFrame += sumFullImpulses;
    // Both hold the latest solve only. The previous full impulse has just moved into sumInFrame,
    // so the frame's total is sumInFrame plus sumFullImpulses.
    sumVelImpulses = 0.0f + velImpulse;
    sumFullImpulses = 0.0f + impulse;
    // Transposed back, each variable holds the four floats of one edge, whatever its name says;
    // the strength is written back unchanged.
    Transpose(strength, sumVelImpulses, sumFullImpulses, sumInFrame);
    StoreLanes(strength, &edge[0]->maxImpulsePerIntegration);
    StoreLanes(sumVelImpulses, &edge[1]->maxImpulsePerIntegration);
    StoreLanes(sumFullImpulses, &edge[2]->maxImpulsePerIntegration);
    StoreLanes(sumInFrame, &edge[3]->maxImpulsePerIntegration);

    const Lanes invMassA{nodeA[0]->invMass, nodeA[1]->invMass, nodeA[2]->invMass, nodeA[3]->invMass};
    const Lanes invMassB{nodeB[0]->invMass, nodeB[1]->invMass, nodeB[2]->invMass, nodeB[3]->invMass};
    // A positive impulse draws the nodes together, in proportion to their inverse masses; an
    // inverse mass of 0 leaves a node's velocity alone.
    const Lanes changeA = impulse * invMassA, changeB = impulse * invMassB;
    velAx += directionX * changeA;
    velAy += directionY * changeA;
    velBx -= directionX * changeB;
    velBy -= directionY * changeB;
    StorePairs(velAx, velAy, &nodeA[0]->vel.x, &nodeA[1]->vel.x, &nodeA[2]->vel.x, &nodeA[3]->vel.x);
    StorePairs(velBx, velBy, &nodeB[0]->vel.x, &nodeB[1]->vel.x, &nodeB[2]->vel.x, &nodeB[3]->vel.x);
}

// m_HasClampedEdges stays set for the rest of the step, while each loaded edge's own flag follows
// its latest solve.
void EdgeLanes::MarkClampedEdges(const int16_t* edges, LaneMask areClamped, LaneMask areLoaded) {
    m_HasClampedEdges = true;
    for (int i = 0; i < 4; i++)
        if (areLoaded[i]) m_Edges[edges[i]].isForceClamped = areClamped[i];
}

void EdgeLanes::MoveNodes(std::span<const int16_t> nodes) const {
    for (int16_t index : nodes) {
        SolverNode& node = m_Nodes[index];
        // Clips before moving, so the limit bounds the displacement: a speed of 5 with a limit of
        // 2 is scaled by 0.4. Gravity comes afterwards and is clipped in the next call.
        if (node.vel.sqrMagnitude() > m_MostSpeedSqr) node.vel *= m_MostSpeed / node.vel.magnitude();
        // Position and velocity at once: (pos + vel, kept speed * vel + gravity).
        const Lanes state = LoadLanes(&node.pos.x);
        const Lanes velocity = __builtin_shufflevector(state, state, 2, 3, 2, 3);
        const Lanes gravity = m_Gravity * node.gravityScale;
        // Indices 6 and 7 pick the last two lanes of gravity. With position 1, velocity 0.5, kept
        // speed 0.9 and gravity -0.1, the position becomes 1.5 and the velocity 0.35, so the move
        // uses the velocity from before drag and gravity.
        const Lanes added = __builtin_shufflevector(velocity, gravity, 0, 1, 6, 7);
        StoreLanes(state * m_KeptSpeed + added, &node.pos.x);
    }
}

}  // namespace Kelo::Physics::Solver
