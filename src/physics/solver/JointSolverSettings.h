#pragma once

#include "engine/content/Fields.h"

namespace Kelo::Physics {

// How joints are solved. The world has one set for wheel joints, and one for the anchors that pin joints of
// the bridge to bodies.
struct JointSolverSettings {
    FIELDS(JointSolverSettings)
    float jointTau = 0.8f;      // the share of a position error that one impulse corrects
    float jointDamping = 0.8f;  // the share of a velocity error that one impulse corrects

    // Begin each integration with the impulses of the last one, as the game's wheels do. Joints and contacts
    // are then solved in another order, and joints also correct positions after each integration.
    bool useJointWarmstarting = false;
    float jointWarmstartingRatio = 1.0f;
    float jointPosTau = 1.0f;  // the share of a position error that is corrected by moving the bodies
    int numJointPostProjectionIterations = 1;
    float maxJointPositionCorrection = 0.2f;  // the most that is corrected at once, in metres

    // For wheel joints only.
    bool clipSpringForceToWithinPrismaticLimits = true;  // a suspension beyond its limits springs no harder
    bool warmstartVehicleEngine = false;
    bool useParkingBrakes = false;
    float force2ImpulseRB = 0.0f;  // a force or torque times this is its impulse in one solve; set every step
};

}  // namespace Kelo::Physics
