#pragma once

#include "engine/content/Fields.h"

namespace Kelo::Physics {

// How wheel joints and dynamic anchors are solved; each kind has a set of its own.
struct JointSolverSettings {
    FIELDS(JointSolverSettings)
    float jointTau = 0.8f;
    float jointDamping = 0.8f;
    bool useJointWarmstarting = false;  // also changes the order in which joints and contacts are solved
    float jointWarmstartingRatio = 1.0f;
    float jointPosTau = 1.0f;
    int numJointPostProjectionIterations = 1;
    float maxJointPositionCorrection = 0.2f;
    bool clipSpringForceToWithinPrismaticLimits = true;
    bool warmstartVehicleEngine = false;
    bool useParkingBrakes = false;
    float force2ImpulseRB = 0.0f;  // set for every step
};

}  // namespace Kelo::Physics
