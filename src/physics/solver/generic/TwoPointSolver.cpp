#include "physics/solver/generic/TwoPointSolver.h"

#include <cmath>
#include <optional>

#include "engine/core/Assert.h"
#include "engine/math/Numbers.h"
#include "foundation/Mathf.h"
#include "physics/collision/CollisionInfo.h"
#include "physics/solver/ContactImpulse.h"
#include "physics/solver/ContactSolverSettings.h"

namespace Kelo::Physics::Solver {

using KeloPhysics::CollisionInfo;

namespace {

struct Mtx22 {
    float m00, m01, m10, m11;

    Vec2 operator*(Vec2 v) const { return {m00 * v.x + m01 * v.y, m10 * v.x + m11 * v.y}; }
};

// Solves friction once for both points. It acts between them, nearer to the point that was pressed harder in
// the last step, and each point then gets its share of the result. `center` is a copy of the point that is
// closer to touching. Where the two points face different ways, friction acts there alone, and neither point
// remembers its impulse.
void SolveCentralFriction(CollisionInfo& info0, CollisionInfo& info1, Motion& motion0, Motion& motion1) {
    const bool isFirstCloser = info0.cacheValue.closestFeatureIdx == 0;
    CollisionInfo center = isFirstCloser ? info0 : info1;
    const CollisionInfo& other = isFirstCloser ? info1 : info0;
    if (!center.doFriction || !center.contactSolverSettings->enableFriction) return;
    if (Dot(center.normal, other.normal) < 0.866f) {  // they face more than 30 degrees apart
        SolveOneCollision_Friction(center, motion0, motion1);
        return;
    }

    const float ratioOfOther =
        other.sumVelImpulses_PrevFrame /
        (other.sumVelImpulses_PrevFrame + center.sumVelImpulses_PrevFrame + Zv::Mathf::MinDenominator);
    const auto blend = [&](float CollisionInfo::*field) {
        center.*field = engine::Lerp(center.*field, other.*field, ratioOfOther);
    };
    blend(&CollisionInfo::deltaAngle0ToDeltaDistance_Tangent);
    blend(&CollisionInfo::deltaAngle1ToDeltaDistance_Tangent);
    blend(&CollisionInfo::virtualMassTangent);
    center.sumVelImpulses_InFrame += other.sumVelImpulses_InFrame;
    center.sumFrictionImpulses_InFrame += other.sumFrictionImpulses_InFrame;
    center.sumFullImpulses_InFrame += other.sumFullImpulses_InFrame;
    center.sumVelImpulses_PrevFrame += other.sumVelImpulses_PrevFrame;
    SolveOneCollision_Friction(center, motion0, motion1);

    const float ratio0 = isFirstCloser ? 1.0f - ratioOfOther : ratioOfOther;
    const auto takePart = [&](CollisionInfo& info, float ratio) {
        info.sumFrictionImpulses_InFrame = ratio * center.sumFrictionImpulses_InFrame;
        info.frictionImpulse_SinceIntegration = ratio * center.frictionImpulse_SinceIntegration;
    };
    takePart(info0, ratio0);
    takePart(info1, 1.0f - ratio0);
}

void SolveFriction(CollisionInfo& info0, CollisionInfo& info1, Motion& motion0, Motion& motion1) {
    const ContactSolverSettings& settings = *info0.contactSolverSettings;
    if (settings.useCentralFriction) {
        SolveCentralFriction(info0, info1, motion0, motion1);
        return;
    }
    if (!settings.enableFriction) return;
    if (info0.doFriction) SolveOneCollision_Friction(info0, motion0, motion1);
    if (info1.doFriction) SolveOneCollision_Friction(info1, motion0, motion1);
}

// The closing velocity that is to be stopped. An overlap that is to be undone counts as a part of it, in the
// ratio tau / damping that both have when a point is solved alone.
float ErrorOf(CollisionInfo& info, const Motion& motion0, const Motion& motion1) {
    const ContactSolverSettings& settings = *info.contactSolverSettings;
    const float error = ComputeVelError(info, motion0, motion1);
    if (IsSeparated(info) || !settings.legacy_convertPosErrorToVelError) return error;
    ASSERT(settings.damping > 0.0f);
    return error + ComputePosError(info) * settings.tau / settings.damping;
}

// The matrix K: an impulse of 1 at point j raises the velocity with which the surfaces part at point i by
// K_ij.
Mtx22 ResponseOf(const CollisionInfo& info0, const CollisionInfo& info1, const Motion& motion0,
                 const Motion& motion1) {
    const float invMass = motion0.invMass + motion1.invMass;
    const auto response = [&](const CollisionInfo& a, const CollisionInfo& b, float alignment) {
        return invMass * alignment +
               motion1.invInertia * a.deltaAngle1ToDeltaDistance * b.deltaAngle1ToDeltaDistance +
               motion0.invInertia * a.deltaAngle0ToDeltaDistance * b.deltaAngle0ToDeltaDistance;
    };
    const float mixed = response(info0, info1, Dot(info0.normal, info1.normal));
    return {response(info0, info0, 1.0f), mixed, mixed, response(info1, info1, 1.0f)};
}

// Finds the impulses x of both points for which the velocities end as K x + r. Contacts only push and never
// close in, so x >= 0 and K x + r >= 0, and a point whose surfaces part by themselves pushes no more: one of
// its two numbers is 0. That leaves four cases to try: no point pushes, both do, or only one.
std::optional<Vec2> FindImpulses(const Mtx22& K, Vec2 r) {
    if (r.x >= 0.0f && r.y >= 0.0f) return Vec2::zero;

    const float determinant = K.m00 * K.m11 - K.m01 * K.m10;
    if (std::fabs(determinant) >= 1e-4f) {  // otherwise the points nearly coincide, and K has no inverse
        const Vec2 both((K.m11 * -r.x + K.m01 * r.y) / determinant,
                        (K.m00 * -r.y - K.m10 * -r.x) / determinant);
        if (both.x >= 0.0f && both.y >= 0.0f) return both;
    }
    const float onlyFirst = -r.x / K.m00;
    if (onlyFirst >= 0.0f && r.y + K.m10 * onlyFirst >= 0.0f) return Vec2(onlyFirst, 0.0f);
    const float onlySecond = -r.y / K.m11;
    if (onlySecond >= 0.0f && r.x + K.m01 * onlySecond >= 0.0f) return Vec2(0.0f, onlySecond);
    return std::nullopt;
}

void AddImpulse(CollisionInfo& info, float impulse, Motion& motion0, Motion& motion1) {
    info.ApplyImpulse_Normal(impulse, motion0, motion1);
    info.sumVelImpulses_InFrame += impulse;
    info.sumFullImpulses_InFrame += impulse;
    info.velImpulse_SinceIntegration += impulse;
    info.fullImpulse_SinceIntegration += impulse;
}

}  // namespace

bool SolveTwoCollisions_AnyShape(CollisionInfo& info0, CollisionInfo& info1, Motion& motion0,
                                 Motion& motion1) {
    ASSERT(info0.motionIdx0 == info1.motionIdx0 && info0.motionIdx1 == info1.motionIdx1);
    SolveFriction(info0, info1, motion0, motion1);

    const float error0 = ErrorOf(info0, motion0, motion1);
    const float error1 = ErrorOf(info1, motion0, motion1);
    const Mtx22 K = ResponseOf(info0, info1, motion0, motion1);
    const Vec2 applied = info0.contactSolverSettings->trackContactImpulseThroughFrame
                             ? Vec2(info0.sumVelImpulses_InFrame, info1.sumVelImpulses_InFrame)
                             : Vec2::zero;
    // The impulses count from the start of the step. So r is the error as if none had been applied yet.
    const std::optional<Vec2> impulses = FindImpulses(K, Vec2(error0, error1) + K * -applied);
    if (!impulses) return false;

    AddImpulse(info0, impulses->x - applied.x, motion0, motion1);
    AddImpulse(info1, impulses->y - applied.y, motion0, motion1);
    return true;
}

}  // namespace Kelo::Physics::Solver
