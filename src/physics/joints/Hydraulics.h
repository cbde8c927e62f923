#pragma once

#include "engine/content/Fields.h"
#include "physics/world/WorldObjectImpl.h"

namespace Kelo::Physics {

// The settings of a piston.
struct HydraulicsDefinition {
    FIELDS(HydraulicsDefinition)
    float targetLengthFractionDelta = 1.0f;  // how much longer the piston gets, as a share of its length
    float acceleration = 0.5f;               // metres per second squared, also when it brakes
    float maxSpeed = 10.0f;                  // metres per second
};

// One piston: an edge whose rest length travels between two values. It speeds up, goes on at its top speed
// and brakes. The solver moves the nodes to fit.
struct Hydraulics {
    HydraulicsDefinition config;
    bool isMoving = false;
    float currentSpeed = 0.0f;         // metres per second; never negative, also when the piston gets shorter
    EdgePtr edge;                      // null once the edge has left the world
    bool isExtendedToTarget = false;   // the goal is the changed length, not baseLength
    float baseLength = 0.0f;           // the length with which the piston was built
    bool startedDecelerating = false;  // the piston won't speed up again before the next Activate
    // For the coming step: how much the length changes per integration at its start, and by how much this
    // change grows in each integration, beginning with the first.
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
