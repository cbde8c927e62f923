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

// Solves the contacts of a step, one after the other in their order. A contact acts on the motions of two
// rigid things. Road pieces and joints of the bridge have no motions of their own: these are made from the
// nodes, and what a contact changes in them is handed back to the nodes at once, so that the edge solver sees
// the change.
namespace ContactSolver {

// Tells the schedule which nodes the contacts act on.
void MarkSharedNodes(ContactSolverInput input, EdgeSchedule& schedule);
// Updates the motions of all touched road pieces from their nodes. To be called whenever the nodes have
// moved.
void RefreshSegmentMotions(ContactSolverInput input, const SolverSettings& settings);
// `recomputeDistance` is for the first pass after the motions have moved.
void SolveContacts(ContactSolverInput input, bool recomputeDistance);
// Applies again what each contact needed in the last integration.
void MaybeWarmStartContacts(ContactSolverInput input, int iterationNumber, const SolverSettings& settings,
                            bool recomputeDistance);
// Moves overlapping shapes apart at the end of an integration, without giving them speed. `isLastFrame` is
// true for the last integration of a step.
void SolveContacts_PostProjection(ContactSolverInput input, bool isLastFrame);

}  // namespace ContactSolver

}  // namespace Kelo::Physics::Solver
