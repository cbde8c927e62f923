#pragma once

namespace Kelo::Physics {

struct SolverSettings;
namespace Solver {
struct SolverEdge;
}

// Makes a spring of an edge, by setting how much of the edge's errors the edge solver corrects. The length
// and virtualMass of the edge have to be set already. EdgeMaterial explains the two constants.
struct Spring {
    static void Init(Solver::SolverEdge& edge, const SolverSettings& settings, float springConstant,
                     float dampingConstant);
};

}  // namespace Kelo::Physics
