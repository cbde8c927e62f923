#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "physics/solver/SolverEdge.h"

namespace Kelo::Physics {

// What hydraulics change after each integration of a step. HydraulicController fills this before the solve.
struct HydraulicsInSolver {
    struct Piston {
        int16_t edgeIdx = -1;
        // As in Hydraulics; both are 0 for a piston that has stopped.
        float deltaLengthPerIntegration = 0.0f;
        float deltaVelocityPerIntegration = 0.0f;
    };
    std::vector<Piston> pistons;
    std::vector<int16_t> weakenedPins;  // the edges that hold the parts of split joints, while they give way
    float pinStrengthRatio = 1.0f;      // each integration multiplies the strength of the pins by this

    void UpdateInSolverOnIntegration(std::span<Solver::SolverEdge> edges);
};

}  // namespace Kelo::Physics
