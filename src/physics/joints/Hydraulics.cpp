#include "physics/joints/Hydraulics.h"

#include <cmath>

#include "engine/core/Assert.h"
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

// To stop from a speed takes the distance speed^2 / (2 * acceleration). The piston begins to brake a tenth
// earlier than that, and goes the rest of its way at the speed that it has by then.
//
// A step has n integrations of the length dt = stepDeltaTime / n. In each, the length changes by speed * dt,
// and this change grows by acceleration * dt^2 from one integration to the next.
void Hydraulics::UpdateHydraulics(float stepDeltaTime) {
    ASSERT(edge && edge->isAddedToWorld());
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
    // A strong brake would stop the piston before its goal within this step, or send it back.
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
