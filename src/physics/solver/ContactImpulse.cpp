#include "physics/solver/ContactImpulse.h"

#include <algorithm>
#include <limits>

#include "engine/math/Numbers.h"
#include "physics/collision/CollisionInfo.h"
#include "physics/solver/ContactSolverSettings.h"

namespace Kelo::Physics::Solver {

using KeloPhysics::CollisionInfo;

namespace {

// Surfaces that are no more than this far apart (in metres) count as touching, so that a contact at rest
// doesn't come and go.
float Slop(const CollisionInfo& info) {
    return info.contactSolverSettings->useTauOffset ? 0.01f : 0.0f;
}

// How much of the overlap one solve works on, as a negative number. It is limited, because pushing a deep
// overlap out at once would fling the bodies apart. Where all solves of a step share one integration, each
// takes only its part (unless legacy_convertPosErrorToVelError is set).
float ClampedPosError(const CollisionInfo& info) {
    const ContactSolverSettings& settings = *info.contactSolverSettings;
    float maxError = settings.maxPosError;
    if (settings.highSpeedBlend_forPosition) maxError *= info.oneLess_highSpeedFactor;
    const float error = std::max(ComputePosError(info), -maxError);
    const bool isSpread = !settings.legacy_convertPosErrorToVelError && !settings.integrateInSolverIterations;
    return isSpread ? error / static_cast<float>(settings.numIterations) : error;
}

}  // namespace

bool IsSeparated(const CollisionInfo& info) {
    return info.distance > Slop(info);
}

float ComputePosError(const CollisionInfo& info) {
    return info.distance < info.referencePenetrationDistance
               ? info.distance - info.referencePenetrationDistance
               : 0.0f;
}

float ComputeVelError(CollisionInfo& info, const Motion& motion0, const Motion& motion1) {
    const float velocity = info.GetPointVelocityAtLocalContactPoints_Normal(motion0, motion1);
    info.lastVelError_forImpulseEstimation = std::numeric_limits<float>::max();
    info.lastPosError_forImpulseEstimation = 0.0f;
    if (!IsSeparated(info)) return velocity;

    const float gap = info.distance - Slop(info);
    info.lastPosError_forImpulseEstimation = gap;
    info.lastVelError_forImpulseEstimation = velocity;
    return gap + velocity;
}

// Stops the surfaces from sliding over each other, or brings them to the speed of a conveyor belt:
//
//     velocity = tangent * (velocity of point 1 - velocity of point 0) - tmpRelativeSurfaceVelocity
//     impulse  = -virtualMassTangent * frictionDamping * velocity
//
// Coulomb's law limits it: friction never exceeds `friction` times the impulse that presses the surfaces
// together. Both impulses are summed over the step, so friction may take back what an earlier iteration gave
// too much.
void SolveOneCollision_Friction(CollisionInfo& info, Motion& motion0, Motion& motion1) {
    const ContactSolverSettings& settings = *info.contactSolverSettings;
    const float velocity =
        info.GetPointVelocityAtLocalContactPoints_Tangent(motion0, motion1) - info.tmpRelativeSurfaceVelocity;
    const float normalImpulse = settings.usePrevFramesImpulseForCappingFriction
                                    ? info.sumFullImpulses_PrevFrame
                                    : info.sumFullImpulses_InFrame;
    const float maxFriction = info.friction * normalImpulse;
    const float impulse = engine::Clamp(-(velocity * info.virtualMassTangent * settings.frictionDamping),
                                        -maxFriction - info.sumFrictionImpulses_InFrame,
                                        maxFriction - info.sumFrictionImpulses_InFrame);
    info.ApplyImpulse_Tangent(impulse, motion0, motion1);
    info.sumFrictionImpulses_InFrame += impulse;
    info.frictionImpulse_SinceIntegration += impulse;
}

// Keeps two surfaces from closing in. In one integration their distance changes by
//
//     velError = normal * (velocity of point 1 - velocity of point 0)
//
// and an impulse that pushes them apart raises that by impulse / virtualMass (CollisionInfo.h has both in
// terms of the two motions). Three cases:
//
//     apart:        gap + velError takes the place of velError: they may close the gap, but not more
//     touching:     velError alone counts: they stop closing in, and never bounce
//     overlapping:  besides, posError, the depth beyond what is accepted (below 0), pushes them out
//
//     impulse = -virtualMass * (damping * velError + tau * posError)
//
// A contact never pulls: the sum of its impulses in a step stays at 0 or above. A single impulse may be
// negative and take back what an earlier iteration gave too much.
void SolveOneCollision_AnyShape(CollisionInfo& info, CollisionInfo& nextInfo, Motion& motion0,
                                Motion& motion1) {
    const ContactSolverSettings& settings = *info.contactSolverSettings;
    if (info.doFriction && settings.enableFriction) {
        SolveOneCollision_Friction(info, motion0, motion1);
        if (info.hasSecondPoint && nextInfo.minDistanceInFrame < info.maxContactPointDistance_experiment) {
            SolveOneCollision_Friction(nextInfo, motion0, motion1);
            nextInfo.doFriction = false;
        }
    }

    float velError = ComputeVelError(info, motion0, motion1);
    const float posError = IsSeparated(info) ? 0.0f : ClampedPosError(info);
    if (settings.highSpeedBlend_forVelocity)
        velError *= engine::LerpUnclamped(0.01f, 1.0f, info.oneLess_highSpeedFactor);

    float velImpulse = -(info.virtualMass * velError * settings.damping);
    const float posImpulse = posError * info.virtualMass * settings.tau;
    float impulse = velImpulse - posImpulse;
    const float applied = settings.trackContactImpulseThroughFrame ? info.sumFullImpulses_InFrame
                                                                   : info.fullImpulse_SinceIntegration;
    if (impulse < -applied) {
        impulse = -applied;
        velImpulse = posImpulse - applied;
    }
    info.ApplyImpulse_Normal(impulse, motion0, motion1);
    info.sumVelImpulses_InFrame += velImpulse;
    info.sumFullImpulses_InFrame += impulse;
    info.velImpulse_SinceIntegration += velImpulse;
    info.fullImpulse_SinceIntegration += impulse;
}

// Begins with what the contact needed in the last integration, which for things at rest is nearly the answer.
// The part that pushed an overlap out has done its work and is left out.
void WarmstartOneCollision_AnyShape(CollisionInfo& info, Motion& motion0, Motion& motion1) {
    const ContactSolverSettings& settings = *info.contactSolverSettings;
    const float impulse =
        std::max(info.velImpulse_SinceIntegration, 0.0f) * settings.contactWarmstartingRatio;
    info.velImpulse_SinceIntegration = info.fullImpulse_SinceIntegration = impulse;
    info.frictionImpulse_SinceIntegration *= settings.frictionWarmstartingRatio;
    info.ApplyImpulse_Normal(impulse, motion0, motion1);
    info.ApplyImpulse_Tangent(info.frictionImpulse_SinceIntegration, motion0, motion1);
    info.sumVelImpulses_InFrame += impulse;
    info.sumFrictionImpulses_InFrame += info.frictionImpulse_SinceIntegration;
    info.sumFullImpulses_InFrame += impulse;
}

// Moves overlapping shapes apart by changing their positions instead of their velocities. The arithmetic is
// that of SolveOneCollision_AnyShape, with the (negative) distance in place of velError and posTau in place
// of damping.
void PostProjectOneCollision_AnyShape(const CollisionInfo& info, Motion& motion0, Motion& motion1) {
    const ContactSolverSettings& settings = *info.contactSolverSettings;
    const float depth = std::max(info.distance, -settings.maxPositionCorrection);
    info.ApplyPositionCorrection_Normal(-(depth * info.virtualMass * settings.posTau), motion0, motion1);
}

}  // namespace Kelo::Physics::Solver
