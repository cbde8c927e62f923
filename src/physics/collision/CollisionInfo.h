#pragma once

#include <algorithm>

#include "physics/bodies/Motion.h"
#include "physics/bodies/ShapeHandle.h"
#include "physics/collision/CollisionCache.h"

namespace Kelo::Physics {
struct ContactSolverSettings;
struct SolverSettings;
}  // namespace Kelo::Physics

namespace KeloPhysics {

// What the two shapes of a contact belong to.
enum class EntityTypes : uint8_t { Invalid, BodyBody, BodyEdge, BodyNode, EdgeEdge, EdgeNode, NodeNode };

// The routine that made a contact; only the viewers want to know.
enum class CollisionType : uint8_t {
    Invalid,
    TwoPolygons,
    PolygonSegment,
    PolygonCircle,
    TwoSegments,
    SegmentCircle,
    TwoCircles,
};

// One contact point as the solver works on it. With n the normal, t the normal turned by +90 degrees, r the
// way from a motion's centre to its contact point and p the turned r, everything is linear in what the
// motions do:
//
//   distance = distanceOffset + n (com1 - com0) + (n p1) angle1 - (n p0) angle0
//   1 / virtualMass = invMass0 + invMass1 + invInertia0 (n p0)^2 + invInertia1 (n p1)^2
//
// What the solver's loops touch fills the first two cache lines.
struct CollisionInfo {
    using Motion = Kelo::Physics::Solver::Motion;
    using SolverNode = Kelo::Physics::Solver::SolverNode;

    const Kelo::Physics::ContactSolverSettings* contactSolverSettings = nullptr;
    Vec2 normal;                              // from shape 0 to shape 1
    float deltaAngle0ToDeltaDistance = 0.0f;  // n p0, and so on
    float deltaAngle1ToDeltaDistance = 0.0f;
    float deltaAngle0ToDeltaDistance_Tangent = 0.0f;
    float deltaAngle1ToDeltaDistance_Tangent = 0.0f;
    float distance = 0.0f;  // between the surfaces, negative when they overlap
    float minDistanceInFrame = 0.0f;
    float referencePenetrationDistance = 0.0f;  // the depth that is accepted in this step
    float distanceOffset = 0.0f;
    float friction = 0.0f;
    float tmpRelativeSurfaceVelocity = 0.0f;  // along the tangent, per integration
    float virtualMass = 0.0f;
    float virtualMassTangent = 0.0f;

    float sumVelImpulses_InFrame = 0.0f;
    float sumFullImpulses_InFrame = 0.0f;
    float sumFrictionImpulses_InFrame = 0.0f;
    float velImpulse_SinceIntegration = 0.0f;  // these three are warm-started
    float fullImpulse_SinceIntegration = 0.0f;
    float frictionImpulse_SinceIntegration = 0.0f;
    float sumVelImpulses_PrevFrame = 0.0f;
    float sumFullImpulses_PrevFrame = 0.0f;
    float lastVelError_forImpulseEstimation = 0.0f;
    float lastPosError_forImpulseEstimation = 0.0f;
    float maxContactPointDistance_experiment = 0.0f;  // the contact acts once it has come as close
    float oneLess_highSpeedFactor = 0.0f;             // below 1 while a fast body meets a light road piece
    float invMass0_scale = 1.0f;
    float invMass1_scale = 1.0f;
    int16_t motionIdx0 = 0;  // in the motions, or in the nodes for a node's shape
    int16_t motionIdx1 = 0;
    EntityTypes entityTypes = EntityTypes::Invalid;
    bool doFriction = false;
    bool hasSecondPoint = false;  // the next record is the other point of this pair
    uint8_t featureIdxInCache = 0;

    float sumFrictionImpulses_PrevFrame = 0.0f;
    // Of a contact that has just begun, to tell how fast the bodies meet.
    float initialSqrVel = 0.0f;
    float initialSqrVel_secondBody = 0.0f;
    Vec2 contactPoint0;  // on the surface of each shape
    Vec2 contactPoint1;
    int32_t cacheIndex = 0;
    int32_t collisionEventIdx = -1;
    int32_t collisionEventPointIdx = 0;
    int16_t shapeHandleIdx0 = -1;
    int16_t shapeHandleIdx1 = -1;
    bool isDynamicRoad = false;  // shape 1 is a bridge piece that can move
    bool isDynamicRoadVsDynamicRigidbody = false;
    bool isReversed = false;  // shape 0 has the larger index
    CollisionType debug_type = CollisionType::Invalid;
    Kelo::Physics::CollisionCache cacheValue;  // the memory of the pair, as this point found it

    int16_t nodeIdx0() const { return motionIdx0; }
    int16_t nodeIdx1() const { return motionIdx1; }
    Vec2 tangent() const { return normal.rotated90(); }
    Kelo::Physics::ContactPointCache& pointCache() { return cacheValue.GetPointCache(featureIdxInCache); }

    // While a contact is made, in this order.
    void MaybeFirstTimeInit();
    void MaybeOnlyUpdateReferenceDepth(float penetrationCorrectionPerFrame, float frameDeltaTime);
    void CalcFriction(const Shape& shape0, const Shape& shape1, float deltaTimeForVelocity);
    void ResetImpulses();
    // The linear form above, from the state of the two motions for which the contact was found.
    void CacheValues(const Motion& motion0, const Motion& motion1);
    // The same, with the motions as heavy as the mass scales make them.
    void CacheValues_MassChanger(Motion motion0, Motion motion1);
    // A copy of the shape's motion, or a moment's motion made from its node. Tells the record where it
    // stands.
    static Motion MotionOf(const Kelo::Physics::ShapeHandle& shapeHandle, const SolverNode* nodes,
                           const Motion* motions, float nodeToMotionVelocityMultiplier, int16_t& motionIdx);

