#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "physics/solver/SolverEdge.h"

namespace Kelo::Physics {

// What hydraulics change after every integration of the nodes. The controller fills it for every step, once
// all edges of the step are in their places.
struct HydraulicsInSolver {
    struct Piston {
        int16_t edgeIdx = -1;
        float deltaLengthPerIntegration = 0.0f;  // 0 for a piston that has stopped
        float deltaVelocityPerIntegration = 0.0f;
    };
    std::vector<Piston> pistons;
    std::vector<int16_t> weakenedPins;  // edges between the parts of joints that are being split
    float pinStrengthRatio = 1.0f;

    void UpdateInSolverOnIntegration(std::span<Solver::SolverEdge> edges);
};

}  // namespace Kelo::Physics
