/*
 * Computes levers, offset and inverse mass for one direction of a joint, with the same formulas as
 * JointAxis::Between.
 */
#include "physics/joints/JointDirection.h"

#include "physics/bodies/JointUtil.h"

namespace KeloPhysics {

JointDirection JointDirection::Between(const Motion& motion0, const Motion& motion1, Vec2 toPivot0,
                                       Vec2 toPivot1, Vec2 dir) {
    JointDirection direction;
    direction.dir = dir;
    // A pivot that lies exactly along dir has a lever of 0.
    direction.deltaAngle0ToDeltaDistance = Dot(dir, toPivot0.rotated90());
    direction.deltaAngle1ToDeltaDistance = Dot(dir, toPivot1.rotated90());
    // With levers 2 and 1 and angles 0.1 and 0.3, 0.3 - 0.2 = 0.1 is taken off.
    direction.errorOffset =
        Dot(dir, toPivot1 - toPivot0) - (direction.deltaAngle1ToDeltaDistance * motion1.angle -
                                         direction.deltaAngle0ToDeltaDistance * motion0.angle);
    direction.invVirtualMass = Kelo::Physics::Solver::JointUtil::ComputeInverseVirtualMass(
        motion0, motion1, motion0.com + toPivot0, motion1.com + toPivot1, dir);
    return direction;
}

}  // namespace KeloPhysics
