#include "physics/solver/Solver.h"

#include "engine/core/Assert.h"
#include "physics/collision/CollisionInfo.h"
#include "physics/solver/EdgeLanes.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics::Solver {

using KeloPhysics::CollisionInfo;
using KeloPhysics::DynamicAnchorState;
using KeloPhysics::EntityTypes;
using KeloPhysics::WheelJointState;

namespace {

// One of the step's iterations, each of which corrects all edges, joints and contacts once, in that order.
struct Iteration {
    const SolverInput& input;
    const int number;

    const SolverSettings& settings = input.settings;
    const bool isLast = number == settings.numIterations - 1;
    const bool isFirstAfterIntegration = number == 0 || settings.integrateInSolverIterations;
    const bool integrates = isLast || settings.integrateInSolverIterations;
    const bool integratesNodesWithEdges =
        settings.integrateInSolverIterations && settings.testOnly_integrateInEdgeSubIterations;
    const bool warmStartsContacts =
        settings.bodyContact.useContactWarmstarting || settings.bridgeContact.useContactWarmstarting;
    const bool solvesAnchorsWithEdges =
        settings.solveDynamicAnchorsInBridgeSolver && settings.dynamicAnchors.useJointWarmstarting;

    const EdgeSolverInput edges{input.edges, input.nodes, settings, input.areEdgesBreakable};
    const ContactSolverInput contacts{input.collisions, input.motions, input.nodes, input.segments};
    SolverNode* const nodes = input.nodes.data();
    Motion* const motions = input.motions.data();

    void Run() {
        if (!settings.solveNodesLast) SolveEdges();
        SolveJointsAndContacts();
        if (settings.solveNodesLast) SolveEdges();
        if (integrates) Integrate();
    }

    // What is left to do when an EdgeSchedule takes care of the edges and moves the nodes.
    void RunOthers() {
        MovePistons();
        SolveJointsAndContacts();
        IntegrateBodies();
        SolveJointPositions();
    }

