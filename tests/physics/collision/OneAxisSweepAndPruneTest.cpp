#include "physics/collision/OneAxisSweepAndPrune.h"

#include <gtest/gtest.h>

#include <limits>
#include <set>

#include "physics/bodies/ShapeHandle.h"
#include "physics/collision/CollisionFilter.h"
#include "physics/math/shapes/AabbShape.h"
#include "physics/math/shapes/Circle.h"
#include "physics/world/Definitions.h"

using namespace KeloPhysics;
using Kelo::Math::Bounds2;
using Kelo::Physics::ShapeHandle;

namespace {

// Half the size of the world. Positions in it are rounded to 16 bits, which gives steps of this size.
constexpr float HalfSize = 407.67f;
constexpr float Step = HalfSize / 32767;

ShapeHandle HandleOf(Shape& shape, Vec2 position, int16_t collisionGroup) {
    ShapeHandle handle;
    handle.shape = &shape;
    handle.t2.position = position;
    handle.collisionGroup = collisionGroup;
    return handle;
}

// A box of 2 by 2 metres with its lower left corner at this point.
AabbShape BoxFrom(Vec2 corner) {
    return AabbShape(Bounds2(corner + Vec2::one, {2, 2}));
}

}  // namespace

TEST(OneAxisSweepAndPrune, PairsWhatMeets) {
    enum Result { Nothing, Pair, Trigger };
    const float infinity = std::numeric_limits<float>::infinity();
    // With half of the tolerance around it (0.15), the joint at (10, 5) covers the steps 782 to 825 in x and
    // 380 to 423 in y.
    const struct {
        const char* name;
        Vec2 corner;
        Result result;
        int16_t group = 1;
        Layer layer = Layer::CollideEverything;
        bool isTrigger = false;
        Vec2 velocity = {};
    } cases[] = {
        {"over it", {9, 4}, Pair},
        {"last step to the right", {825.5f * Step, 5}, Pair},
        {"beyond it", {826.5f * Step, 5}, Nothing},
        {"last step above", {10, 423.5f * Step}, Pair},
        {"beyond that", {10, 424.5f * Step}, Nothing},
        {"same group", {9, 4}, Nothing, 0},
        {"layers that don't meet", {9, 4}, Nothing, 1, Layer::Bridge},
        {"switched off", {9, 4}, Nothing, 1, Layer::CollideNothing},
        {"trigger", {9, 4}, Trigger, 1, Layer::CollideEverything, true},
        {"on its way there", {12, 4}, Pair, 1, Layer::CollideEverything, false, {-0.5f, 0}},
        {"on its way off", {12, 4}, Nothing, 1, Layer::CollideEverything, false, {0.5f, 0}},
        {"so far out that 16 bits would wrap", {65536 * Step + 9, 4}, Nothing},
        {"nowhere", {std::numeric_limits<float>::quiet_NaN(), 4}, Nothing},
        {"at no end", {infinity, 4}, Nothing},
    };
    const CollisionFilter filter;
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Circle joint(0.12f);
        AabbShape box = BoxFrom(c.corner);
        std::vector<ShapeHandle> handles(8);  // all other shapes have been removed
        handles[3] = HandleOf(joint, {10, 5}, 0);
        handles[3].layer = Layer::Vehicle;
        handles[7] = HandleOf(box, {}, c.group);
        handles[7].layer = c.layer;
        handles[7].isTrigger = c.isTrigger;
        handles[7].fastLinearVel = c.velocity;

        OneAxisSweepAndPrune broadphase;
        broadphase.collisionTolerance = 0.3f;
        FastList<int32_t> pairs, triggerPairs;
        broadphase.FindPotentialPairs(handles.data(), 8, filter, Bounds2({}, Vec2::one * (2 * HalfSize)),
                                      pairs, triggerPairs, 4);
        EXPECT_EQ(pairs.Count(), c.result == Pair);
        EXPECT_EQ(triggerPairs.Count(), c.result == Trigger);
        // The shapes 7 and 3 in one number: 7 * 65536 + 3.
        for (int32_t key : pairs) EXPECT_EQ(key, 458755);
    }
}

// All 2000 wheels are at one place, which would be two million pairs. The limit is 65536.
TEST(OneAxisSweepAndPrune, AHeapHasNoMorePairsThanFitIntoMemory) {
    constexpr int Count = 2000;
    Circle wheel(0.5f);
    std::vector<ShapeHandle> handles;
    for (int i = 0; i < Count; i++) handles.push_back(HandleOf(wheel, {}, static_cast<int16_t>(i + 1)));
    OneAxisSweepAndPrune broadphase;
    FastList<int32_t> pairs, triggerPairs;
    broadphase.FindPotentialPairs(handles.data(), Count, CollisionFilter(),
                                  Bounds2({}, Vec2::one * (2 * HalfSize)), pairs, triggerPairs, 4);
    EXPECT_GT(pairs.Count(), 60000);
    EXPECT_LT(pairs.Count(), 70000);
}

// Returns the collision group of a shape. One of `everyOther` shapes doesn't belong to the bridge. A third of
// those is fixed, and the others have a group of their own.
int16_t GroupOf(int shape, int everyOther) {
    if (shape % everyOther != 0) return static_cast<int16_t>(CollisionGroup::Bridge);
    return static_cast<int16_t>(shape % 3 == 0 ? int(CollisionGroup::Fixed) : 3 + shape);
}

// Compares the pairs found with a plain test of all pairs. The factors spread the shapes evenly, but without
// a pattern.
TEST(OneAxisSweepAndPrune, FindsEveryPairOfACrowd) {
    constexpr Layer layers[] = {Layer::Vehicle, Layer::RoadEdge, Layer::NonRoadNode, Layer::Terrain,
                                Layer::CollideEverything};
    Circle joint(0.5f);
    const CollisionFilter filter;
    OneAxisSweepAndPrune broadphase;
    for (int everyOther : {1, 4, 30}) {
        std::vector<ShapeHandle> handles;
        for (int i = 0; i < 300; ++i) {
            handles.push_back(HandleOf(joint, {float(i * 37 % 101) * 0.4f, float(i * 53 % 89) * 0.4f},
                                       GroupOf(i, everyOther)));
            handles.back().layer = layers[i % std::size(layers)];
        }
        FastList<int32_t> pairs, triggerPairs;
        broadphase.FindPotentialPairs(handles.data(), 300, filter, Bounds2({}, {800, 800}), pairs,
                                      triggerPairs, 0);
        const std::set<int32_t> found(pairs.begin(), pairs.end());
        EXPECT_EQ(int(found.size()), pairs.Count());
        for (int a = 0; a < 300; ++a) {
            for (int b = a + 1; b < 300; ++b) {
                const Vec2 distance = CoordAbs(handles[a].t2.position - handles[b].t2.position);
                const float gap = std::max(distance.x, distance.y) - 1.0f;
                // Positions are rounded, so nothing is expected of shapes that just touch.
                if (std::fabs(gap) < 0.05f) continue;
                const bool canMeet = handles[a].collisionGroup != handles[b].collisionGroup &&
                                     filter.IsColliding(handles[a].layer, handles[b].layer);
                EXPECT_EQ(found.contains(b << 16 | a), canMeet && gap < 0) << a << ", " << b;
            }
        }
    }
}
