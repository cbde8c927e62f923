#pragma once

#include <span>

#include "physics/solver/SolverEdge.h"
#include "physics/solver/SolverNode.h"

// What the edge solver has to beat, and to agree with to the last bit: one rigid edge after the other, as the
// rules of the game are written.
void RunPlainEdgeLoop(std::span<Kelo::Physics::Solver::SolverEdge> edges,
                      std::span<Kelo::Physics::Solver::SolverNode> nodes,
                      const Kelo::Physics::SolverSettings& settings);
