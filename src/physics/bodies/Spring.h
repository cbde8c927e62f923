#pragma once

namespace Kelo::Physics {

struct SolverSettings;
namespace Solver {
struct SolverEdge;
}

// Turns an edge into a spring: what the edge solver corrects per pass then adds up to the spring's force.
struct Spring {
    static void Init(Solver::SolverEdge& edge, const SolverSettings& settings, float springConstant,
                     float dampingConstant);
};

}  // namespace Kelo::Physics
