/*
 * Calls the contact routines directly on shapes placed by hand, so that normals, distances and
 * point counts can be worked out on paper. Neither the broad phase nor the solver takes part. What
 * a routine remembers travels only in the cache value that a test passes on from one call to the
 * next. The polygon of an edge is the exception: it needs a small world to supply the road.
 */
#include <gtest/gtest.h>

#include "physics/bodies/EdgeHandle.h"
#include "physics/collision/CollidePolygon.h"
#include "physics/collision/EdgePolygon.h"
#include "physics/collision/ProcessCollision.h"
#include "physics/math/shapes/Circle.h"
#include "physics/math/shapes/PolygonIntersection.h"
#include "physics/math/shapes/Segment.h"
#include "tests/physics/collision/CollisionWorld.h"

using namespace KeloPhysics;

namespace {

// The input for two shapes at these places. Contacts begin at a distance of 0.3.
HandlerInput At(const Shape& a, const Transform2& wTa, const Shape& b, const Transform2& wTb) {
    // Only the addresses of the shapes are kept, so both must outlive the input.
    HandlerInput input;
    input.wTa = wTa;
    input.wTb = wTb;
    input.a = &a;
    input.b = &b;
    input.collisionTolerance = input.maxDistForNewPoint = 0.3f;
    return input;
}

}  // namespace

// The first segment reaches from (-2, 0) to (2, 0), and normals point from it to the other shape.
// For the circle off the end, the centre is (0.3, 0.4) away from (2, 0), which is a distance of
// 0.5. Less the radii of 0.1 and 0.5 that gives -0.1, with the normal (0.6, 0.8). In the first
// crossing the end lies 0.5 beyond the other line, and both radii add 0.2, hence -0.7.
TEST(ProcessCollision, SegmentsAndCircles) {
    const Segment segment(4, 0.1f);
    const Circle circle(0.5f);
    const struct {
        const char* name;
        const Shape& b;
        Transform2 wTb;
        CollisionHandler handler;
        Vec2 normal;
        float distance;
    } cases[] = {
        {"crossing near the first one's end",
         segment,
         {{1.5f, 0}, 90.0f},
         ProcessCollision::Collide_SegmentSegment,
         {1, 0},
         -0.7f},
        {"crossing near the second one's end",
         segment,
         {{0.2f, 1.7f}, 90.0f},
         ProcessCollision::Collide_SegmentSegment,
         {0, 1},
         -0.5f},
        {"one above the other",
         segment,
         {{1, 0.4f}, 0.0f},
         ProcessCollision::Collide_SegmentSegment,
         {0, 1},
         0.2f},
        {"end to end", segment, {{4.3f, 0}, 0.0f}, ProcessCollision::Collide_SegmentSegment, {1, 0}, 0.1f},
        {"circle off the end",
         circle,
         {{2.3f, 0.4f}, 0.0f},
         ProcessCollision::Collide_SegmentCircle,
         {0.6f, 0.8f},
         -0.1f},
        {"circle on the line", circle, {}, ProcessCollision::Collide_SegmentCircle, {0, 1}, -0.6f},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        HandlerOutput output;
        c.handler(At(segment, {}, c.b, c.wTb), output);
        const CollisionInfo& info = output.info0;
        EXPECT_LT(Distance(info.normal, c.normal), 1e-4f) << info.normal.x << ", " << info.normal.y;
        EXPECT_NEAR(info.distance, c.distance, 1e-4f);
        EXPECT_EQ(info.cacheValue.numContactPoints, 1);
    }

    // The centre is 1 above the line, so the gap is 1 - 0.6 = 0.4, more than the 0.3 allowed for a
    // new contact.
    HandlerOutput output;
    ProcessCollision::Collide_SegmentCircle(At(segment, {}, circle, {{0, 1}, 0.0f}), output);
    EXPECT_EQ(output.info0.cacheValue.numContactPoints, 0);  // too far away for a new contact
}

