#pragma once

#include "engine/content/Fields.h"
#include "physics/world/WorldObjectImpl.h"

namespace Kelo::Physics {

struct HydraulicsDefinition {
    FIELDS(HydraulicsDefinition)
    float targetLengthFractionDelta = 1.0f;  // how much longer it gets, as a share of its length
    float acceleration = 0.5f;               // also that of its brake
    float maxSpeed = 10.0f;
};

// One piston: an edge whose rest length travels between two values. It speeds up, goes on at its top speed
// and brakes. The solver moves the nodes to fit.
struct Hydraulics {
    HydraulicsDefinition config;
    bool isMoving = false;
    float currentSpeed = 0.0f;        // never negative, also when the piston gets shorter
    EdgePtr edge;                     // none once it has left the world
    bool isExtendedToTarget = false;  // which of the two lengths is its goal
    float baseLength = 0.0f;
    bool startedDecelerating = false;  // it won't speed up again before it is activated anew
    // How much its length changes in the first integration of the coming step, and by how much more in each
    // further one.
    float deltaLengthPerIntegration = 0.0f;
    float deltaVelocityPerIntegration = 0.0f;

    Hydraulics(const EdgePtr& edge, const HydraulicsDefinition& define);

    void Activate();  // the other length becomes the goal
    void UpdateHydraulics(float stepDeltaTime);
    float CalcProgress() const;  // 0 to 1; it is 1 for a piston that rests or has left the world

  private:
    float LengthWhen(bool isExtended) const;
};

}  // namespace Kelo::Physics
