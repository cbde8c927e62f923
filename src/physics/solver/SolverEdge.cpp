/*
 * Turns the impulses that an edge gathered over a step back into a mean force, dividing by the
 * squared integration time and the number of integrations.
 */
#include "physics/solver/SolverEdge.h"

#include "engine/core/Assert.h"
#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics::Solver {

float SolverEdge::GetLastFrameForce(const SolverSettings& settings) const {
    const float deltaTime = settings.deltaTimeForVelocityEdge;
    ASSERT(deltaTime > 0.0f);
    return sumFullImpulsesInFrame * (1.0f / (deltaTime * deltaTime)) /
           static_cast<float>(settings.numEdgeIntegrationsPerFrame);
}

}  // namespace Kelo::Physics::Solver
