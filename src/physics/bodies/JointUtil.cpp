#include "physics/bodies/JointUtil.h"

namespace Kelo::Physics::Solver::JointUtil {

// An impulse along the direction, at a pivot that lies r away from a body's centre of mass, also turns the
// body. Together that changes the pivot's velocity along the direction, for each unit of impulse, by
//
//     invMass + invInertia * Cross(r, direction)^2
//
// Both bodies are pushed, in opposite directions, so their shares add up.
float ComputeInverseVirtualMass(const Motion& motion0, const Motion& motion1, Vec2 pivotPoint0InWorld,
                                Vec2 pivotPoint1InWorld, Vec2 jointDirection) {
    const Vec2 r0 = pivotPoint0InWorld - motion0.com;
    const Vec2 r1 = pivotPoint1InWorld - motion1.com;
    const float turn0 = motion0.invInertia * Cross(r0, jointDirection);
    const float turn1 = motion1.invInertia * Cross(r1, jointDirection);
    return motion0.invMass + motion1.invMass +
           (jointDirection.x * (-r0.y * turn0 - r1.y * turn1) +
            jointDirection.y * (r0.x * turn0 + r1.x * turn1));
}

}  // namespace Kelo::Physics::Solver::JointUtil
