/*
 * Checks what contacts remember from one physics step to the next, and what collision listeners
 * and events are told because of it. UpdateCachesForPairs lays out an entry for each reported
 * pair, in the order of the keys, and keeps the values of pairs it already had. The other update
 * calls write results back into these entries, so the pairs have to be updated first. The tests
 * play this cycle by hand with made-up keys and results, or through a CollisionWorld with two
 * bodies.
 */
#include "physics/collision/PersistentCollisionCache.h"

#include <gtest/gtest.h>

#include "tests/physics/collision/CollisionWorld.h"

using namespace KeloPhysics;
using Common::Math::Vec2Short;
using Kelo::Physics::CollisionCache;
using Kelo::Physics::CollisionEvent;
using Kelo::Physics::ReceivingHandle;
using Kelo::Physics::ShapeHandleIndex;

namespace {

// Notes the calls to a body's collision listener, and the numbers of both shapes, that of the body first.
class Recorder final : public ICollisionListener {
  public:
    std::string heard;

    void OnKeloCollisionEnter(CollisionEvent& e) override { Write("enter", e.GetContactID()); }
    void OnKeloCollisionStay(CollisionEvent& e) override { Write("stay", e.GetContactID()); }
    void OnKeloCollisionExit(ShapeHandleIndex a, ShapeHandleIndex b, ReceivingHandle side,
                             CollisionCache&) override {
        // An exit brings no event with it, so the numbers are put together from the two shapes and
        // the side that is told.
        Write("exit", CollisionEvent::GetContactID(a, b, side));
    }
    void VerifyReset() override {}
    // Empties the record too, so that each check sees only the calls since the one before.
    std::string Take() { return std::exchange(heard, {}); }

  private:
    void Write(const char* kind, Vec2Short id) {
        heard += std::string(kind) + " " + std::to_string(id.x) + "-" + std::to_string(id.y) + ";";
    }
};

FastList<int32_t> Keys(std::initializer_list<int32_t> keys) {
    FastList<int32_t> list;
    for (int32_t key : keys) list.Add(key);
    return list;
}

}  // namespace

// Marks the cached contacts with 1, 2 and 3 to see which ones survive. Only pairs found in consecutive steps
// do.
TEST(PersistentCollisionCache, CarriesThePairsThatAreStillReported) {
    PersistentCollisionCache cache;
    cache.UpdateCachesForPairs(Keys({10, 20, 30}));
    for (int i = 0; i < 3; ++i) cache.caches[i].oneLess_highSpeedFactor = float(i + 1);
    // Only 20 is in both lists. It keeps its mark of 2, while 5 and 40 are new and start with a
    // default entry.
    cache.UpdateCachesForPairs(Keys({5, 20, 40}));
    ASSERT_EQ(cache.caches.Count(), 3);
    EXPECT_EQ(cache.caches[0], CollisionCache());
    EXPECT_EQ(cache.caches[1].oneLess_highSpeedFactor, 2);
    EXPECT_EQ(cache.caches[2], CollisionCache());
    cache.UpdateCachesForPairs(Keys({10}));
    // 20 was left out for one step, which is enough to lose its mark.
    cache.UpdateCachesForPairs(Keys({10, 20}));
    EXPECT_EQ(cache.caches[1], CollisionCache());

    const int32_t pair = Vec2Short{3, 7}.key();
    cache.UpdateCachesForPairs(Keys({pair}));
    cache.caches[0].oneLess_highSpeedFactor = 1;
    // This call takes numbers of shapes, not keys. Neither 4 nor 8 belongs to the pair, while 7
    // alone is enough to reset it.
    cache.InvalidateCaches({4, 8});
    EXPECT_EQ(cache.caches[0].oneLess_highSpeedFactor, 1);
    cache.InvalidateCaches({7});
    EXPECT_EQ(cache.caches[0], CollisionCache());

    FastList<CollisionInfo> ofParticles;
    ofParticles.Add({});
    ofParticles[0].cacheValue.numContactPoints = 1;
    cache.UpdateCachesFromCollisionInfos_Particles(ofParticles);
    EXPECT_EQ(cache.caches[0], ofParticles[0].cacheValue);
}

