#include "physics/collision/CollidePolygon.h"

#include <algorithm>

#include "engine/core/Assert.h"
#include "physics/math/shapes/PolygonIntersection.h"

namespace KeloPhysics::CollidePolygon {

namespace {

using namespace Kelo::Collide;
using Kelo::Physics::CollisionCache;

void SetContact(CollisionInfo& info, const ClosestPointProcess& closest, const HandlerInput& input) {
    info.normal = input.wTa.rotation * closest.normalInLocalA;
    info.contactPoint0 = input.wTa * closest.pointInLocalA;
    info.contactPoint1 = input.wTb * closest.pointInLocalB;
    info.distance = closest.distance;
}

// What has become of a feature that the pair remembers.
struct FeatureState {
    float distance;
    bool isFacing;  // its normal still points about the way in which the shapes would part

    // A feature that is deeper than the closest one isn't where the shapes would part any more.
    bool IsValid(float closestDistance, float tolerance) const {
        return isFacing && distance >= closestDistance - Zv::Mathf::Epsilon && distance <= tolerance;
    }
};

FeatureState EvaluateFeature(Feature feature, const PolygonCollisionProcess& process,
                             const ClosestPointProcess& closest) {
    if (feature == closest.feature) return {closest.distance, true};
    Vec2 normal;
    const float distance = PolygonIntersection::CalcFeatureDistance(feature, process, normal);
    const Vec2 direction = PolygonIntersection::FeatureNormal_NotNormalized(feature, process);
    return {distance, Dot(direction, closest.normalInLocalA) >= 0.0f && Dot(direction, normal) >= 0.0f};
}

void SetPoint0(CollisionCache& cache, Feature feature) {
    cache.numContactPoints = std::max<uint8_t>(cache.numContactPoints, 1);
    cache.feature0 = feature;
    cache.pointCache0.Reset();
}

void SetPoint1(CollisionCache& cache, Feature feature) {
    cache.numContactPoints = 2;
    cache.feature1 = feature;
    cache.pointCache1.Reset();
}

void DropPoint0(CollisionCache& cache) {
    cache.numContactPoints = 0;
    cache.feature0 = Feature::invalid;
    cache.pointCache0.Reset();
}

void DropPoint1(CollisionCache& cache) {
    cache.numContactPoints = 1;
    cache.feature1 = Feature::invalid;
    cache.pointCache1.Reset();
}

void UpdateOnePoint(CollisionCache& cache, const FeatureState& state, const ClosestPointProcess& closest,
                    const HandlerInput& input) {
    const bool isNewPointClose = closest.distance <= input.maxDistForNewPoint;
    const bool isValid = state.IsValid(closest.distance, input.collisionTolerance);
    if (closest.feature == cache.feature0) {
        if (!isValid) DropPoint0(cache);
    } else if (isValid) {
        if (isNewPointClose) SetPoint1(cache, closest.feature);
    } else if (isNewPointClose) {
        SetPoint0(cache, closest.feature);
    } else {
        DropPoint0(cache);
    }
}

// For a pair that remembers two contact points. A new feature that is nearer than both takes the place of the
// one that faces the other shape no longer, or that is farther away. Points that have come apart are dropped.
void UpdateTwoPoints(CollisionCache& cache, FeatureState state0, FeatureState state1,
                     const ClosestPointProcess& closest, const HandlerInput& input) {
    const bool isKnown = closest.feature == cache.feature0 || closest.feature == cache.feature1;
    if (!isKnown && closest.distance < std::min(state0.distance, state1.distance) &&
        closest.distance < input.maxDistForNewPoint) {
        const FeatureState newState{closest.distance, true};
        if (!state1.isFacing || (state0.distance <= state1.distance && state0.isFacing)) {
            SetPoint1(cache, closest.feature);
            state1 = newState;
        } else {
            SetPoint0(cache, closest.feature);
            state0 = newState;
        }
    }

    const bool isValid0 = state0.IsValid(closest.distance, input.collisionTolerance);
    const bool isValid1 = state1.IsValid(closest.distance, input.collisionTolerance);
    if (isValid0 && isValid1) return;
    if (!isValid0) {
        cache.feature0 = cache.feature1;
        cache.pointCache0 = cache.pointCache1;
    }
    DropPoint1(cache);
    if (!isValid0 && !isValid1) DropPoint0(cache);
}

// Decides which features the pair remembers from now on. The closest feature is added if it is new and close
// enough. If the pair has two already, the new one replaces the farther one. Features that have parted or no
// longer face the other shape are dropped.
void UpdateManifold(CollisionCache& cache, const PolygonCollisionProcess& process,
                    const ClosestPointProcess& closest, const HandlerInput& input) {
    if (cache.numContactPoints == 0) {
        if (closest.distance <= input.maxDistForNewPoint) SetPoint0(cache, closest.feature);
        return;
    }
    const FeatureState state0 = EvaluateFeature(cache.feature0, process, closest);
    if (cache.numContactPoints == 1) {
        UpdateOnePoint(cache, state0, closest, input);
    } else {
        UpdateTwoPoints(cache, state0, EvaluateFeature(cache.feature1, process, closest), closest, input);
    }
}

// Makes a contact record for each remembered feature. When this is called, the first record holds the contact
// at the closest feature.
void BuildDoublePoints(const HandlerInput& input, HandlerOutput& output,
                       const PolygonCollisionProcess& process, const ClosestPointProcess& closest) {
    const CollisionCache& cache = output.info0.cacheValue;
    output.numInfos = cache.numContactPoints;
    if (output.numInfos != 2) return;
    output.secondaryInfo1 = output.info0;
    output.secondaryInfo1.featureIdxInCache = 1;
    const auto setFromFeature = [&](CollisionInfo& info, Feature feature) {
        if (feature == closest.feature) return;
        Vec2 normal;
        const float distance = PolygonIntersection::CalcFeatureDistance(feature, process, normal);
        const float separation = distance + process.radiusA + process.radiusB;
        SetContact(info, PolygonIntersection::CalcClosestPoint_FromEdgeFeature(feature, separation, process),
                   input);
    };
    setFromFeature(output.info0, cache.feature0);
    setFromFeature(output.secondaryInfo1, cache.feature1);
}

void CollideWithPolygon(const PolygonView& polygonB, CollisionType type, const HandlerInput& input,
                        HandlerOutput& output) {
    ASSERT(input.a->type == Shape::Type::Polygon);
    const auto& polygonA = static_cast<const PolygonShape&>(*input.a);
    const PolygonCollisionProcess process(polygonA, input.wTa, polygonB, input.wTb);
    const ClosestPointProcess closest = PolygonIntersection::CalcClosestPoint(process);
    SetContact(output.info0, closest, input);
    output.info0.debug_type = type;

    CollisionCache& cache = output.info0.cacheValue;
    UpdateManifold(cache, process, closest, input);
    output.closestFeatureIdx = cache.numContactPoints == 2 && closest.feature == cache.feature1;
    cache.closestFeatureIdx = uint8_t(output.closestFeatureIdx);
    BuildDoublePoints(input, output, process, closest);
}

}  // namespace

void Collide_PolygonPolygon(const HandlerInput& input, HandlerOutput& output) {
    CollideWithPolygon(static_cast<const PolygonShape&>(*input.b), CollisionType::TwoPolygons, input, output);
}

void Collide_PolygonSegment(const HandlerInput& input, HandlerOutput& output) {
    const SegmentPolygon polygonB(static_cast<const Segment&>(*input.b));
    CollideWithPolygon(polygonB, CollisionType::PolygonSegment, input, output);
}

// A circle touches in one point only. The pair remembers this point for as long as the broadphase finds the
// pair, however far apart the shapes are.
void Collide_PolygonCircle(const HandlerInput& input, HandlerOutput& output) {
    ASSERT(input.a->type == Shape::Type::Polygon && input.b->type == Shape::Type::Circle);
    const auto& polygonA = static_cast<const PolygonShape&>(*input.a);
    const Vec2 center;
    const float invLength = 0.0f;
    const PolygonView polygonB(&center, &invLength, 1, input.b->radius);
    const PolygonCollisionProcess process(polygonA, input.wTa, polygonB, input.wTb);
    const ClosestPointProcess closest = PolygonIntersection::CalcClosestPoint(process);
    SetContact(output.info0, closest, input);
    output.info0.debug_type = CollisionType::PolygonCircle;
    output.numInfos = 1;

    CollisionCache& cache = output.info0.cacheValue;
    if (cache.numContactPoints == 0) SetPoint0(cache, closest.feature);
    cache.feature0 = closest.feature;
}

}  // namespace KeloPhysics::CollidePolygon