// Tilts a box on its lower corners. A contact that was found before is kept as long as its corner is close to
// the ground.
TEST(CollidePolygon, RemembersTheLastTwoCorners) {
    PolygonShape ground = PolygonShape::FromRect({0, -1}, {20, 2});
    PolygonShape box = PolygonShape::FromRect({0, 1}, {2, 2});
    // Without rounding, distances are those of the bare corners.
    ground.radius = box.radius = 0;
    Kelo::Physics::CollisionCache cache;
    // Turns the box around the origin, the middle of its lower side. At 2 degrees its left corner
    // is about 0.035 below the ground's surface and the right one as far above. The cache goes in
    // and comes out through `info0`, so each call builds on the one before.
    const auto tilt = [&](float degrees) {
        HandlerOutput output;
        output.info0.cacheValue = cache;
        CollidePolygon::Collide_PolygonPolygon(At(ground, {}, box, {{}, degrees}), output);
        cache = output.info0.cacheValue;
        EXPECT_EQ(output.numInfos, cache.numContactPoints);
        return output;
    };

    tilt(2);  // rests on its left corner
    EXPECT_EQ(cache.numContactPoints, 1);
    const Feature left = cache.feature0;
    // Now the right corner is the deepest and is found anew, while the left one is kept from the
    // last call, being only 0.035 up. It stays in the first slot, so the closest is index 1.
    const HandlerOutput both = tilt(-2);
    EXPECT_EQ(cache.numContactPoints, 2);
    EXPECT_EQ(both.closestFeatureIdx, 1);
    EXPECT_NEAR(both.info0.contactPoint1.x, -1, 0.01f);
    EXPECT_NEAR(both.secondaryInfo1.contactPoint1.x, 1, 0.01f);
    EXPECT_GT(both.info0.distance, both.secondaryInfo1.distance);

    const Feature right = cache.feature1;
    EXPECT_NE(left, right);
    // An arbitrary mark on the right corner. When the left one is dropped, the right one moves to
    // the first slot and must take its impulse along.
    cache.pointCache1.sumFullImpulses_PrevFrame = 7;
    // The left corner is now at sin(20°) = 0.34, above the limit of 0.3.
    tilt(-20);  // the left corner is too high now
    EXPECT_EQ(cache.numContactPoints, 1);
    EXPECT_EQ(cache.feature0, right);
    EXPECT_EQ(cache.pointCache0.sumFullImpulses_PrevFrame, 7);
}

// An edge that doesn't take part in collisions has no shape in the world, but its place can still be asked
// for.
TEST(EdgePolygon, StandsWhereTheEdgeDoes) {
    CollisionWorld world;
    const Kelo::Physics::EdgePtr road = world.AddRoad({0, 0}, {3, 4}, 0, 0);
    // Brings the cached data of the new edge up to date before its place is asked for.
    world.FindContacts();
    const PolygonShape probe = PolygonShape::FromRect({1.5f, 2}, {0.1f, 0.1f});
    // This spot is 2.4 from the road's line but at a corner of its bounding box, so comparing
    // bounding boxes alone would wrongly report an overlap.
    const PolygonShape aside = PolygonShape::FromRect({3, 0}, {0.1f, 0.1f});
    for (const bool collides : {true, false}) {
        // The index isn't restored, so the case with a shape has to run first.
        if (!collides) road->shapeHandleIndex = {};
        Transform2 wTe;
        const Kelo::Collide::SegmentPolygon polygon = CreatePolygon_FromEdge(*road, wTe);
        EXPECT_LT(Distance(wTe * polygon.verts[1], {3, 4}), 1e-5f);
        EXPECT_TRUE(Kelo::Collide::PolygonIntersection::Overlap(probe, {}, polygon, wTe));
        EXPECT_FALSE(Kelo::Collide::PolygonIntersection::Overlap(aside, {}, polygon, wTe));
    }
}
