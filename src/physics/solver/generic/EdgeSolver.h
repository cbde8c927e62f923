#pragma once

#include <span>

#include "physics/solver/SolverEdge.h"
#include "physics/solver/SolverNode.h"

namespace Kelo::Physics::Solver {

struct EdgeSolverInput {
    std::span<SolverEdge> edges;
    std::span<SolverNode> nodes;
    const SolverSettings& settings;
    bool areEdgesBreakable = true;
};

// Does the work of SimdEdgeSolver in separate passes, and with any settings. Every pass goes through the
// edges in their order, and each edge sees what those before it did: the order is part of the result.
namespace EdgeSolver {

// An integration begins with CacheNormals, or with CacheNormalsAndWarmStart if edges are warm-started: the
// latter also applies again what each edge needed in the last integration. Both measure where each edge
// points and how far it is stretched, and add the impulses of the last integration to the sum of the step. In
// the first integration of a step, `gatherSumImpulses` is false, and the sum begins at 0.
void CacheNormals(EdgeSolverInput input, bool gatherSumImpulses);
void CacheNormalsAndWarmStart(EdgeSolverInput input, bool gatherSumImpulses);

// Corrects length errors and velocity errors by changing the velocities of the nodes.
void SolveVelocityAndPosition(EdgeSolverInput input);
// Corrects lengths by moving the nodes, without giving them speed. To be called after an integration.
void SolvePosition(EdgeSolverInput input);

// To be called at the end of a step: adds the impulses of its last integration to the sum.
void GatherLastImpulses(std::span<SolverEdge> edges);

}  // namespace EdgeSolver

}  // namespace Kelo::Physics::Solver
