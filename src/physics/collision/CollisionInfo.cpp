#include "physics/collision/CollisionInfo.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "physics/math/GlDrawer.h"
#include "physics/solver/ContactSolverSettings.h"

namespace KeloPhysics {

using Kelo::Physics::ContactPointCache;
using Kelo::Physics::ContactSolverSettings;
using Kelo::Physics::ShapeHandle;

// A loose road piece that flies into a body counts as lighter than it is: the faster, the lighter. This
// function sets the factor for a new contact. While the two touch, MaybeOnlyUpdateReferenceDepth raises the
// factor to 1 again. Only pairs for which HighFrequencyCollision has called CacheValues know their speeds by
// now; for all others, the factor begins at 1. It never becomes 0, which stands for a new pair.
void CollisionInfo::MaybeFirstTimeInit() {
    float& factor = cacheValue.oneLess_highSpeedFactor;
    if (factor == 0.0f) {
        factor = 1.0f;
        if (isDynamicRoadVsDynamicRigidbody) {
            const ContactSolverSettings& settings = *contactSolverSettings;
            const float speed = std::sqrt(std::min(initialSqrVel, initialSqrVel_secondBody));
            const float low = settings.highSpeedBlendRange.x * settings.deltaTimeForVelocity;
            const float high = settings.highSpeedBlendRange.y * settings.deltaTimeForVelocity;
            factor -= engine::Clamp((speed - low) / (high - low), 0.0f, 0.999999f);
        }
    }
    oneLess_highSpeedFactor = factor;
}

// The accepted overlap shrinks by `penetrationCorrectionPerFrame` in each step, and is never deeper than the
// shapes still overlap.
void CollisionInfo::MaybeOnlyUpdateReferenceDepth(float penetrationCorrectionPerFrame, float frameDeltaTime) {
    float& factor = cacheValue.oneLess_highSpeedFactor;
    if (featureIdxInCache == 0)
        factor = std::min(factor + frameDeltaTime / contactSolverSettings->highSpeedBlendDuration, 1.0f);

    ContactPointCache& cache = pointCache();
    if (cache.depthInitialized()) {
        const float corrected = cache.referencePenetrationDistance + penetrationCorrectionPerFrame;
        cache.referencePenetrationDistance = std::min(std::max(corrected, distance), 0.0f);
    }
    referencePenetrationDistance = cache.referencePenetrationDistance;
    oneLess_highSpeedFactor = factor;
}

// Friction depends on both surfaces: sqrt(friction0 * friction1). Their bounciness is ignored, because
// contacts never bounce.
void CollisionInfo::CalcFriction(const Shape& shape0, const Shape& shape1, float deltaTimeForVelocity) {
    friction = std::sqrt(shape0.friction * shape1.friction);
    tmpRelativeSurfaceVelocity =
        (shape0.tmpSurfaceVelocity + shape1.tmpSurfaceVelocity) * deltaTimeForVelocity;
}

void CollisionInfo::ResetImpulses() {
    const ContactPointCache& cache = pointCache();
    sumVelImpulses_PrevFrame = cache.sumVelImpulses_PrevFrame;
    sumFullImpulses_PrevFrame = cache.sumFullImpulses_PrevFrame;
    sumFrictionImpulses_PrevFrame = cache.sumFrictionImpulses_PrevFrame;
    if (!contactSolverSettings->useContactWarmstarting) return;
    velImpulse_SinceIntegration = cache.velImpulse_SinceIntegration;
    fullImpulse_SinceIntegration = cache.fullImpulse_SinceIntegration;
    frictionImpulse_SinceIntegration = cache.frictionImpulse_SinceIntegration;
}

CollisionInfo::Motion CollisionInfo::MotionOf(const ShapeHandle& shapeHandle, const SolverNode* nodes,
                                              const Motion* motions, float nodeToMotionVelocityMultiplier,
                                              int16_t& motionIdx) {
    if (shapeHandle.motionIdx >= 0) {
        motionIdx = shapeHandle.motionIdx;
        return motions[motionIdx];
    }
    ASSERT(shapeHandle.nodeIdx >= 0);
    motionIdx = shapeHandle.nodeIdx;
    return Motion::ComputeFromNode(nodes[motionIdx], nodeToMotionVelocityMultiplier);
}

void CollisionInfo::CacheValues(const Motion& motion0, const Motion& motion1) {
    const Vec2 turnedArm0 = (contactPoint0 - motion0.com).rotated90();
    const Vec2 turnedArm1 = (contactPoint1 - motion1.com).rotated90();
    deltaAngle0ToDeltaDistance = Dot(normal, turnedArm0);
    deltaAngle1ToDeltaDistance = Dot(normal, turnedArm1);
    deltaAngle0ToDeltaDistance_Tangent = Dot(tangent(), turnedArm0);
    deltaAngle1ToDeltaDistance_Tangent = Dot(tangent(), turnedArm1);
    distanceOffset = distance - LinearDistance(motion0, motion1);
    CalcVirtualMass(motion0, motion1);

    if (cacheValue.oneLess_highSpeedFactor != 0.0f) return;
    initialSqrVel = DistanceSqr(motion0.linVel, motion1.linVel);
    initialSqrVel_secondBody = motion1.linVel.sqrMagnitude();
    isDynamicRoadVsDynamicRigidbody = isDynamicRoad && motion0.CanMove() && motion1.CanMove();
}

void CollisionInfo::CacheValues_MassChanger(Motion motion0, Motion motion1) {
    motion0.invMass *= invMass0_scale;
    motion0.invInertia *= invMass0_scale;
    motion1.invMass *= invMass1_scale;
    motion1.invInertia *= invMass1_scale;
    CacheValues(motion0, motion1);
}

void CollisionInfo::CalcVirtualMass(const Motion& motion0, const Motion& motion1) {
    const float invMass = motion0.invMass + motion1.invMass;
    if (invMass == 0.0f && motion0.invInertia != 0.0f) {
        // Shape 0 is a road piece that hangs on a fixed joint and can only turn. Its contacts with another
        // such piece, or with a fixed piece or joint, are ignored. Against a body, the road piece would be
        // shape 1.
        virtualMass = virtualMassTangent = 0.0f;
        static int numWarnings = 0;
        if (numWarnings < 10) engine::LogWarning("Segments at angle in collision.");
        ++numWarnings;
        return;
    }
    const auto massAgainst = [&](float arm0, float arm1) {
        const float inverse = invMass + motion0.invInertia * arm0 * arm0 + motion1.invInertia * arm1 * arm1;
        return inverse > Zv::Mathf::Epsilon2 ? 1.0f / inverse : 0.0f;
    };
    virtualMass = massAgainst(deltaAngle0ToDeltaDistance, deltaAngle1ToDeltaDistance);
    virtualMassTangent = massAgainst(deltaAngle0ToDeltaDistance_Tangent, deltaAngle1ToDeltaDistance_Tangent);
}

void CollisionInfo::MaybeOnlyInitReferenceDepth() {
    ContactPointCache& cache = pointCache();
    if (!cache.depthInitialized())
        cache.referencePenetrationDistance =
            engine::Clamp(distance, -contactSolverSettings->maxReferencePenetration, 0.0f);
    referencePenetrationDistance = cache.referencePenetrationDistance;
}

void CollisionInfo::DrawNormalAndDistance(bool isRejected, bool useContactPoint1) const {
    using engine::Vector3;
    using Viewers::GlDrawer;
    GlDrawer::SetColor(isRejected ? engine::Color(1.0f, 0.0f, 0.0f) : engine::Color(1.0f, 0.92f, 0.016f));
    GlDrawer::DrawLine(Vector3(contactPoint0), Vector3(contactPoint1));
    const Vec2 middle = useContactPoint1 ? contactPoint1 : contactPoint0;
    GlDrawer::DrawLine(Vector3(middle - tangent() * 0.5f), Vector3(middle + tangent() * 0.5f));
}

}  // namespace KeloPhysics
