#pragma once

namespace Kelo::Physics {

struct SolverSettings;
namespace Solver {
struct SolverEdge;
}

// Makes a spring of an edge, by setting how much of its errors the edge solver corrects.
struct Spring {
    static void Init(Solver::SolverEdge& edge, const SolverSettings& settings, float springConstant,
                     float dampingConstant);
};

}  // namespace Kelo::Physics
