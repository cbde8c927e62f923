#include "physics/joints/Hydraulics.h"

#include <cmath>

#include "engine/math/Numbers.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/world/WorldRecords.h"

namespace Kelo::Physics {

Hydraulics::Hydraulics(const EdgePtr& edge, const HydraulicsDefinition& define)
    : config(define), edge(edge), baseLength(edge->length()) {}

void Hydraulics::Activate() {
    isExtendedToTarget = !isExtendedToTarget;
    startedDecelerating = false;
}

float Hydraulics::LengthWhen(bool isExtended) const {
    return isExtended ? baseLength * (1.0f + config.targetLengthFractionDelta) : baseLength;
}

void Hydraulics::UpdateHydraulics(float stepDeltaTime) {
    deltaLengthPerIntegration = deltaVelocityPerIntegration = 0.0f;
    const float missing = LengthWhen(isExtendedToTarget) - edge->length();
    if (std::fabs(missing) < 0.0001f) {
        isMoving = false;
        currentSpeed = 0.0f;
        return;
    }
    if (!isMoving) startedDecelerating = false;
    isMoving = true;

    const float speed = currentSpeed;
    const float brakingDistance = speed * speed / (2.0f * config.acceleration);
    float acceleration = 0.0f;
    if (std::fabs(missing) < 1.1f * brakingDistance) {
        startedDecelerating = true;
        acceleration = -config.acceleration;
    } else if (speed < config.maxSpeed && !startedDecelerating) {
        acceleration = config.acceleration;
    }
    // A strong brake would stop it short of its goal, or send it back.
    if (speed + acceleration * stepDeltaTime <= 0.0f) acceleration = 0.0f;
    currentSpeed = speed + acceleration * stepDeltaTime;

    const float numIntegrations = static_cast<float>(edge->world->settings.numEdgeIntegrationsPerFrame);
    const float integrationTime = stepDeltaTime / numIntegrations;
    const float reach = speed * stepDeltaTime;
    deltaLengthPerIntegration = engine::Clamp(missing, -reach, reach) / numIntegrations;
    deltaVelocityPerIntegration = acceleration * engine::Sign(missing) * (integrationTime * integrationTime);
}

float Hydraulics::CalcProgress() const {
    if (!isMoving || !edge) return 1.0f;
    const float from = LengthWhen(!isExtendedToTarget);
    return (edge->length() - from) / (LengthWhen(isExtendedToTarget) - from);
}

}  // namespace Kelo::Physics
