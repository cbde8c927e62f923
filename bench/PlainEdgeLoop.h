#pragma once

#include <span>

#include "physics/solver/SolverEdge.h"
#include "physics/solver/SolverNode.h"

// A plain version of the edge solver: one rigid edge after the other, as the rules of the game are written.
// The real solver has to be faster, and to agree with this one to the last bit.
void RunPlainEdgeLoop(std::span<Kelo::Physics::Solver::SolverEdge> edges,
                      std::span<Kelo::Physics::Solver::SolverNode> nodes,
                      const Kelo::Physics::SolverSettings& settings);
