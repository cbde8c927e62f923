/*
 * Carries each pair's contact state from one step to the next and turns its changes into enter,
 * stay and exit callbacks. `caches` and `broadphasePairsCopy` run in parallel: entry i of one
 * belongs to entry i of the other. UpdateCachesForPairs merges the last list of pairs with the new
 * one, so that surviving pairs keep their state. After the solve, each CollisionInfo finds its
 * pair through `cacheIndex`, stores its impulses there and fills its point of the event, if it has
 * one. A contact is alive while `numContactPoints` is above zero.
 */
#include "physics/collision/PersistentCollisionCache.h"

#include <algorithm>

#include "engine/core/Assert.h"
#include "physics/collision/CollisionEvent.h"
#include "physics/collision/CollisionInfo.h"
#include "physics/world/ICollisionListener.h"
#include "physics/world/IEntity.h"

namespace KeloPhysics {

using Common::Math::Vec2Short;
using Kelo::Physics::CollisionCache;
using Kelo::Physics::CollisionEvent;
using Kelo::Physics::ContactPointCache;
using Kelo::Physics::ContactPointInfo;
using Kelo::Physics::ReceivingHandle;
using Kelo::Physics::ShapeHandle;
using Kelo::Physics::ShapeHandleIndex;

namespace {

template <class Notify>
void ForEachListener(const ShapeHandle& handle, const Notify& notify) {
    if (!handle.entity) return;
    const std::vector<ICollisionListener*>& listeners = handle.entity->collisionListeners;
    for (size_t i = 0; i < listeners.size(); ++i) notify(*listeners[i]);  // by index: one may remove itself
}

// The listeners of both bodies get the same event. `receivingHandle` says which of its sides is theirs.
void TriggerCallbacks(CollisionEvent& event, void (ICollisionListener::*callback)(CollisionEvent&)) {
    const auto notify = [&](ICollisionListener& listener) { (listener.*callback)(event); };
    event.receivingHandle = ReceivingHandle::A;
    ForEachListener(event.a, notify);
    event.receivingHandle = ReceivingHandle::B;
    ForEachListener(event.b, notify);
}

// Whether the solver has only slowed a fast body that is still some way off: a new contact that closes in
// faster than 0.1 metres per second, and has a centimetre and a tenth of an integration left to go. The rest
// of the impulse follows in the next step, which then reports the impact as a whole.
bool IsImpulseWithheld(const CollisionInfo& info, const ContactPointCache& previous,
                       float deltaTimeForVelocity) {
    const float velocity = info.lastVelError_forImpulseEstimation;
    // A contact that was withheld in the last step doesn't qualify again, so an impact is put off
    // by one step at most. The velocity is tested before the division, which therefore never
    // divides by zero. Example: with a deltaTimeForVelocity of 0.01, a velocity of -0.05 is below
    // -0.001, and a distance of 0.02 leaves 0.4 integrations, so a new contact is withheld.
    return info.sumFullImpulses_InFrame != 0.0f && !previous.impulseEventWithheld &&
           previous.sumFullImpulses_PrevFrame == 0.0f && velocity < -0.1f * deltaTimeForVelocity &&
           info.distance > 0.01f && -info.distance / velocity > 0.1f;
}

// So far, the solver has only stopped that part of the velocity which would have closed more than the gap.
// Stopping all of it takes this many times the impulse.
float EstimateImpulseMultiplier(const CollisionInfo& info) {
    const float velocity = info.lastVelError_forImpulseEstimation;
    const float total = velocity + info.lastPosError_forImpulseEstimation;
    // A velocity of -0.05 and a position error of 0.02 leave -0.03, which gives a multiplier of
    // 5/3. If the sum is almost zero or has the other sign, the quotient would be huge or
    // negative, so the impulse counts as it is.
    return total * total > 1e-12f && velocity * total > 0.0f ? velocity / total : 1.0f;
}

// The three cases make delayedImpactImpulse contain each normal impulse once. If a withheld sum of
// 2 is followed by a sum of 5, the first step reports 0 and the second one 7, each divided by
// deltaTimeForVelocity.
void ReportImpulse(const CollisionInfo& info, const ContactPointCache& previous, bool isWithheld,
                   float deltaTimeForVelocity, ContactPointInfo& point) {
    const Vec2 friction = info.tangent() * (info.sumFrictionImpulses_InFrame / deltaTimeForVelocity);
    point.impulseApplied = info.normal * (info.sumFullImpulses_InFrame / deltaTimeForVelocity) + friction;
    if (previous.impulseEventWithheld) {
        const float both = info.sumFullImpulses_InFrame + previous.sumFullImpulses_PrevFrame;
        point.delayedImpactImpulse = info.normal * (both / deltaTimeForVelocity) + friction;
        point.estimatedImpactImpulseMultiplier = 0.0f;
    } else if (isWithheld) {
        point.delayedImpactImpulse = Vec2::zero;
        point.estimatedImpactImpulseMultiplier = EstimateImpulseMultiplier(info);
    } else {
        point.delayedImpactImpulse = point.impulseApplied;
        point.estimatedImpactImpulseMultiplier = 1.0f;
    }
    // After a withheld step, a larger impulse is not a new impact, because the impact already
    // began in that step.
    point.isNewImpact = info.sumFullImpulses_InFrame > 1e-5f &&
                        info.sumFullImpulses_InFrame > previous.sumFullImpulses_PrevFrame &&
                        !previous.impulseEventWithheld;
}

// Both points of a pair share one speed factor. Point 0 overwrites it and point 1 can only lower
// it, so the record of point 0 has to come first: 0.8 and then 0.5 leaves 0.5, but the other order
// would leave 0.8.
void StoreContactResults(const CollisionInfo& info, const ContactPointCache& previous, bool isWithheld,
                         CollisionCache& cache) {
    const float factor = info.cacheValue.oneLess_highSpeedFactor;
    if (info.featureIdxInCache != 0) {
        cache.feature1 = info.cacheValue.feature1;
        cache.oneLess_highSpeedFactor = std::min(cache.oneLess_highSpeedFactor, factor);
    } else {
        cache.feature0 = info.cacheValue.feature0;
        cache.oneLess_highSpeedFactor = factor;
    }
    ContactPointCache& point = cache.GetPointCache(info.featureIdxInCache);
    point = previous;
    point.sumVelImpulses_PrevFrame = info.sumVelImpulses_InFrame;
    point.sumFullImpulses_PrevFrame = info.sumFullImpulses_InFrame;
    point.sumFrictionImpulses_PrevFrame = info.sumFrictionImpulses_InFrame;
    point.velImpulse_SinceIntegration = info.velImpulse_SinceIntegration;
    point.fullImpulse_SinceIntegration = info.fullImpulse_SinceIntegration;
    point.frictionImpulse_SinceIntegration = info.frictionImpulse_SinceIntegration;
    point.impulseEventWithheld = isWithheld;
}

// To be called after the last record of a pair.
void NotifyListeners(const CollisionInfo& info, CollisionEvent& event, CollisionCache& cache) {
    const uint8_t numPoints = info.cacheValue.numContactPoints;
    if (numPoints == 0) {
        // The exit callbacks need the smaller index first, and a reversed record has its shapes
        // the other way round.
        const Vec2Short pair = info.isReversed ? Vec2Short{info.shapeHandleIdx1, info.shapeHandleIdx0}
                                               : Vec2Short{info.shapeHandleIdx0, info.shapeHandleIdx1};
        PersistentCollisionCache::Clear_AndTriggerExitCallbacks(cache, pair);
        return;
    }
    // StoreContactResults leaves the count alone, so this is still that of the last step. It has
    // to be read before the new one replaces it.
    const bool isNew = cache.numContactPoints == 0;
    cache.numContactPoints = numPoints;
    TriggerCallbacks(
        event, isNew ? &ICollisionListener::OnKeloCollisionEnter : &ICollisionListener::OnKeloCollisionStay);
}

}  // namespace

// The larger index is in the upper half of a key, so plain integer order is enough: (0, 2) is
// 131072, (1, 2) is 131073 and (0, 3) is 196608.
void PersistentCollisionCache::SortPairs(FastList<int32_t>& pairIndices) {
    std::sort(pairIndices.begin(), pairIndices.end());
}

// Works on the pairs of the last step, so it has to run before UpdateCachesForPairs replaces them.
// Entries are emptied but not removed, which keeps both lists parallel. If such a pair is found
// again, its next contact counts as new.
void PersistentCollisionCache::InvalidateCaches(const std::unordered_set<int16_t>& invalidIndices) {
    if (invalidIndices.empty()) return;
    for (int i = 0; i < broadphasePairsCopy.Count(); ++i) {
        const Vec2Short pair = Vec2Short::FromKey(broadphasePairsCopy[i]);
        if (!invalidIndices.contains(pair.x) && !invalidIndices.contains(pair.y)) continue;
        Clear_AndTriggerExitCallbacks(caches[i], pair);
        caches[i] = {};
    }
}

// Goes through both sorted lists once. With old keys 3, 5, 9 and new keys 5, 7, pair 3 ends, 5
// keeps its cache, 7 gets an empty one, and 9 ends after the loop.
void PersistentCollisionCache::UpdateCachesForPairs(const FastList<int32_t>& newPairs) {
    ASSERT(std::is_sorted(newPairs.begin(), newPairs.end()));  // SortPairs has to come first
    cachesSecondBuffer.Clear();
    cachesSecondBuffer.Reserve(newPairs.Count());
    int old = 0;
    const auto endPairsBefore = [&](int64_t key) {
        for (; old < broadphasePairsCopy.Count() && broadphasePairsCopy[old] < key; ++old)
            Clear_AndTriggerExitCallbacks(caches[old], Vec2Short::FromKey(broadphasePairsCopy[old]));
    };
    for (int32_t key : newPairs) {
        endPairsBefore(key);
        const bool isKnown = old < broadphasePairsCopy.Count() && broadphasePairsCopy[old] == key;
        cachesSecondBuffer.Add(isKnown ? caches[old++] : CollisionCache());
    }
    // The limit has 64 bits so that it lies above every 32-bit key, and all old pairs that are
    // left end here.
    endPairsBefore(INT64_MAX);

    broadphasePairsCopy.SetSize(newPairs.Count());
    std::copy(newPairs.begin(), newPairs.end(), broadphasePairsCopy.begin());
    std::swap(caches, cachesSecondBuffer);
}

void PersistentCollisionCache::UpdateCachesFromCollisionInfos_Rigidbodies(
    const FastList<CollisionInfo>& collisionInfos, FastList<CollisionEvent>& collisionEvents,
    float deltaTimeForVelocity) {
    ASSERT(deltaTimeForVelocity > 0.0f);
    for (const CollisionInfo& info : collisionInfos) {
        CollisionCache& cache = caches[info.cacheIndex];
        // Taken from the record and not from `cache`, which StoreContactResults overwrites before
        // ReportImpulse needs the old values.
        const ContactPointCache& previous = info.cacheValue.GetPointCache(info.featureIdxInCache);
        const bool isWithheld = IsImpulseWithheld(info, previous, deltaTimeForVelocity);
        StoreContactResults(info, previous, isWithheld, cache);
        if (info.collisionEventIdx < 0) {
            cache.numContactPoints = info.cacheValue.numContactPoints;
            continue;
        }
        CollisionEvent& event = collisionEvents[info.collisionEventIdx];
        ReportImpulse(info, previous, isWithheld, deltaTimeForVelocity,
                      event.GetPoint(info.featureIdxInCache));
        // If a second point follows, the event is incomplete until the record of that point has
        // been handled, too.
        if (!info.hasSecondPoint) NotifyListeners(info, event, cache);
    }
}

void PersistentCollisionCache::UpdateCachesFromCollisionInfos_Particles(
    const FastList<CollisionInfo>& collisionInfos) {
    for (const CollisionInfo& info : collisionInfos) caches[info.cacheIndex] = info.cacheValue;
}

void PersistentCollisionCache::Clear() {
    for (int i = 0; i < broadphasePairsCopy.Count(); ++i)
        Clear_AndTriggerExitCallbacks(caches[i], Vec2Short::FromKey(broadphasePairsCopy[i]));
    caches.Clear();
    cachesSecondBuffer.Clear();
    broadphasePairsCopy.Clear();
}

void PersistentCollisionCache::Clear_AndTriggerExitCallbacks(CollisionCache& cache, Vec2Short bpPair) {
    // The count is cleared after the callbacks, so listeners still see the old one, and a second
    // call for the same cache tells nobody.
    if (cache.hasListeners && cache.numContactPoints > 0) {
        ASSERT(bpPair.x < bpPair.y);
        const ShapeHandleIndex a(bpPair.x), b(bpPair.y);
        ForEachListener(a.Get(), [&](ICollisionListener& listener) {
            listener.OnKeloCollisionExit(a, b, ReceivingHandle::A, cache);
        });
        ForEachListener(b.Get(), [&](ICollisionListener& listener) {
            listener.OnKeloCollisionExit(a, b, ReceivingHandle::B, cache);
        });
    }
    cache.numContactPoints = 0;
}

}  // namespace KeloPhysics
