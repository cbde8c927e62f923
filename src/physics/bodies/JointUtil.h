#pragma once

#include "physics/bodies/Motion.h"

namespace Kelo::Physics::Solver::JointUtil {

// How easily a pull along the direction parts the two pivots: 1 / (the mass that it feels).
float ComputeInverseVirtualMass(const Motion& motion0, const Motion& motion1, Vec2 pivotPoint0InWorld,
                                Vec2 pivotPoint1InWorld, Vec2 jointDirection);
// The same for turning the two against each other.
inline float ComputeInverseVirtualRotationalInertiaOnly(const Motion& motion0, const Motion& motion1) {
    return motion0.invInertia + motion1.invInertia;
}

}  // namespace Kelo::Physics::Solver::JointUtil
