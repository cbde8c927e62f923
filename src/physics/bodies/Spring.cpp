#include "physics/bodies/Spring.h"

#include <algorithm>

#include "engine/math/Numbers.h"
#include "physics/solver/SolverEdge.h"
#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics {

// A spring's force over one integration is dt * dt * (k / L) per unit of stretch. The edge solver multiplies
// errors by virtual mass, tau and damping, so these are divided out here. A factor above 1 would overshoot,
// hence the limits.
void Spring::Init(Solver::SolverEdge& edge, const SolverSettings& settings, float springConstant,
                  float dampingConstant) {
    edge.isSpring = true;
    edge.stiffness = edge.damping = 0.0f;
    if (edge.virtualMass == 0.0f) return;

    int solvesPerIntegration = settings.numEdgeSubIterations;
    if (!settings.integrateInSolverIterations) {
        solvesPerIntegration *= settings.numIterations;
    } else if (settings.testOnly_integrateInEdgeSubIterations) {
        solvesPerIntegration = 1;
    }
    const float n = static_cast<float>(solvesPerIntegration);
    const float deltaTime = settings.deltaTimeForVelocityEdge;
    const float length = std::max(edge.length, 1e-6f);
    const float inverseMass = 1.0f / edge.virtualMass;

    const float stiffness =
        deltaTime * (deltaTime * (springConstant / length)) * (inverseMass / settings.edgeTau);
    const float doubleTau = 2.0f * settings.edgeTau;
    edge.stiffness = settings.edgeTau < 0.5f ? engine::Clamp01(stiffness * doubleTau) / doubleTau / n
                                             : engine::Clamp01(stiffness) / n;
    edge.damping =
        engine::Clamp01(deltaTime * (dampingConstant / length) * (inverseMass / settings.edgeDamping) / n);
}

}  // namespace Kelo::Physics