TEST(PersistentCollisionCache, TellsListenersWhenAContactBeginsLastsAndEnds) {
    CollisionWorld world;
    const PolygonShape square = PolygonShape::FromRect({0, 0}, {2, 2});
    world.AddBody(square, {0, 0});
    // The ground was added first and has shape 0, this body has shape 1. The same contact is thus
    // 1-0 for the body and 0-1 for the ground.
    CollisionWorld::Body& body = world.AddBody(square, {0, 0}, 1);
    Recorder recorder, ofTheGround;
    body.collisionListeners = {&recorder};
    world.bodies[0]->collisionListeners = {&ofTheGround};
    // The body is moved through its motion, so its handle has to take over the new place before
    // contacts are searched. The listeners are told by the update of the cache at the end.
    const auto hearAt = [&](Vec2 position) {
        body.motion().com = position;
        body.handle().CacheTransform2(1);
        world.FindContacts();
        world.cache.UpdateCachesFromCollisionInfos_Rigidbodies(world.contacts.collisionInfos,
                                                               world.contacts.collisionEvents,
                                                               world.settings.deltaTimeForVelocity);
        return recorder.Take();
    };

    EXPECT_EQ(hearAt({0, 10}), "");
    EXPECT_EQ(hearAt({0, 3}), "enter 1-0;");
    EXPECT_EQ(hearAt({0, 3}), "stay 1-0;");
    EXPECT_EQ(hearAt({0, 10}), "exit 1-0;");
    // the bounding boxes overlap, but the rounded corners are too far apart
    EXPECT_EQ(hearAt({3.15f, 3.15f}), "");
    EXPECT_EQ(hearAt({0, 3}), "enter 1-0;");
    // The bounding boxes still overlap here, so the exit follows from the lost contact and not
    // from a lost pair.
    EXPECT_EQ(hearAt({3.15f, 3.15f}), "exit 1-0;");
    EXPECT_EQ(hearAt({0, 3}), "enter 1-0;");
    // A contact that still lasts when the cache is cleared gets its exit as well.
    world.cache.Clear();
    EXPECT_EQ(recorder.Take(), "exit 1-0;");
    EXPECT_EQ(ofTheGround.Take(), "enter 0-1;stay 0-1;exit 0-1;enter 0-1;exit 0-1;enter 0-1;exit 0-1;");
}

// A hard impact is solved in two steps: the first one stops what would have passed through, the second one
// the rest. Impulses are divided by the duration of an integration, here 0.5.
TEST(PersistentCollisionCache, ReportsADelayedImpactInTwoSteps) {
    PersistentCollisionCache cache;
    cache.UpdateCachesForPairs(Keys({Vec2Short{0, 1}.key()}));
    // Each report starts from the entry that the one before left in the cache, which is how the
    // second step knows of the first.
    const auto report = [&](float impulse, float velocityError, float positionError, float distance) {
        FastList<CollisionInfo> infos;
        FastList<CollisionEvent> events;
        CollisionInfo info;
        info.normal = {0, 1};
        info.cacheValue = cache.caches[0];
        info.cacheValue.numContactPoints = 1;
        info.collisionEventIdx = 0;
        info.sumFullImpulses_InFrame = impulse;
        info.lastVelError_forImpulseEstimation = velocityError;
        info.lastPosError_forImpulseEstimation = positionError;
        info.distance = distance;
        infos.Add(info);
        events.Add({});
        cache.UpdateCachesFromCollisionInfos_Rigidbodies(infos, events, 0.5f);
        return events[0].point0;
    };

    // 1 / 0.5 gives 2 along the normal. The impact isn't complete yet, so the delayed impulse is
    // zero and a factor above 1 estimates the whole.
    const auto first = report(1, -0.4f, 0.1f, 0.1f);
    EXPECT_TRUE(first.isNewImpact);
    EXPECT_EQ(first.impulseApplied, Vec2(0, 2));
    EXPECT_EQ(first.delayedImpactImpulse, Vec2(0, 0));
    EXPECT_FLOAT_EQ(first.estimatedImpactImpulseMultiplier, 4.0f / 3);

    // Though 3 is more than 1, this is the rest of the same impact. Its own 3 / 0.5 = 6 and the 2
    // from before add up to the delayed impulse of 8.
    const auto second = report(3, -0.1f, 0, 0);
    EXPECT_FALSE(second.isNewImpact);
    EXPECT_EQ(second.impulseApplied, Vec2(0, 6));
    EXPECT_EQ(second.delayedImpactImpulse, Vec2(0, 8));
    EXPECT_EQ(second.estimatedImpactImpulseMultiplier, 0);

    // A stronger impulse than in the step before is another impact. This one is stopped in a single step.
    const auto third = report(4, -0.1f, 0, 0);
    EXPECT_TRUE(third.isNewImpact);
    // Again 8, but this time from 4 / 0.5 alone, without the earlier steps.
    EXPECT_EQ(third.delayedImpactImpulse, Vec2(0, 8));
    EXPECT_EQ(third.estimatedImpactImpulseMultiplier, 1);
}