    // How fast the surfaces part, and how fast they slide.
    float GetPointVelocityAtLocalContactPoints_Normal(const Motion& motion0, const Motion& motion1) const {
        return Dot(normal, motion1.linVel) + motion1.angVel * deltaAngle1ToDeltaDistance -
               (Dot(normal, motion0.linVel) + motion0.angVel * deltaAngle0ToDeltaDistance);
    }
    float GetPointVelocityAtLocalContactPoints_Tangent(const Motion& motion0, const Motion& motion1) const {
        return Dot(tangent(), motion1.linVel) + motion1.angVel * deltaAngle1ToDeltaDistance_Tangent -
               (Dot(tangent(), motion0.linVel) + motion0.angVel * deltaAngle0ToDeltaDistance_Tangent);
    }
    Vec2 GetPointVelocityAtLocalContactPoints_Combined(const Motion& motion0, const Motion& motion1) const {
        return normal * GetPointVelocityAtLocalContactPoints_Normal(motion0, motion1) +
               tangent() * GetPointVelocityAtLocalContactPoints_Tangent(motion0, motion1);
    }

    // A positive impulse pushes the shapes apart.
    void ApplyImpulse_Normal(float impulse, Motion& motion0, Motion& motion1) const {
        const float impulse0 = impulse * invMass0_scale;
        const float impulse1 = impulse * invMass1_scale;
        motion0.linVel -= normal * (impulse0 * motion0.invMass);
        motion0.angVel -= deltaAngle0ToDeltaDistance * impulse0 * motion0.invInertia;
        motion1.linVel += normal * (impulse1 * motion1.invMass);
        motion1.angVel += deltaAngle1ToDeltaDistance * impulse1 * motion1.invInertia;
    }
    void ApplyImpulse_Tangent(float impulse, Motion& motion0, Motion& motion1) const {
        const float impulse0 = impulse * invMass0_scale;
        const float impulse1 = impulse * invMass1_scale;
        motion0.linVel -= tangent() * (impulse0 * motion0.invMass);
        motion0.angVel -= deltaAngle0ToDeltaDistance_Tangent * impulse0 * motion0.invInertia;
        motion1.linVel += tangent() * (impulse1 * motion1.invMass);
        motion1.angVel += deltaAngle1ToDeltaDistance_Tangent * impulse1 * motion1.invInertia;
    }
    void ApplyPositionCorrection_Normal(float posImpulse, Motion& motion0, Motion& motion1) const {
        const float impulse0 = posImpulse * invMass0_scale;
        const float impulse1 = posImpulse * invMass1_scale;
        motion0.com -= normal * (impulse0 * motion0.invMass);
        motion0.angle -= deltaAngle0ToDeltaDistance * impulse0 * motion0.invInertia;
        motion1.com += normal * (impulse1 * motion1.invMass);
        motion1.angle += deltaAngle1ToDeltaDistance * impulse1 * motion1.invInertia;
    }

    // The distance that the motions have reached since the contact was found. A node has no angle.
    void RecalculateDistanceRB(const Motion* motions) {
        distance = DistanceAt(motions[motionIdx0], motions[motionIdx1]);
    }
    void RecalculateDistanceRB_Node1(const Motion* motions, const SolverNode* nodes) {
        const Motion& motion0 = motions[motionIdx0];
        distance = distanceOffset + (Dot(normal, nodes[motionIdx1].pos - motion0.com) -
                                     deltaAngle0ToDeltaDistance * motion0.angle);
    }
    void RecalculateDistanceRB_Node0_Node1(const SolverNode* nodes) {
        distance = distanceOffset + Dot(normal, nodes[motionIdx1].pos - nodes[motionIdx0].pos);
    }
    float DistanceAt(const Motion& motion0, const Motion& motion1) const {
        return distanceOffset + LinearDistance(motion0, motion1);
    }

    // The reference depth is set when the point first acts, forgotten when it no longer does.
    void MaybeOnlyInitReferenceDepth();
    void ResetReferenceDepth() {
        pointCache().referencePenetrationDistance = Kelo::Physics::ContactPointCache::UnknownDepth;
    }
    // Accepts at least this overlap (negative) at one of the pair's points.
    void ModifyReferenceDepth(int featureIdxOverride, float delta) {
        float& depth = cacheValue.GetPointCache(featureIdxOverride).referencePenetrationDistance;
        depth = std::min(depth, delta);
    }
    void ZeroWarmstartingImpulses() {
        velImpulse_SinceIntegration = fullImpulse_SinceIntegration = frictionImpulse_SinceIntegration = 0.0f;
    }

    // Queues debug lines: the way from surface to surface, and the contact's plane at one of them. What was
    // rejected is red.
    void DrawNormalAndDistance(bool isRejected, bool useContactPoint1) const;

  private:
    float LinearDistance(const Motion& motion0, const Motion& motion1) const {
        return Dot(normal, motion1.com - motion0.com) + deltaAngle1ToDeltaDistance * motion1.angle -
               deltaAngle0ToDeltaDistance * motion0.angle;
    }
    void CalcVirtualMass(const Motion& motion0, const Motion& motion1);
};
static_assert(sizeof(CollisionInfo) == 256);

}  // namespace KeloPhysics
