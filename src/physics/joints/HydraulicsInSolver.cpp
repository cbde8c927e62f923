/*
 * Carries the motion of pistons into the solver's edges, one integration at a time, and lets the
 * listed pins give way.
 */
#include "physics/joints/HydraulicsInSolver.h"

#include "engine/core/Assert.h"

namespace Kelo::Physics {

void HydraulicsInSolver::UpdateInSolverOnIntegration(std::span<Solver::SolverEdge> edges) {
    for (Piston& piston : pistons) {
        ASSERT(piston.edgeIdx >= 0 && static_cast<size_t>(piston.edgeIdx) < edges.size());
        piston.deltaLengthPerIntegration += piston.deltaVelocityPerIntegration;
        Solver::SolverEdge& edge = edges[piston.edgeIdx];
        edge.length += piston.deltaLengthPerIntegration;
        edge.lengthVelocity = piston.deltaLengthPerIntegration;
    }
    // The factor compounds: with a ratio of 0.5, a quarter of the strength is left after two
    // integrations.
    for (int16_t pin : weakenedPins) edges[pin].maxImpulsePerIntegration *= pinStrengthRatio;
}

}  // namespace Kelo::Physics
