/*
 * Runs a step as a plain loop in which settings choose the path. SolveGeneric makes a fresh
 * Iteration for each pass; it keeps only flags and views of the input, so whatever one pass hands
 * to the next lies in the input's own data. A pass corrects velocities first, then moves things by
 * them, then corrects positions. NeedsGenericSolver only inspects settings and input.
 */
#include "physics/solver/generic/GenericSolver.h"

#include "physics/solver/SolverSettings.h"
#include "physics/solver/generic/EdgeSolver.h"

namespace Kelo::Physics::Solver {

using KeloPhysics::DynamicAnchorState;
using KeloPhysics::WheelJointState;

namespace {

// One of the step's iterations, each of which corrects all edges, joints and contacts once, in that order.
struct Iteration {
    // Members are initialised in the order of their declaration, so settings must stay above what
    // is derived from it.
    const SolverInput& input;
    const int number;

    const SolverSettings& settings = input.settings;
    const bool isLast = number == settings.numIterations - 1;
    // With 4 iterations and integrateInSolverIterations off, edges are measured only in iteration
    // 0 and things move only in iteration 3. With it on, both happen in all four.
    const bool isFirstAfterIntegration = number == 0 || settings.integrateInSolverIterations;
    const bool integrates = isLast || settings.integrateInSolverIterations;
    const bool integratesNodesWithEdges =
        settings.integrateInSolverIterations && settings.testOnly_integrateInEdgeSubIterations;
    const bool solvesAnchorsWithEdges =
        settings.solveDynamicAnchorsInBridgeSolver && settings.dynamicAnchors.useJointWarmstarting;

    const EdgeSolverInput edges{input.edges, input.nodes, settings, input.areEdgesBreakable};
    const ContactSolverInput contacts{input.collisions, input.motions, input.nodes, input.segments};
    SolverNode* const nodes = input.nodes.data();
    Motion* const motions = input.motions.data();

    void Run() {
        if (!settings.solveNodesLast) SolveEdges();
        SolveJointsAndContacts(input, number);
        if (settings.solveNodesLast) SolveEdges();
        if (integrates) Integrate();
    }

    void SolveEdges() {
        // The nodes move in each sub-iteration, so the edges have to be measured again each time.
        // With 4 iterations of 3 sub-iterations, nodes move 12 times but bodies only 4 times.
        if (integratesNodesWithEdges) {
            for (int i = 0; i < settings.numEdgeSubIterations; i++) {
                CacheNormals();
                SolveEdgesOnce();
                IntegrateNodes(input.nodes, settings.deltaTimeForVelocityEdge, settings);
                MovePistons();
            }
            return;
        }
        if (isFirstAfterIntegration) CacheNormals();
        // Nothing moves between these passes, so one measurement serves them all, and the impulses
        // of each edge add up across them.
        for (int i = 0; i < settings.numEdgeSubIterations; i++) SolveEdgesOnce();
        if (integrates) MovePistons();
    }

    void CacheNormals() {
        const bool gatherSumImpulses = number != 0;
        if (solvesAnchorsWithEdges)
            DynamicAnchorState::All_RecalculatePositionErrors(input.dynamicAnchors, nodes, motions);
        if (!settings.warmStarting) {
            EdgeSolver::CacheNormals(edges, gatherSumImpulses);
            return;
        }
        EdgeSolver::CacheNormalsAndWarmStart(edges, gatherSumImpulses);
        if (solvesAnchorsWithEdges)
            DynamicAnchorState::All_Warmstart_BridgeSolver(input.dynamicAnchors, nodes, motions, settings);
    }

    void SolveEdgesOnce() {
        if (solvesAnchorsWithEdges)
            DynamicAnchorState::All_Solve_BridgeSolver(input.dynamicAnchors, nodes, motions, settings);
        EdgeSolver::SolveVelocityAndPosition(edges);
    }

    void MovePistons() {
        if (input.hydraulics) input.hydraulics->UpdateInSolverOnIntegration(input.edges);
    }

    // Nodes that SolveEdges has already moved are left out, or they would move twice.
    // PostProjectEdges measures lengths from the current positions, so it has to come after the
    // nodes have moved.
    void Integrate() {
        if (!integratesNodesWithEdges)
            IntegrateNodes(input.nodes, settings.deltaTimeForVelocityEdge, settings);
        IntegrateBodies();
        if (!integratesNodesWithEdges) PostProjectEdges();
        SolveJointPositions();
        ContactSolver::SolveContacts_PostProjection(contacts, isLast);
    }

    void IntegrateBodies() {
        IntegrateMotions(input.motions.first(input.numBodies), settings.deltaTimeForVelocity, settings);
    }

    void SolveJointPositions() {
        if (settings.joints.useJointWarmstarting)
            WheelJointState::All_SolvePosition(input.joints, motions, settings);
    }

    void PostProjectEdges() {
        if (!settings.usePostProjection) return;
        for (int i = 0; i < settings.posSubIterations; i++) {
            EdgeSolver::SolvePosition(edges);
            if (solvesAnchorsWithEdges)
                DynamicAnchorState::All_SolvePosition_BridgeSolver(input.dynamicAnchors, nodes, motions,
                                                                   settings);
        }
    }
};

}  // namespace

bool NeedsGenericSolver(const SolverInput& input) {
    const SolverSettings& settings = input.settings;
    const ContactSolverSettings &body = settings.bodyContact, &bridge = settings.bridgeContact;
    // Unlike the groups below, this one decides alone, whether or not the input has any edges.
    const bool hasGenericEdges =
        !input.schedule || settings.numIterations <= 0 || !settings.integrateInSolverIterations ||
        settings.testOnly_integrateInEdgeSubIterations || settings.numEdgeSubIterations != 1 ||
        settings.warmStarting || settings.usePostProjection || settings.applyBreakageInSolver ||
        settings.useSharedLimitForEntireFrameDuration || settings.solveNodesLast;
    // Warm starting counts in opposite ways: dynamic anchors need this solver with it, wheels
    // without it.
    const bool hasGenericAnchors =
        settings.solveDynamicAnchorsInBridgeSolver || settings.dynamicAnchors.useJointWarmstarting;
    // Missing warm starting counts only if both kinds of contact lack it, but post-projection on
    // every integration counts if either asks for it.
    const bool hasGenericContacts = (!body.useContactWarmstarting && !bridge.useContactWarmstarting) ||
                                    body.runPostProjectionInCollisionOnEveryIntegration ||
                                    bridge.runPostProjectionInCollisionOnEveryIntegration;
    return hasGenericEdges || (hasGenericAnchors && !input.dynamicAnchors.empty()) ||
           (!settings.joints.useJointWarmstarting && !input.joints.empty()) ||
           (hasGenericContacts && !input.collisions.empty());
}

void SolveGeneric(const SolverInput& input) {
    for (int i = 0; i < input.settings.numIterations; i++) Iteration{input, i}.Run();
    // CacheNormals gathers the impulses of the integration before it, and none follows the last
    // one. With 4 integrating iterations, numbers 1 to 3 gather those of 0 to 2, and this call
    // adds those of 3.
    EdgeSolver::GatherLastImpulses(input.edges);
}

}  // namespace Kelo::Physics::Solver
