#pragma once

#include <span>

#include "physics/bodies/SegmentMotionRef.h"

namespace KeloPhysics {
struct CollisionInfo;
}

namespace Kelo::Physics {
struct SolverSettings;
}

namespace Kelo::Physics::Solver {

class EdgeSchedule;

struct ContactSolverInput {
    std::span<KeloPhysics::CollisionInfo> collisions;
    std::span<Motion> motions;
    std::span<SolverNode> nodes;
    std::span<const SegmentMotionRef> segments;
};

// Turns the contacts of a step into impulses, one after the other in their order. A contact works on two
// motions; what it changes in the motion of an edge or a node goes on to the nodes at once, so that the edge
// solver sees it.
namespace ContactSolver {

// The nodes that the contacts act on.
void ShareNodes(ContactSolverInput input, EdgeSchedule& schedule);
// Due when the nodes were integrated: the edges that take part in contacts follow them. No other edge's
// motion is of use within a step.
void RefreshEdges(ContactSolverInput input, const SolverSettings& settings);
void SolveContacts(ContactSolverInput input, bool recomputeDistance);
void MaybeWarmStartContacts(ContactSolverInput input, int iterationNumber, const SolverSettings& settings,
                            bool recomputeDistance);
// Pushes overlapping shapes apart after they were integrated, without giving them speed.
void SolveContacts_PostProjection(ContactSolverInput input, bool isLastFrame);

}  // namespace ContactSolver

}  // namespace Kelo::Physics::Solver
