#include "physics/joints/WheelJointSolveProcess.h"

#include <algorithm>

#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "foundation/Mathf.h"
#include "physics/bodies/RigidbodyState.h"
#include "physics/solver/SolverSettings.h"

namespace KeloPhysics {

void WheelJointSolveProcess::BuildProcess_PerFrame(const RigidbodyState& body0, const RigidbodyState& body1,
                                                   Vec2 pivot, Vec2 connectedPivot,
                                                   const WheelJointSettings& joint) {
    const Motion& motion0 = body0.motion;
    const Motion& motion1 = body1.motion;
    const Vec2 toPivot0 = body0.t2.rotation * pivot;
    const Vec2 toPivot1 = body1.t2.rotation * connectedPivot;
    if (!joint.enablePrismaticMovement) {
        axes[0] = JointAxis::Between(motion0, motion1, toPivot0, toPivot1, Vec2::right);
        axes[1] = JointAxis::Between(motion0, motion1, toPivot0, toPivot1, Vec2::up);
        return;
    }

    const Vec2 axis = body0.t2.rotation * joint.prismaticAxis;
    const Vec2 across = axis.rotated90();
    axes[0] = JointAxis::Between(motion0, motion1, toPivot0, toPivot1, axis);
    // Across the axis, the wheel pushes on the chassis where the wheel is now, not where the axis begins.
    const float offset = Dot((motion1.com + toPivot1) - (motion0.com + toPivot0), axis);
    const Vec2 toWheel =
        toPivot0 + axis * engine::Clamp(offset, joint.prismaticLimits.x, joint.prismaticLimits.y);
    axes[1] = JointAxis::Between(motion0, motion1, toWheel, toPivot1, across);
    // Between has computed the same offset from `toWheel`. Without the part along the axis, which adds
    // nothing across it, there is no rounding error.
    axes[1].errorOffset =
        Dot(across, toPivot1 - toPivot0) - (axes[1].deltaAngle1ToDeltaDistance * motion1.angle -
                                            axes[1].deltaAngle0ToDeltaDistance * motion0.angle);
}

// The suspension's spring pulls with springConstant * posError, and resists with a damping constant times the
// speed. Through one integration of length dt, which n solves share, that gives the impulse
//
//     dt^2 * springConstant * posError + dt * dampingConstant * velError
//
// (velError is the change in one integration, so the speed is velError / dt.) A hard spring on a light wheel
// would correct more than its whole error and swing back farther. So neither part may exceed what the joint
// itself would give against such an error, virtualMass * tau * posError and virtualMass * damping * velError.
// With a tau below a half, up to half of posError may be corrected.
void WheelJointSolveProcess::ComputeAndCacheSpringParams(const WheelJointSettings& joint,
                                                         const Kelo::Physics::SolverSettings& settings) {
    const float deltaTime = settings.deltaTimeForVelocity;
    const float invVirtualMass = axes[0].invVirtualMass;
    const float solves =
        settings.integrateInSolverIterations ? 1.0f : static_cast<float>(settings.numIterations);
    const float tau = std::max(0.01f, settings.joints.jointTau);  // not 0, because it is a divisor below
    const float damping = settings.joints.jointDamping;
    ASSERT(damping > 0.0f);

    float stiffness = deltaTime * deltaTime * joint.springConstant * (invVirtualMass / tau);
    const float doubleTau = 2.0f * tau;
    stiffness = tau < 0.5f ? engine::Clamp01(doubleTau * stiffness) / doubleTau : engine::Clamp01(stiffness);
    const float resistance = engine::Clamp01(joint.dampingConstant * joint.dampingConstantMultiplier *
                                             joint.regressionFixup_DampingMultiplier * deltaTime *
                                             (invVirtualMass / damping) / solves);
    const float virtualMass = 1.0f / (invVirtualMass + Zv::Mathf::MinDenominator);
    springStiffness = virtualMass * tau / solves * stiffness;
    springDamping = resistance * (virtualMass * damping);
}

float WheelJointSolveProcess::ErrorPastLimits(float offset, Vec2 limits) {
    const float fromLower = offset - limits.x;
    const float fromUpper = offset - limits.y;
    if (fromLower * fromUpper <= 0.0f) return 0.0f;
    return fromLower < 0.0f ? fromLower : fromUpper;
}

void WheelJointSolveProcess::RecalculatePositionErrors_PerIntegration(const Motion& motion0,
                                                                      const Motion& motion1,
                                                                      const WheelJointSettings& joint) {
    for (int i = 0; i < 2; i++) posErrors[i] = axes[i].GetPosError(motion0, motion1);
    if (!joint.enablePrismaticMovement) return;
    fromLimit = Vec2(posErrors[0], posErrors[0]) - joint.prismaticLimits;
    limitError = ErrorPastLimits(posErrors[0], joint.prismaticLimits);
}

}  // namespace KeloPhysics
