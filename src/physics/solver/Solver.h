#pragma once

#include <span>

#include "physics/joints/DynamicAnchorState.h"
#include "physics/joints/HydraulicsInSolver.h"
#include "physics/joints/WheelJointState.h"
#include "physics/solver/ContactSolver.h"
#include "physics/solver/SolverEdge.h"

namespace Kelo::Physics::Solver {

class EdgeSchedule;

// All that one step works on.
struct SolverInput {
    std::span<SolverNode> nodes;
    std::span<SolverEdge> edges;
    // First those of all bodies, then those of road pieces that may touch something.
    std::span<Motion> motions;
    int numBodies = 0;
    std::span<const SegmentMotionRef> segments;  // tie the motions of road pieces to their nodes
    std::span<KeloPhysics::DynamicAnchorState> dynamicAnchors;
    std::span<KeloPhysics::WheelJointState> joints;
    std::span<KeloPhysics::CollisionInfo> collisions;
    const SolverSettings& settings;
    HydraulicsInSolver* hydraulics = nullptr;
    bool areEdgesBreakable = true;
    EdgeSchedule* schedule = nullptr;  // kept from step to step; without one, edges are solved one by one
};

// Edges, joints and contacts take turns in correcting velocities, and nodes and bodies move by them.
void Solve(const SolverInput& input);

// The part of an iteration in which anchors, wheels and contacts correct velocities. What is "warm" begins
// with the impulses of the last integration: in the game, wheels and contacts.
void SolveJointsAndContacts(const SolverInput& input, int iteration);

// To be called once at the end of a step. Marks the edges that carried more than they can bear, if edges may
// break, and returns the highest load of all edges: 0 without any, 1 when an edge has reached its strength.
float CheckImpulseAccumulatorsForBreakage(std::span<SolverEdge> edges, const SolverSettings& settings,
                                          bool areEdgesBreakable);

void IntegrateMotions(std::span<Motion> bodies, float deltaTime, const SolverSettings& settings);
// For other settings than the game's, whose nodes are moved by SimdEdgeSolver.
void IntegrateNodes(std::span<SolverNode> nodes, float deltaTime, const SolverSettings& settings);

// The two halves of moving a body. "4HFCD" tells whom they are for: HighFrequencyCollision, which moves
// copies of two bodies ahead to detect where they will touch.
void ClipVelocityOfSingleMotion_4HFCD(Motion& motion, const SolverSettings& settings);
void IntegrateSingleMotion_NoClipVelocities_4HFCD(Motion& motion, float deltaTime,
                                                  const SolverSettings& settings);

}  // namespace Kelo::Physics::Solver
