#pragma once

#include "engine/content/Fields.h"
#include "physics/world/WorldObjectImpl.h"

namespace Kelo::Physics {

struct HydraulicsDefinition {
    FIELDS(HydraulicsDefinition)
    float targetLengthFractionDelta = 1.0f;  // extended, a piston is longer by this share
    float acceleration = 0.5f;
    float maxSpeed = 10.0f;
};

// One piston: an edge that drives its rest length towards a goal. It speeds up, cruises and brakes; the nodes
// follow through the solver.
struct Hydraulics {
    HydraulicsDefinition config;
    bool isMoving = false;
    float currentSpeed = 0.0f;  // without a sign; the goal says which way
    EdgePtr edge;               // none once it left the world
    bool isExtendedToTarget = false;
    float baseLength = 0.0f;
    bool startedDecelerating = false;  // and will not speed up again on this travel
    // For the step that is about to be solved.
    float deltaLengthPerIntegration = 0.0f;
    float deltaVelocityPerIntegration = 0.0f;

    Hydraulics(const EdgePtr& edge, const HydraulicsDefinition& define);

    void Activate();  // the other length becomes the goal
    void UpdateHydraulics(float stepDeltaTime);
    float CalcProgress() const;  // 0 to 1; a piston that rests or is gone has arrived

  private:
    float LengthWhen(bool isExtended) const;
};

}  // namespace Kelo::Physics
