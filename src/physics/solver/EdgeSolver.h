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

// Keeps the bridge's members at their length with impulses on their nodes. Every pass goes through the edges
// in their order, and each edge sees what those before it did: the order is part of the result.
namespace EdgeSolver {

// Start a new integration. The first one of a step gathers nothing: the sums of the step begin afresh.
void CacheNormals(EdgeSolverInput input, bool gatherSumImpulses);
void CacheNormalsAndWarmStart(EdgeSolverInput input, bool gatherSumImpulses);

void SolveVelocityAndPosition(EdgeSolverInput input);
// Moves the nodes themselves, after they were integrated.
void SolvePosition(EdgeSolverInput input);

// Due after the last integration of a step.
void GatherLastImpulses(std::span<SolverEdge> edges);

}  // namespace EdgeSolver

// Due once after the solve. Marks the edges that carried more than they can bear, if edges may break, and
// returns the highest load as a share of what its edge bears: 1 when one is over.
float CheckImpulseAccumulatorsForBreakage(std::span<SolverEdge> edges, const SolverSettings& settings,
                                          bool areEdgesBreakable);

}  // namespace Kelo::Physics::Solver
