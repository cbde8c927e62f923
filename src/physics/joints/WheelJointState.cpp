/*
 * Solves wheel joints by impulses, one joint after the other, on an array of motions that they
 * share. PrepForSolving must run first in each step, because it builds the axes and the motion
 * indices that the rest relies on. After an integration, All_NotWarmstarted has to measure the
 * position errors again before All_Solve uses them. The impulses applied since the last
 * integration are summed up in the joint, both to limit the total at the suspension's stops and to
 * give Warmstart something to repeat. All_SolvePosition works on positions alone and leaves these
 * sums as they are.
 */
#include "physics/joints/WheelJointState.h"

#include <algorithm>

#include "engine/math/Numbers.h"
#include "physics/solver/SolverSettings.h"

namespace KeloPhysics {

void WheelJointState::PrepForSolving(const SolverSettings& settings, const RigidbodyState& body0,
                                     int motionIdx0, const RigidbodyState& body1, int motionIdx1) {
    // With warm starting, this decides where a motor is solved: in All_SolveMotorsFirst if true,
    // in Solve_NotWarmstarted if false. Without warm starting, Solve_NotWarmstarted solves it in
    // either case.
    lastMomentBeforeRelease_SolveMotorAfterWarmStartingToStopWheelsFromRolling =
        joint.targetMotorVelocity == 0.0f || joint.useSimpleVelocityMotor;
    timeElapsedUnderThresholdSpeed += settings.frameDeltaTime;
    avgTorque = avgVelocity = 0.0f;

    processBuffer.motionIdx0 = static_cast<int16_t>(motionIdx0);
    processBuffer.motionIdx1 = static_cast<int16_t>(motionIdx1);
    processBuffer.BuildProcess_PerFrame(body0, body1, pivot, connectedPivot, joint);
    // Needs the virtual mass of axes[0], so the axes must have been built. SolveSpring runs under
    // the same two conditions and never sees values that weren't computed for this step.
    if (joint.enablePrismaticMovement && joint.enableSpring)
        processBuffer.ComputeAndCacheSpringParams(joint, settings);

    std::fill_n(sumVelImpulses_InFrame, 2, 0.0f);
    ClearImpulses(settings);
    if (!joint.useSimpleVelocityMotor && parkingBrakesOn) angVelImpulse_SinceIntegration = 0.0f;
}

// Forgets the impulses of the last integration, except those that a warm start will apply again.
void WheelJointState::ClearImpulses(const SolverSettings& settings) {
    // Without warm starting, every sum starts again at 0. With it, the sums of the axes stay, and
    // the motor's sum is dropped only for a vehicle's motor whose warm start is turned off.
    if (!settings.joints.useJointWarmstarting) {
        std::fill_n(velImpulse_SinceIntegration, 2, 0.0f);
        std::fill_n(fullImpulse_SinceIntegration, 2, 0.0f);
        angVelImpulse_SinceIntegration = 0.0f;
    } else if (!settings.joints.warmstartVehicleEngine && !joint.useSimpleVelocityMotor) {
        angVelImpulse_SinceIntegration = 0.0f;
    }
}

void WheelJointState::UpdateState() {
    prevState = state;
    state = State::WithinLimits;
    // A wheel exactly on a limit has a limitError of 0 and counts as within. With limits of -0.1
    // and 0.1, an offset of 0.13 gives 0.03 and so PastUpperLimit.
    if (processBuffer.limitError < 0.0f) state = State::PastLowerLimit;
    if (processBuffer.limitError > 0.0f) state = State::PastUpperLimit;
}

void WheelJointState::Solve_NotWarmstarted(Motion& motion0, Motion& motion1, bool isFirstAfterIntegration,
                                           const SolverSettings& settings) {
    if (isFirstAfterIntegration) {
        processBuffer.RecalculatePositionErrors_PerIntegration(motion0, motion1, joint);
        UpdateState();
        ClearImpulses(settings);
        // The old impulse along the suspension is worth repeating only while the wheel stays past
        // the same limit. Between the limits nothing should push it, and after a change of sides
        // the impulse would point the wrong way.
        if (joint.enablePrismaticMovement && (prevState != state || state == State::WithinLimits))
            velImpulse_SinceIntegration[0] = 0.0f;
    }
    // The spring's impulse goes into none of the sums, so it is neither warm started nor counted
    // when SolveLimitedAxis limits its total.
    if (joint.enablePrismaticMovement && joint.enableSpring) SolveSpring(motion0, motion1, settings);
    if (joint.enableMotor && (!settings.joints.useJointWarmstarting ||
                              !lastMomentBeforeRelease_SolveMotorAfterWarmStartingToStopWheelsFromRolling))
        SolveMotor(motion0, motion1, settings);
}

void WheelJointState::Warmstart(Motion& motion0, Motion& motion1, const SolverSettings& settings) {
    const float ratio = settings.joints.jointWarmstartingRatio;
    if (motion0.invMass + motion1.invMass > 0.0f) {
        for (int i = 0; i < 2; i++) {
            const float impulse = velImpulse_SinceIntegration[i] * ratio;
            // Both sums restart from the scaled velocity part, and the share that corrected
            // positions isn't repeated. With a ratio of 0.5, a velImpulse of 4 and a fullImpulse
            // of 6 both become 2.
            velImpulse_SinceIntegration[i] = fullImpulse_SinceIntegration[i] = impulse;
            sumVelImpulses_InFrame[i] += impulse;
            processBuffer.axes[i].ApplyImpulse(impulse, motion0, motion1);
        }
    }
    // For the motor of a vehicle, SolveMotor does the warm start.
    if (joint.useSimpleVelocityMotor && motion0.invInertia + motion1.invInertia > 0.0f) {
        angVelImpulse_SinceIntegration *= ratio;
        // Opposite signs, so that the motor turns the wheel and the chassis against each other.
        motion0.angVel -= angVelImpulse_SinceIntegration * motion0.invInertia;
        motion1.angVel += angVelImpulse_SinceIntegration * motion1.invInertia;
    }
}

// Holds the two pivots together along a direction. With the errors of JointAxis:
//
//     impulse = -(stiffness * jointTau * posError + damping * jointDamping * velError) / invVirtualMass
void WheelJointState::SolveLockedAxis(int axisIdx, Motion& motion0, Motion& motion1,
                                      const SolverSettings& settings) {
    const JointAxis& axis = processBuffer.axes[axisIdx];
    // The speed is read anew in each solve and includes what other joints have just changed, while
    // posErrors stay as they were measured after the integration.
    const float velError = axis.GetVelError(motion0, motion1);
    const float velImpulse = -(velError * joint.damping * settings.joints.jointDamping) / axis.invVirtualMass;
    const float posImpulse =
        -(processBuffer.posErrors[axisIdx] * joint.stiffness * settings.joints.jointTau) /
        axis.invVirtualMass;
    axis.ApplyImpulse(velImpulse + posImpulse, motion0, motion1);
    velImpulse_SinceIntegration[axisIdx] += velImpulse;
    sumVelImpulses_InFrame[axisIdx] += velImpulse;
    fullImpulse_SinceIntegration[axisIdx] += velImpulse + posImpulse;
}

// Keeps the wheel between the limits of its suspension, with the impulse of SolveLockedAxis. Between the
// limits, the wheel is free, and only that part of velError counts that would carry it past a limit within
// this integration. At or beyond a limit, the sum of the impulses may only push the wheel back inside, never
// pull it outwards.
void WheelJointState::SolveLimitedAxis(Motion& motion0, Motion& motion1, const SolverSettings& settings) {
    const JointAxis& axis = processBuffer.axes[0];
    const Vec2 fromLimit = processBuffer.fromLimit;
    const bool isWithinLimits = fromLimit.x * fromLimit.y < 0.0f;
    float velError = axis.GetVelError(motion0, motion1);
    // With limits of -0.1 and 0.1 and an offset of 0.08, fromLimit is (0.18, -0.02). A velError of
    // 0.05 leaves 0.03 to be stopped, one of 0.01 leaves 0, and one of -0.05 leaves 0 too, since
    // the lower limit is far away.
    if (isWithinLimits)
        velError = velError <= 0.0f ? std::min(velError + fromLimit.x, 0.0f)
                                    : std::max(velError + fromLimit.y, 0.0f);

    float velImpulse = -(velError * joint.damping * settings.joints.jointDamping) / axis.invVirtualMass;
    const float posImpulse =
        -(processBuffer.limitError * joint.stiffness * settings.joints.jointTau) / axis.invVirtualMass;
    if (!isWithinLimits) {
        const float applied = fullImpulse_SinceIntegration[0];
        const float sum = velImpulse + posImpulse + applied;
        // The sum is limited, not the single impulse, so that a later solve can take back what an
        // earlier one gave too much. Past the upper limit, with -3 applied and 5 wanted now, the
        // sum of 2 is cut to 0 and this solve gives 3. The cut is booked on velImpulse, and
        // posImpulse stays whole.
        const float allowed = fromLimit.y >= 0.0f ? std::min(sum, 0.0f) : std::max(sum, 0.0f);
        velImpulse = allowed - applied - posImpulse;
    }
    axis.ApplyImpulse(velImpulse + posImpulse, motion0, motion1);
    velImpulse_SinceIntegration[0] += velImpulse;
    sumVelImpulses_InFrame[0] += velImpulse;
    fullImpulse_SinceIntegration[0] += velImpulse + posImpulse;
}

// The suspension's spring, which is at rest where the two pivots meet.
void WheelJointState::SolveSpring(Motion& motion0, Motion& motion1, const SolverSettings& settings) const {
    const JointAxis& axis = processBuffer.axes[0];
    float offset = processBuffer.posErrors[0];
    // Past a limit, the spring pulls no harder than it does at that limit.
    if (settings.joints.clipSpringForceToWithinPrismaticLimits)
        offset = engine::Clamp(offset, joint.prismaticLimits.x, joint.prismaticLimits.y);
    const float velError = axis.GetVelError(motion0, motion1);
    axis.ApplyImpulse(-(offset * processBuffer.springStiffness) - velError * processBuffer.springDamping,
                      motion0, motion1);
}

// Takes posError out of the positions, without giving the bodies speed.
void WheelJointState::Solve_Position(Motion& motion0, Motion& motion1, const SolverSettings& settings) const {
    const float maxError = settings.joints.maxJointPositionCorrection;
    for (int i = 0; i < 2; i++) {
        const JointAxis& axis = processBuffer.axes[i];
        // Measured here and not taken from posErrors, because each correction moves the bodies.
        float error = axis.GetPosError(motion0, motion1);
        // Travel between the limits is no error. Without this, the correction would drag the wheel
        // back to the pivot and undo the suspension.
        if (joint.enablePrismaticMovement && i == 0)
            error = WheelJointSolveProcess::ErrorPastLimits(error, joint.prismaticLimits);
        // Caps what one pass can correct on an axis, so a large error is worked off in several
        // passes or steps.
        error = engine::Clamp(error, -maxError, maxError);
        axis.ApplyPositionCorrection(
            -(error * joint.stiffness * settings.joints.jointPosTau) / axis.invVirtualMass, motion0, motion1);
    }
}

namespace {

using Kelo::Physics::Solver::Motion;

template <class Visit>
void ForEach(WheelJointState::Joints joints, Motion* motions, Visit visit) {
    Motion staticWorld;  // stands for the world itself, which no impulse can move
    for (WheelJointState& joint : joints) {
        const WheelJointSolveProcess& process = joint.processBuffer;
        const bool isFixed = process.motionIdx1 == WheelJointSolveProcess::FixedToWorld;
        visit(joint, motions[process.motionIdx0], isFixed ? staticWorld : motions[process.motionIdx1]);
    }
}

// Skips pairs in which neither body can be moved. The solves divide by an axis's invVirtualMass,
// which mustn't be 0.
template <class Visit>
void ForEachMovable(WheelJointState::Joints joints, Motion* motions, Visit visit) {
    ForEach(joints, motions, [&](WheelJointState& joint, Motion& motion0, Motion& motion1) {
        if (motion0.invMass + motion1.invMass > 0.0f) visit(joint, motion0, motion1);
    });
}

}  // namespace

void WheelJointState::All_NotWarmstarted(Joints joints, Motion* motions, bool isFirstAfterIntegration,
                                         const SolverSettings& settings) {
    ForEachMovable(joints, motions, [&](WheelJointState& joint, Motion& motion0, Motion& motion1) {
        joint.Solve_NotWarmstarted(motion0, motion1, isFirstAfterIntegration, settings);
    });
}

// Visits pairs without movable mass as well, because a body that can only turn may still have a
// motor. Warmstart itself checks mass and inertia separately.
void WheelJointState::All_Warmstart(Joints joints, Motion* motions, const SolverSettings& settings) {
    ForEach(joints, motions, [&](WheelJointState& joint, Motion& motion0, Motion& motion1) {
        joint.Warmstart(motion0, motion1, settings);
    });
}

void WheelJointState::All_SolveMotorsFirst(Joints joints, Motion* motions, const SolverSettings& settings) {
    ForEach(joints, motions, [&](WheelJointState& state, Motion& motion0, Motion& motion1) {
        if (state.joint.enableMotor &&
            state.lastMomentBeforeRelease_SolveMotorAfterWarmStartingToStopWheelsFromRolling)
            state.SolveMotor(motion0, motion1, settings);
    });
}

void WheelJointState::All_Solve(Joints joints, Motion* motions, const SolverSettings& settings) {
    ForEachMovable(joints, motions, [&](WheelJointState& state, Motion& motion0, Motion& motion1) {
        if (state.joint.enablePrismaticMovement) {
            state.SolveLimitedAxis(motion0, motion1, settings);
        } else {
            state.SolveLockedAxis(0, motion0, motion1, settings);
        }
        // Comes second for both kinds of joint, and so works with the speeds that the first axis
        // has left.
        state.SolveLockedAxis(1, motion0, motion1, settings);
    });
}

void WheelJointState::All_SolvePosition(Joints joints, Motion* motions, const SolverSettings& settings) {
    // Joints that share a chassis disturb each other's corrections, so each pass goes over all of
    // them before the next begins. With a count of 0, positions aren't corrected here.
    for (int i = 0; i < settings.joints.numJointPostProjectionIterations; i++)
        ForEachMovable(joints, motions, [&](WheelJointState& joint, Motion& motion0, Motion& motion1) {
            joint.Solve_Position(motion0, motion1, settings);
        });
}

}  // namespace KeloPhysics
