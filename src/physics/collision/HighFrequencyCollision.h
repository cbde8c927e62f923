#pragma once

#include "physics/collision/CollisionDispatcherImpl.h"

namespace KeloPhysics {

// Two shapes that may touch, and how their owners move when the step begins.
struct ShapePair {
    const Kelo::Physics::ShapeHandle& handle0;
    const Kelo::Physics::ShapeHandle& handle1;
    CollisionInfo::Motion motion0;
    CollisionInfo::Motion motion1;
};

// Continuous collision detection: finds the contacts of a fast body and a road piece, which could pass
// through each other within a step. It moves both through the step as the solver will, looks for contacts
// after each integration, and keeps the last ones in which the two still close in without overlapping. Their
// distances are converted to where both stand at the start of the step.
void RunHighFrequencyCollision(const ShapePair& pair, CollisionHandler handler, HandlerInput& input,
                               HandlerOutput& output, const Kelo::Physics::SolverSettings& settings,
                               float maxContactPointDistance, float penetrationCorrectionPerFrame);

}  // namespace KeloPhysics
