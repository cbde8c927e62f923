#include "physics/bodies/Spring.h"

#include <algorithm>

#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "physics/solver/SolverEdge.h"
#include "physics/solver/SolverSettings.h"

namespace Kelo::Physics {

// A spring pulls with springConstant / length for each unit of stretch, and resists with dampingConstant /
// length for each unit of speed. Through one integration of length dt, that gives the impulse
//
//     dt^2 * springConstant / length * posError + dt * dampingConstant / length * velError
//
// where velError is the change in one integration, so the speed is velError / dt. In each of its n solves per
// integration, the edge solver gives
//
//     virtualMass * (stiffness * edgeTau * posError + damping * edgeDamping * velError)
//
// Setting n times the second equal to the first gives `stiffness` and `damping`. A strong spring between
// light nodes would correct more than its whole error, swing back farther and explode, so both factors are
// limited: in one integration, a spring corrects its stretch no harder than a beam would. With an edgeTau
// below a half, it may correct up to half of the stretch.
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
    ASSERT(deltaTime > 0.0f);  // CacheValuesForFrame has to come first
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
