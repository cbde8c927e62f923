#include "physics/solver/Solver.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Assert.h"
#include "physics/collision/CollisionInfo.h"
#include "physics/solver/EdgeSchedule.h"
#include "physics/solver/SimdEdgeSolver.h"
#include "physics/solver/SolverSettings.h"
#include "physics/solver/generic/GenericSolver.h"

// A step as the game runs it. It has four iterations, and each
//
//     corrects the velocities of the nodes, edge by edge,
//     lets pistons, joints and contacts do the same, and
//     moves nodes and bodies on by those velocities.
//
// So the results depend on the order of all this. But an edge has to wait only for those that share a node
// with it. The schedule therefore solves edges of several iterations at once, in stages, and comes to the
// same results. Pistons, joints and contacts have their turn when all edges that they touch are ready.
namespace Kelo::Physics::Solver {

using KeloPhysics::CollisionInfo;
using KeloPhysics::DynamicAnchorState;
using KeloPhysics::EntityTypes;
using KeloPhysics::WheelJointState;

namespace {

ContactSolverInput ContactsOf(const SolverInput& input) {
    return {input.collisions, input.motions, input.nodes, input.segments};
}

// Tells the schedule which nodes others than edges act on.
void MarkSharedNodes(const SolverInput& input) {
    EdgeSchedule& schedule = *input.schedule;
    schedule.ResetSharedNodes(input.nodes.size());
    ContactSolver::MarkSharedNodes(ContactsOf(input), schedule);
    for (const DynamicAnchorState& anchor : input.dynamicAnchors)
        schedule.MarkSharedNode(anchor.processBuffer.nodeIdx1);
    if (!input.hydraulics) return;
    for (const auto& piston : input.hydraulics->pistons)
        schedule.MarkSharedNodesOf(input.edges[piston.edgeIdx]);
    for (int16_t pin : input.hydraulics->weakenedPins) schedule.MarkSharedNodesOf(input.edges[pin]);
}

// All of an iteration besides its edges and nodes.
void SolveContactsAndBodies(const SolverInput& input, int iteration) {
    const SolverSettings& settings = input.settings;
    if (input.hydraulics) input.hydraulics->UpdateInSolverOnIntegration(input.edges);
    SolveJointsAndContacts(input, iteration);
    IntegrateMotions(input.motions.first(input.numBodies), settings.deltaTimeForVelocity, settings);
    WheelJointState::All_SolvePosition(input.joints, input.motions.data(), settings);
}

[[maybe_unused]] bool AreIndicesValid(const SolverInput& input);

}  // namespace

void Solve(const SolverInput& input) {
    ASSERT(input.settings.deltaTimeForVelocity > 0.0f);  // CacheValuesForFrame has to come first
    ASSERT(static_cast<size_t>(input.numBodies) <= input.motions.size());
    ASSERT(AreIndicesValid(input));
    if (NeedsGenericSolver(input)) return SolveGeneric(input);

    MarkSharedNodes(input);
    input.schedule->Update(input.edges, input.settings.numIterations);
    SimdEdgeSolver edgeSolver(input);
    int iteration = 0;
    for (const EdgeSchedule::Stage& stage : input.schedule->Stages()) {
        edgeSolver.SolveEdges(input.schedule->EdgesOf(stage));
        edgeSolver.MoveNodes(input.schedule->NodesOf(stage));
        if (stage.solvesContacts) SolveContactsAndBodies(input, iteration++);
    }
    // Takes overlaps out of the positions, after all nodes have moved for the last time.
    ContactSolver::SolveContacts_PostProjection(ContactsOf(input), true);
}

void SolveJointsAndContacts(const SolverInput& input, int iteration) {
    const SolverSettings& settings = input.settings;
    const bool hasMoved = iteration == 0 || settings.integrateInSolverIterations;
    const bool areJointsWarm = settings.joints.useJointWarmstarting;
    const bool areAnchorsWarm = settings.dynamicAnchors.useJointWarmstarting;
    const bool areContactsWarm =
        settings.bodyContact.useContactWarmstarting || settings.bridgeContact.useContactWarmstarting;
    const ContactSolverInput contacts = ContactsOf(input);
    SolverNode* const nodes = input.nodes.data();
    Motion* const motions = input.motions.data();

    if (!areAnchorsWarm) DynamicAnchorState::All_Solve(input.dynamicAnchors, nodes, motions, settings);
    if (hasMoved) ContactSolver::RefreshSegmentMotions(contacts, settings);
    WheelJointState::All_NotWarmstarted(input.joints, motions, hasMoved, settings);
    if (areJointsWarm) {
        if (hasMoved) WheelJointState::All_Warmstart(input.joints, motions, settings);
        ContactSolver::MaybeWarmStartContacts(contacts, iteration, settings, hasMoved);
        WheelJointState::All_SolveMotorsFirst(input.joints, motions, settings);
    }
    if (areAnchorsWarm && !settings.solveDynamicAnchorsInBridgeSolver) {
        if (hasMoved) DynamicAnchorState::All_Warmstart(input.dynamicAnchors, nodes, motions, settings);
        DynamicAnchorState::All_Solve(input.dynamicAnchors, nodes, motions, settings);
    }
    WheelJointState::All_Solve(input.joints, motions, settings);
    if (!areJointsWarm) ContactSolver::MaybeWarmStartContacts(contacts, iteration, settings, hasMoved);
    ContactSolver::SolveContacts(contacts, hasMoved && !areContactsWarm);
}

float CheckImpulseAccumulatorsForBreakage(std::span<SolverEdge> edges, const SolverSettings& settings,
                                          bool areEdgesBreakable) {
    ASSERT(settings.numEdgeIntegrationsPerFrame > 0);
    const auto numIntegrations = static_cast<float>(settings.numEdgeIntegrationsPerFrame);
    float highestLoad = 0.0f;
    for (SolverEdge& edge : edges) {
        if (edge.pin_isUnbreakable) continue;

        // Dividing costs more than all the rest. An edge with clearly less than the highest load so far
        // neither breaks nor changes the result.
        const float impulse = std::fabs(edge.sumFullImpulsesInFrame);
        if (!edge.isBroken &&
            impulse < 0.999f * highestLoad * numIntegrations * edge.maxImpulsePerIntegration)
            continue;
        const float meanImpulse = impulse / numIntegrations;
        // The factor makes up for rounding: a load of exactly the strength breaks the edge.
        if (edge.isBroken || edge.maxImpulsePerIntegration * 0.999999f < meanImpulse) {
            if (areEdgesBreakable) edge.isBroken = true;
            highestLoad = 1.0f;
        } else if (meanImpulse > 0.0f) {
            highestLoad = std::max(highestLoad, meanImpulse / edge.maxImpulsePerIntegration);
        }
    }
    return highestLoad;
}

namespace {

// Whether every record finds the nodes and motions that it names.
bool AreIndicesValid(const SolverInput& input) {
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
                          (isBody(wheel) || wheel == KeloPhysics::WheelJointSolveProcess::FixedToWorld);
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

}  // namespace Kelo::Physics::Solver
