#include "physics/solver/SolverEdge.h"

#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics::Solver {

float SolverEdge::GetLastFrameForce(const SolverSettings& settings) const {
    const float deltaTime = settings.deltaTimeForVelocityEdge;
    return sumFullImpulsesInFrame * (1.0f / (deltaTime * deltaTime)) /
           static_cast<float>(settings.numEdgeIntegrationsPerFrame);
}

}  // namespace Kelo::Physics::Solver
