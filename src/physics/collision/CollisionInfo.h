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

// One contact point as the solver works on it. Nothing turns far within a step, so the distance between the
// two surfaces is taken as linear in how their motions have moved since the contact was found:
//
//     distance = distanceOffset + normal * (com1 - com0)
//                + deltaAngle1ToDeltaDistance * angle1 - deltaAngle0ToDeltaDistance * angle0
//
// deltaAngle0ToDeltaDistance and deltaAngle1ToDeltaDistance say how far a contact point moves along the
// normal for each radian that its motion turns. In one integration, the distance changes by the same sum with
// velocities in place of positions. An impulse along the normal raises this change by impulse / virtualMass,
// because it moves and turns both motions:
//
//     1 / virtualMass = invMass0 + invInertia0 * deltaAngle0ToDeltaDistance^2
//                       + invMass1 + invInertia1 * deltaAngle1ToDeltaDistance^2
//
// The fields named Tangent are the same for sliding along the tangent, which is the normal turned by 90
// degrees.
//
// Apart from `cacheValue`, the solver's loops only touch the fields in the first two cache lines, down to
// featureIdxInCache. In the names of the fields, a frame is a physics step.
struct CollisionInfo {
    using Motion = Kelo::Physics::Solver::Motion;
    using SolverNode = Kelo::Physics::Solver::SolverNode;

    const Kelo::Physics::ContactSolverSettings* contactSolverSettings = nullptr;
    Vec2 normal;  // from shape 0 to shape 1, of length 1
    float deltaAngle0ToDeltaDistance = 0.0f;
    float deltaAngle1ToDeltaDistance = 0.0f;
    float deltaAngle0ToDeltaDistance_Tangent = 0.0f;
    float deltaAngle1ToDeltaDistance_Tangent = 0.0f;
    float distance = 0.0f;                      // between the surfaces, negative when they overlap
    float minDistanceInFrame = 0.0f;            // the smallest so far in this step
    float referencePenetrationDistance = 0.0f;  // the overlap that is accepted, as a negative distance
    float distanceOffset = 0.0f;
    float friction = 0.0f;
    float tmpRelativeSurfaceVelocity = 0.0f;  // how far conveyor belts should slide in one integration
    float virtualMass = 0.0f;
    float virtualMassTangent = 0.0f;

    // Impulses are summed over this step, over the last one, and since the last integration, for a warm
    // start. "Full" ones act along the normal, and "Vel" is the part of them that corrected a velocity error.
    float sumVelImpulses_InFrame = 0.0f;
    float sumFullImpulses_InFrame = 0.0f;
    float sumFrictionImpulses_InFrame = 0.0f;
    float velImpulse_SinceIntegration = 0.0f;
    float fullImpulse_SinceIntegration = 0.0f;
    float frictionImpulse_SinceIntegration = 0.0f;
    float sumVelImpulses_PrevFrame = 0.0f;
    float sumFullImpulses_PrevFrame = 0.0f;
    // How fast the surfaces parted at the last solve (below 0 if they closed in), and the gap that was left.
    // Only set for surfaces that were still apart; see ComputeVelError.
    float lastVelError_forImpulseEstimation = 0.0f;
    float lastPosError_forImpulseEstimation = 0.0f;
    float maxContactPointDistance_experiment = 0.0f;  // the contact acts once the surfaces are this near
    // Below 1, a loose road piece counts as lighter than it is, see
    // ContactSolverSettings::highSpeedBlendRange.
    float oneLess_highSpeedFactor = 0.0f;
    float invMass0_scale = 1.0f;  // factors on the inverse masses of both motions, for the same reason
    float invMass1_scale = 1.0f;
    int16_t motionIdx0 = 0;  // index among the solver's motions, or among its nodes if the shape is a node's
    int16_t motionIdx1 = 0;
    EntityTypes entityTypes = EntityTypes::Invalid;
    bool doFriction = false;
    bool hasSecondPoint = false;  // the next record is the other point of this pair
    uint8_t featureIdxInCache = 0;

    float sumFrictionImpulses_PrevFrame = 0.0f;
    // Squared speeds (metres per integration) when the contact was new: of motion 1 relative to motion 0, and
    // of motion 1 alone.
    float initialSqrVel = 0.0f;
    float initialSqrVel_secondBody = 0.0f;
    Vec2 contactPoint0;  // where the surface of shape 0 is nearest to shape 1, in the world
    Vec2 contactPoint1;  // where the surface of shape 1 is nearest to shape 0, in the world
    int32_t cacheIndex = 0;
    int32_t collisionEventIdx = -1;
    int32_t collisionEventPointIdx = 0;
    int16_t shapeHandleIdx0 = -1;
    int16_t shapeHandleIdx1 = -1;
    bool isDynamicRoad = false;                    // shape 1 is a bridge piece that can move
    bool isDynamicRoadVsDynamicRigidbody = false;  // and shape 0 can move, too
    bool isReversed = false;  // shape 0 has the larger index; in the pair's key it is the second
    CollisionType debug_type = CollisionType::Invalid;
    Kelo::Physics::CollisionCache cacheValue;  // the contact's own copy of what the pair remembers

    int16_t nodeIdx0() const { return motionIdx0; }
    int16_t nodeIdx1() const { return motionIdx1; }
    Vec2 tangent() const { return normal.rotated90(); }
    Kelo::Physics::ContactPointCache& pointCache() { return cacheValue.GetPointCache(featureIdxInCache); }

    // Called in this order while a contact is made.
    void MaybeFirstTimeInit();
    void MaybeOnlyUpdateReferenceDepth(float penetrationCorrectionPerFrame, float frameDeltaTime);
    void CalcFriction(const Shape& shape0, const Shape& shape1, float deltaTimeForVelocity);
    void ResetImpulses();
    // Works out the factors in the two formulas above. The motions have to be those for which the contact was
    // found.
    void CacheValues(const Motion& motion0, const Motion& motion1);
    // Does the same with the inverse masses multiplied by invMass0_scale and invMass1_scale.
    void CacheValues_MassChanger(Motion motion0, Motion motion1);
    // The motion of the shape's owner, or a temporary one for a node. `motionIdx` becomes the index of the
    // motion, or of the node.
    static Motion MotionOf(const Kelo::Physics::ShapeHandle& shapeHandle, const SolverNode* nodes,
                           const Motion* motions, float nodeToMotionVelocityMultiplier, int16_t& motionIdx);

    // How fast the surfaces part along the normal, and how fast they slide along the tangent, in metres per
    // integration.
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

    // Set `distance` to what the formula above gives for the current motions. A node cannot turn, so its
    // terms have no angle.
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

    // MaybeOnlyInitReferenceDepth accepts the overlap that there is when the point first acts.
    // ResetReferenceDepth forgets it when the point no longer acts.
    void MaybeOnlyInitReferenceDepth();
    void ResetReferenceDepth() {
        pointCache().referencePenetrationDistance = Kelo::Physics::ContactPointCache::UnknownDepth;
    }
    // Accepts at least this overlap, given as a negative distance, at one of the pair's points.
    void ModifyReferenceDepth(int featureIdxOverride, float delta) {
        float& depth = cacheValue.GetPointCache(featureIdxOverride).referencePenetrationDistance;
        depth = std::min(depth, delta);
    }
    void ZeroWarmstartingImpulses() {
        velImpulse_SinceIntegration = fullImpulse_SinceIntegration = frictionImpulse_SinceIntegration = 0.0f;
    }

    // For a developer: draws the line from surface to surface, and the plane of the contact at one of them.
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
