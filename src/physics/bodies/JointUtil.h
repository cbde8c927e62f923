#pragma once

#include "physics/bodies/Motion.h"

namespace Kelo::Physics::Solver::JointUtil {

// How easily an impulse along a direction (of length 1) parts two pivots: 1 / (the mass that the impulse has
// to move). JointUtil.cpp derives the formula.
float ComputeInverseVirtualMass(const Motion& motion0, const Motion& motion1, Vec2 pivotPoint0InWorld,
                                Vec2 pivotPoint1InWorld, Vec2 jointDirection);
// How easily an angular impulse turns the two bodies against each other.
inline float ComputeInverseVirtualRotationalInertiaOnly(const Motion& motion0, const Motion& motion1) {
    return motion0.invInertia + motion1.invInertia;
}

}  // namespace Kelo::Physics::Solver::JointUtil
