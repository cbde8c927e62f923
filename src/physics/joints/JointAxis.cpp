/*
 * Prepares the constants of one joint axis from the poses passed in, so that later errors follow
 * from the motions alone.
 */
#include "physics/joints/JointAxis.h"

#include "physics/bodies/JointUtil.h"

namespace KeloPhysics {

JointAxis JointAxis::Between(const Motion& motion0, const Motion& motion1, Vec2 toPivot0, Vec2 toPivot1,
                             Vec2 dir) {
    JointAxis axis;
    axis.dir = dir;
    axis.deltaAngle0ToDeltaDistance = Dot(dir, toPivot0.rotated90());
    axis.deltaAngle1ToDeltaDistance = Dot(dir, toPivot1.rotated90());
    // Takes out what the current angles already add, so that GetPosError yields exactly the
    // distance between the pivots along dir for these poses.
    axis.errorOffset = Dot(dir, toPivot1 - toPivot0) - (axis.deltaAngle1ToDeltaDistance * motion1.angle -
                                                        axis.deltaAngle0ToDeltaDistance * motion0.angle);
    axis.invVirtualMass = Kelo::Physics::Solver::JointUtil::ComputeInverseVirtualMass(
        motion0, motion1, motion0.com + toPivot0, motion1.com + toPivot1, dir);
    return axis;
}

}  // namespace KeloPhysics
