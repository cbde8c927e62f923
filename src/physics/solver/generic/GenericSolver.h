#pragma once

#include "physics/solver/Solver.h"

// The files of this folder never run in the game. They are for settings that it doesn't have: the solver can
// warm-start edges, solve several times before anything moves, solve two contact points together, and more.
namespace Kelo::Physics::Solver {

// Whether a step needs one of these ways. Settings for what isn't there, such as joints, don't count.
bool NeedsGenericSolver(const SolverInput& input);

// Does whatever the settings say, edge after edge in their order. With the game's settings it would come to
// the same results as Solve.
void SolveGeneric(const SolverInput& input);

}  // namespace Kelo::Physics::Solver