    void SolveEdges() {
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

    void SolveJointsAndContacts() {
        const bool warmStartsJoints = settings.joints.useJointWarmstarting;
        if (!settings.dynamicAnchors.useJointWarmstarting) SolveAnchors();
        if (isFirstAfterIntegration) ContactSolver::RefreshEdges(contacts, settings);

        WheelJointState::All_NotWarmstarted(input.joints, motions, isFirstAfterIntegration, settings);
        if (warmStartsJoints) {
            if (isFirstAfterIntegration) WheelJointState::All_Warmstart(input.joints, motions, settings);
            WarmStartContacts();
            WheelJointState::All_SolveMotorsFirst(input.joints, motions, settings);
        }
        if (!settings.solveDynamicAnchorsInBridgeSolver && settings.dynamicAnchors.useJointWarmstarting) {
            if (isFirstAfterIntegration)
                DynamicAnchorState::All_Warmstart(input.dynamicAnchors, nodes, motions, settings);
            SolveAnchors();
        }
        WheelJointState::All_Solve(input.joints, motions, settings);

        if (!warmStartsJoints) WarmStartContacts();
        ContactSolver::SolveContacts(contacts, isFirstAfterIntegration && !warmStartsContacts);
    }

    void SolveAnchors() { DynamicAnchorState::All_Solve(input.dynamicAnchors, nodes, motions, settings); }

    void WarmStartContacts() {
        ContactSolver::MaybeWarmStartContacts(contacts, number, settings, isFirstAfterIntegration);
    }

    void Integrate() {
        if (!integratesNodesWithEdges)
            IntegrateNodes(input.nodes, settings.deltaTimeForVelocityEdge, settings);
        IntegrateBodies();
        if (!integratesNodesWithEdges) PostProjectEdges();
        SolveJointPositions();
        PostProjectContacts();
    }

    void PostProjectContacts() {
        if (warmStartsContacts) ContactSolver::SolveContacts_PostProjection(contacts, isLast);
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

bool CanSolveSideBySide(const SolverInput& input) {
    const SolverSettings& settings = input.settings;
    return input.schedule && EdgeLanes::CanSolveWith(settings) && !settings.solveNodesLast &&
           !settings.solveDynamicAnchorsInBridgeSolver &&
           !settings.bodyContact.runPostProjectionInCollisionOnEveryIntegration &&
           !settings.bridgeContact.runPostProjectionInCollisionOnEveryIntegration;
}

// Tells the schedule which nodes others than edges act on.
void ShareNodes(const SolverInput& input) {
    EdgeSchedule& schedule = *input.schedule;
    schedule.BeginSharing(input.nodes.size());
    ContactSolver::ShareNodes({input.collisions, input.motions, input.nodes, input.segments}, schedule);
    for (const DynamicAnchorState& anchor : input.dynamicAnchors)
        schedule.ShareNode(anchor.processBuffer.nodeIdx1);
    if (!input.hydraulics) return;
    for (const auto& piston : input.hydraulics->pistons) schedule.ShareNodesOf(input.edges[piston.edgeIdx]);
    for (int16_t pin : input.hydraulics->weakenedPins) schedule.ShareNodesOf(input.edges[pin]);
}

// The schedule goes through all iterations at once: some edges are already in the next one while others wait
// for their turn in this one.
void SolveSideBySide(const SolverInput& input) {
    ShareNodes(input);
    input.schedule->Update(input.edges, input.settings.numIterations);
    EdgeLanes lanes({input.edges, input.nodes, input.settings, input.areEdgesBreakable});
    int number = 0;
    for (const EdgeSchedule::Stage& stage : input.schedule->Stages()) {
        lanes.SolveEdges(input.schedule->EdgesOf(stage));
        lanes.MoveNodes(input.schedule->NodesOf(stage));
        if (stage.isForOthers) Iteration{input, number++}.RunOthers();
    }
    // Contacts take overlaps out of the positions only after all nodes have moved for the last time.
    Iteration{input, number - 1}.PostProjectContacts();
}

// Whether every record finds the nodes and motions that it names.
[[maybe_unused]] bool AreIndicesRight(const SolverInput& input) {
    const auto isNode = [&](int i) { return i >= 0 && static_cast<size_t>(i) < input.nodes.size(); };
    const auto isBody = [&](int i) { return i >= 0 && i < input.numBodies; };
    const auto isMotion = [&](int i) { return i >= 0 && static_cast<size_t>(i) < input.motions.size(); };
    const auto isOwnerOfShape0 = [&](const CollisionInfo& info) {
        return info.entityTypes == EntityTypes::NodeNode ? isNode(info.nodeIdx0())
                                                         : isMotion(info.motionIdx0);
    };
    const auto isOwnerOfShape1 = [&](const CollisionInfo& info) {
        using enum EntityTypes;
        const EntityTypes types = info.entityTypes;
        return types == BodyNode || types == EdgeNode || types == NodeNode ? isNode(info.nodeIdx1())
                                                                           : isMotion(info.motionIdx1);
    };
    return std::ranges::all_of(
               input.edges,
               [&](const SolverEdge& edge) { return isNode(edge.nodeIdxA) && isNode(edge.nodeIdxB); }) &&
           std::ranges::all_of(input.motions.subspan(input.numBodies),
                               [&](const Motion& motion) {
                                   const auto segment = static_cast<size_t>(motion.segment);
                                   return segment < input.segments.size() &&
                                          isNode(input.segments[segment].worldIdx0) &&
                                          isNode(input.segments[segment].worldIdx1);
                               }) &&
           std::ranges::all_of(
               input.joints,
               [&](const WheelJointState& joint) {
                   const int wheel = joint.processBuffer.motionIdx1;
                   return isBody(joint.processBuffer.motionIdx0) &&
                          (isBody(wheel) || wheel == KeloPhysics::WheelJointSolveProcess::StandingStill);
               }) &&
           std::ranges::all_of(input.dynamicAnchors,
                               [&](const DynamicAnchorState& anchor) {
                                   return isBody(anchor.processBuffer.motionIdx0) &&
                                          isNode(anchor.processBuffer.nodeIdx1);
                               }) &&
           std::ranges::all_of(input.collisions, [&](const CollisionInfo& info) {
               return info.entityTypes == EntityTypes::Invalid ||
                      (isOwnerOfShape0(info) && isOwnerOfShape1(info));
           });
}

}  // namespace

void Solve(const SolverInput& input) {
    ASSERT(input.settings.deltaTimeForVelocity > 0.0f);  // CacheValuesForFrame has to come first
    ASSERT(static_cast<size_t>(input.numBodies) <= input.motions.size());
    ASSERT(AreIndicesRight(input));
    if (CanSolveSideBySide(input)) {
        SolveSideBySide(input);
        return;
    }
    for (int i = 0; i < input.settings.numIterations; i++) Iteration{input, i}.Run();
    EdgeSolver::GatherLastImpulses(input.edges);
}

}  // namespace Kelo::Physics::Solver
