/*
 * Turns the pairs of shapes that the broadphase found into contact points for the solver and
 * events for listeners, and keeps the array of shape handles. For each pair, DetectCollision picks
 * a handler by the two shape types, lets FindContacts run it once or in sub-steps, and completes
 * the points with cached and derived values. Pairs and caches run in parallel, so a pair's index
 * also finds its memory of the last step. Shape indices aren't permanent: removing a shape may
 * move the last one into the gap, and its owner is told the new index.
 */
#include "physics/collision/Collide.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/core/Assert.h"
#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "physics/collision/HighFrequencyCollision.h"
#include "physics/collision/PersistentCollisionCache.h"
#include "physics/solver/SolverSettings.h"
#include "physics/world/IEntity.h"
#include "physics/world/WorldRecords.h"

namespace KeloPhysics {

using Common::Math::Vec2Short;
using Kelo::Physics::CollisionCache;
using Kelo::Physics::CollisionEvent;
using Kelo::Physics::ContactPointInfo;
using Kelo::Physics::ShapeHandle;
using Kelo::Physics::ShapeHandleIndex;
using Kelo::Physics::SolverSettings;
using Motion = CollisionInfo::Motion;

namespace {

constexpr int MaxShapes = 32768;  // what a 16-bit index reaches

// Whether a body that may be fast, such as a wheel, meets a road or the ground.
bool IsFastPair(const ShapeHandle& a, const ShapeHandle& b, const SolverSettings& settings) {
    constexpr uint8_t body = uint8_t(RecollisionType::Full_Rigidbody);
    constexpr uint8_t road = uint8_t(RecollisionType::Full_RoadSegment);
    // Combining the kinds makes the order of the two shapes irrelevant. A body against a road
    // matches exactly; with testFastCollisionsForAllMarked, the mark of a body on either side is
    // enough.
    const uint8_t types = uint8_t(a.recollisionType) | uint8_t(b.recollisionType);
    return types == (body | road) || (settings.testFastCollisionsForAllMarked && (types & body));
}

// Nodes and edges have no `entity`, so only rigid bodies can have listeners here.
bool HasListeners(const ShapeHandle& handle) {
    return handle.entity && !handle.entity->collisionListeners.empty();
}

// How much an accepted overlap shrinks in each step, in metres: four times as far as something at rest falls
// in that time, which is gravity * time^2 / 2.
float PenetrationCorrectionPerFrame(const SolverSettings& settings) {
    // Overlaps also shrink in a world with little gravity or none.
    const float gravity = std::max(settings.gravityMagnitude, 9.81f);
    // With steps of 0.02 s and normal gravity, this is 2 * 0.02 * (9.81 * 0.02), or about 0.0078
    // m.
    return 2.0f * settings.frameDeltaTime * (gravity * settings.frameDeltaTime);
}

// Adds to a contact that was just found what its pair remembers from the last step, and what follows from the
// surfaces and masses of the two shapes. `areValuesCached` is set if CacheValues has already been called.
void CompletePoint(const ShapePair& pair, bool areValuesCached, const SolverSettings& settings,
                   CollisionInfo& point) {
    [[maybe_unused]] const float lengthSquared = point.normal.sqrMagnitude();
    // Two discs on the very same spot have no normal.
    ASSERT(lengthSquared == 0.0f || std::fabs(lengthSquared - 1.0f) < 1e-3f);
    ASSERT(std::isfinite(point.distance));
    point.minDistanceInFrame = std::numeric_limits<float>::max();
    point.MaybeFirstTimeInit();
    point.MaybeOnlyUpdateReferenceDepth(PenetrationCorrectionPerFrame(settings), settings.frameDeltaTime);
    point.CalcFriction(*pair.handle0.shape, *pair.handle1.shape, settings.deltaTimeForVelocity);
    point.ResetImpulses();
    if (point.oneLess_highSpeedFactor != 1.0f) {  // the second shape is loose road that counts as lighter
        // A factor of 0.5 gives a scale of about 2: twice the inverse mass, so half the mass. The
        // small addend avoids a division by zero. This branch comes first because the changed mass
        // matters even if values were cached before.
        point.invMass1_scale = 1.0f / (point.oneLess_highSpeedFactor + Zv::Mathf::Epsilon2);
        point.CacheValues_MassChanger(pair.motion0, pair.motion1);
    } else if (!areValuesCached) {
        point.CacheValues(pair.motion0, pair.motion1);
    }
}

// Has to run before the pair's points are added to the output. Both indices are counts taken
// before adding: one names the event added below, the other the first point of this pair.
void AddEvent(const ShapePair& pair, const SolverSettings& settings, CollisionInfo& info,
              WorldCollisionOutput& output) {
    CollisionEvent event;
    event.a = pair.handle0;
    event.b = pair.handle1;
    event.idxA = info.shapeHandleIdx0;
    event.idxB = info.shapeHandleIdx1;
    event.isReversed = info.isReversed;
    event.collisionInfoIdx_debug = output.collisionInfos.Count();
    // Motions hold the movement of one integration, so dividing by its time gives speeds. A
    // difference of 0.1 at 0.02 s is a speed of 5.
    event.relativeLinearVelocityBeforeCollision =
        (pair.motion1.linVel - pair.motion0.linVel) / settings.deltaTimeForVelocity;
    event.relativeAngularVelocityBeforeCollisionInDeg = (pair.motion1.angVel - pair.motion0.angVel) *
                                                        engine::RadiansToDegrees /
                                                        settings.deltaTimeForVelocity;
    info.collisionEventIdx = output.collisionEvents.Count();
    output.collisionEvents.Add(event);
}

// Writes the point's place in the event into the point itself, so it has to be called before the
// point is copied to the output. The reported position is midway between the contact points on the
// two shapes.
void ReportPoint(const ShapePair& pair, const SolverSettings& settings, CollisionInfo& point,
                 CollisionEvent& event) {
    point.collisionEventPointIdx = event.numPoints++;
    ContactPointInfo& report = event.GetPoint(point.collisionEventPointIdx);
    report.position = (point.contactPoint0 + point.contactPoint1) * 0.5f;
    report.normal = point.normal;
    report.distance = point.distance;
    report.relativePointVelocityBeforeCollision =
        point.GetPointVelocityAtLocalContactPoints_Combined(pair.motion0, pair.motion1) /
        settings.deltaTimeForVelocity;
}

}  // namespace

// Owners aren't told, so the indices they hold mean nothing afterwards.
void Collide::Clear() {
    for (ShapeHandle& handle : shapeHandles) handle.Dispose();
    shapeHandles.Clear();
}

// Returns an invalid index when the array is full, so callers have to check it. The last index
// given out is 32767, the largest that int16_t holds. The warning is logged once, not for each
// further shape.
ShapeHandleIndex Collide::AddShapeHandle(const ShapeHandle& shapeHandle) {
    if (shapeHandles.Count() >= MaxShapes) {
        if (!wasFullReported) engine::LogWarning("The world has too many shapes; further ones don't collide");
        wasFullReported = true;
        return {};
    }
    shapeHandles.Add(shapeHandle);
    // Adding may move the array to other memory, so the span that ShapeHandleIndex::Get uses is
    // set anew each time.
    WorldRecords::shapeHandleArray = {shapeHandles.begin(), shapeHandles.end()};
    return int16_t(shapeHandles.Count() - 1);
}

// Fills the gap with the last handle, so that the array stays dense. With five shapes, removing
// index 1 moves handle 4 there, tells its owner, and marks both 1 and 4 as invalid, since each now
// stands for something else. If the last shape is removed, nothing moves and one index is marked.
void Collide::RemoveShapeHandle(ShapeHandleIndex idxToRemove) {
    ASSERT(idxToRemove.isValid() && idxToRemove < shapeHandles.Count());
    // In this mode the slot stays in the array, so that no other index changes. It still counts
    // towards MaxShapes.
    if (onlyDisableShapesInsteadOfRemovingThem) {
        shapeHandles[idxToRemove].layer = Layer::CollideNothing;
        shapeHandles[idxToRemove].Dispose();
        return;
    }
    invalidateShapeIndices.insert(idxToRemove);
    const ShapeHandle moved = shapeHandles.RemoveAtAndSwap(idxToRemove);
    const auto oldIndex = int16_t(shapeHandles.Count());
    if (idxToRemove < oldIndex) {
        invalidateShapeIndices.insert(oldIndex);
        if (moved.entityHandle) moved.entityHandle->UpdateShapeHandleIndex(oldIndex, idxToRemove);
        if (moved.entity) moved.entity->UpdateShapeHandleIndex(oldIndex, idxToRemove);
    }
    // This slot is now just behind the end. Clearing it leaves no second handle that points at the
    // moved shape and its owner.
    shapeHandles[oldIndex].Dispose();
}

void Collide::DetectCollisions(const WorldCollisionInput& input, WorldCollisionOutput& output,
                               const SolverSettings& settings) const {
    output.Clear();
    const FastList<int32_t>& pairs = *input.broadphasePairs;
    ASSERT(input.caches->Count() == pairs.Count());
    for (int i = 0; i < pairs.Count(); ++i) DetectCollision(i, input, output, settings);
}

void Collide::DetectCollision(int pairIndex, const WorldCollisionInput& input, WorldCollisionOutput& output,
                              const SolverSettings& settings) const {
    const Vec2Short key = Vec2Short::FromKey((*input.broadphasePairs)[pairIndex]);
    // `order` is the order the handler wants, while `key` keeps the smaller index first, as the
    // cache is cleared with it. For the pair 3 and 7 with a reversed handler, handle0 is shape 7
    // and the key stays 3, 7.
    Vec2Short order = key;
    ASSERT(key.x >= 0 && key.x < key.y);
    // A trigger may have removed one of the shapes since the pair was found.
    if (!input.shapeHandles[key.x].shape || !input.shapeHandles[key.y].shape) return;
    const HandlerInfo& handler =
        dispatcher.GetHandler(input.shapeHandles[key.x].shape->type, input.shapeHandles[key.y].shape->type);
    // Some combinations of types have no handler; those shapes pass through each other.
    if (!handler.handler) return;
    if (handler.isReversed) std::swap(order.x, order.y);

    CollisionCache& cache = (*input.caches)[pairIndex];
    HandlerOutput found;
    CollisionInfo& info = found.info0;
    const ShapeHandle& handle0 = input.shapeHandles[order.x];
    const ShapeHandle& handle1 = input.shapeHandles[order.y];
    const auto motionOf = [&](const ShapeHandle& handle, int16_t& motionIdx) {
        return CollisionInfo::MotionOf(handle, input.nodes, input.solverMotions,
                                       settings.nodeToMotionVelocityMultiplier, motionIdx);
    };
    // Besides returning the motions, these calls fill in motionIdx0 and motionIdx1 of `info`.
    const ShapePair pair{handle0, handle1, motionOf(handle0, info.motionIdx0),
                         motionOf(handle1, info.motionIdx1)};
    info.cacheValue = cache;
    info.cacheIndex = pairIndex;
    info.entityTypes = handler.entityTypes;
    info.isReversed = handler.isReversed;
    info.shapeHandleIdx0 = order.x;
    info.shapeHandleIdx1 = order.y;
    // Handlers for pairs other than two bodies have the road as the second shape, so its motion
    // decides. A road that can't move gets the same contact settings as a body.
    info.isDynamicRoad = handler.entityTypes != EntityTypes::BodyBody && pair.motion1.CanMove();
    info.contactSolverSettings = info.isDynamicRoad ? &settings.bridgeContact : &settings.bodyContact;
    info.maxContactPointDistance_experiment = maxContactPointDistance;
    info.doFriction = true;

    const bool isSubStepped = FindContacts(pair, handler.handler, settings, found);
    if (found.numInfos == 0) {
        // The pair may have touched in the last step. This ends that contact and forgets what was
        // remembered of it.
        PersistentCollisionCache::Clear_AndTriggerExitCallbacks(cache, key);
        return;
    }
    const bool hasListeners = HasListeners(handle0) || HasListeners(handle1);
    if (hasListeners) {
        // `info` holds a copy of the cache, so both are marked: the one in the list lasts, and the
        // copy is passed on to each point below.
        cache.hasListeners = info.cacheValue.hasListeners = true;
        AddEvent(pair, settings, info, output);
    }
    // All points of a pair share one cache and one event. They are added one after another, and
    // hasSecondPoint says that the next one belongs to the same pair: of two points, the first has
    // it set and the second doesn't.
    for (int i = 0; i < found.numInfos; ++i) {
        CollisionInfo& point = found.GetInfo(i);
        point.cacheValue = info.cacheValue;
        point.collisionEventIdx = info.collisionEventIdx;
        point.featureIdxInCache = uint8_t(i);
        point.hasSecondPoint = i + 1 < found.numInfos;
        // Sub-stepping has already called CacheValues, which CompletePoint then needn't repeat.
        CompletePoint(pair, isSubStepped, settings, point);
        if (hasListeners) ReportPoint(pair, settings, point, output.collisionEvents[info.collisionEventIdx]);
        output.collisionInfos.Add(point);
    }
}

// Finds one contact again from where the solver has the shapes at the moment. It works on copies
// of the handles, so the stored frames stay as they are. The shape indices are already in the
// handler's order, so nothing needs swapping here.
void Collide::RecalculateFull_KeptForReference(CollisionInfo& info,
                                               const Kelo::Physics::Solver::SolverNode* nodes,
                                               const Motion* motions, const SolverSettings& settings) const {
    ShapeHandle handle0 = shapeHandles[info.shapeHandleIdx0];
    ShapeHandle handle1 = shapeHandles[info.shapeHandleIdx1];
    const Vec2 ahead0 = handle0.CacheTransform2_InRecalculateFull(nodes, motions, settings.enableWelding);
    const Vec2 ahead1 = handle1.CacheTransform2_InRecalculateFull(nodes, motions, settings.enableWelding);
    // Without a limit on the distance, the point is also found when the shapes have moved apart
    // since it was made.
    constexpr float anyDistance = std::numeric_limits<float>::max();
    HandlerOutput found;
    found.info0.cacheValue = info.cacheValue;
    dispatcher.GetHandler(handle0.shape->type, handle1.shape->type)
        .handler({handle0.t2, handle1.t2, handle0.shape, handle1.shape, anyDistance, anyDistance}, found);
    // The shapes may now touch in fewer points than before. The contact then keeps its old values.
    if (info.featureIdxInCache >= found.numInfos) return;

    const CollisionInfo& point = found.GetInfo(info.featureIdxInCache);
    info.normal = point.normal;
    // Takes back the move ahead, as only the part along the normal changes the distance. If shape
    // 1 was moved 0.2 along the normal, shape 0 not at all, and 0.5 was measured, the distance now
    // is 0.3.
    info.distance = point.distance - Dot(point.normal, ahead1 - ahead0);
    info.contactPoint0 = point.contactPoint0 - ahead0;
    info.contactPoint1 = point.contactPoint1 - ahead1;
    info.CalcFriction(*handle0.shape, *handle1.shape, settings.deltaTimeForVelocity);
    const auto motionOf = [&](const ShapeHandle& handle, int16_t& motionIdx) {
        return CollisionInfo::MotionOf(handle, nodes, motions, settings.nodeToMotionVelocityMultiplier,
                                       motionIdx);
    };
    info.CacheValues(motionOf(handle0, info.motionIdx0), motionOf(handle1, info.motionIdx1));
}

// Returns whether the contacts were found in sub-steps, in which case their values are cached
// already.
bool Collide::FindContacts(const ShapePair& pair, CollisionHandler handler, const SolverSettings& settings,
                           HandlerOutput& found) const {
    const bool isFast = IsFastPair(pair.handle0, pair.handle1, settings);
    // With the debug setting, a new point needs a real overlap instead of mere nearness. Fast
    // pairs are exempt, even if enableFastCollisions is off and they are tested just once like the
    // others.
    const bool needsOverlap = settings.debug_createPointsAtNegDistance && !isFast;
    HandlerInput input;
    input.wTa = pair.handle0.t2;
    input.wTb = pair.handle1.t2;
    input.a = pair.handle0.shape;
    input.b = pair.handle1.shape;
    input.collisionTolerance = collisionTolerance;
    input.maxDistForNewPoint = needsOverlap ? 0.0f : collisionTolerance;
    if (!isFast || !settings.enableFastCollisions) {
        handler(input, found);
        return false;
    }
    // Gets the same shrinking of overlaps per step that CompletePoint uses, so that both agree on
    // how deep a contact may be.
    RunHighFrequencyCollision(pair, handler, input, found, settings, maxContactPointDistance,
                              PenetrationCorrectionPerFrame(settings));
    return true;
}

}  // namespace KeloPhysics
