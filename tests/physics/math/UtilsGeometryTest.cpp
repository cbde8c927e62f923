/*
 * Checks overlap and distance helpers with cases on both sides of their limits. Most cases are
 * built around a touch, because rectangle against circle, segment against sphere and polygon
 * against polygon count as overlapping only when they go into each other. Inputs without a
 * direction or a length are included too, since a plain division would fail on them.
 */
#include "physics/math/UtilsGeometry.h"

#include <gtest/gtest.h>

#include "physics/math/shapes/PolygonShape.h"

using namespace Utils;
using KeloPhysics::PolygonShape;

// The two functions only differ for segments that overlap on one line.
TEST(UtilsGeometry, SegmentsMeet) {
    // In the second case the lines would meet at (3, 3), which is on the second segment but past
    // the first one's end at (2, 2).
    const struct {
        const char* name;
        Vector2 a0, a1, b0, b1;
        bool byParameters, byOrientation;
    } cases[] = {
        {"crossing", {0, 0}, {2, 2}, {0, 2}, {2, 0}, true, true},
        {"one past the other's end", {0, 0}, {2, 2}, {3, 0}, {3, 9}, false, false},
        {"sharing an end", {0, 0}, {2, 2}, {2, 2}, {5, 0}, true, true},
        {"overlapping on one line", {0, 0}, {2, 0}, {1, 0}, {3, 0}, false, true},
        {"apart on one line", {0, 0}, {1, 0}, {2, 0}, {3, 0}, false, false},
        {"parallel", {0, 0}, {2, 0}, {0, 1}, {2, 1}, false, false},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(LineIntersectsLine(c.a0, c.a1, c.b0, c.b1), c.byParameters) << c.name;
        EXPECT_EQ(LineSegmentsIntersect(c.a0, c.a1, c.b0, c.b1), c.byOrientation) << c.name;
    }
}

TEST(UtilsGeometry, RectanglesCirclesAndSpheres) {
    const engine::Rect rect{0, 0, 4, 2};
    // A segment that lies wholly inside crosses no side, yet it has to count.
    EXPECT_TRUE(LineIntersectsRect({1, 1}, {2, 1}, rect));   // inside
    EXPECT_TRUE(LineIntersectsRect({1, 1}, {9, 1}, rect));   // through a side
    EXPECT_FALSE(LineIntersectsRect({5, 0}, {9, 9}, rect));  // outside

    EXPECT_FALSE(RectOverlapsCircle2D({0, 0}, 4, 2, {5, 1}, 1));  // touching
    EXPECT_TRUE(RectOverlapsCircle2D({0, 0}, 4, 2, {5, 1}, 1.01f));
    // The corner (4, 2) is sqrt(2) = 1.414 away, just more than the radius. Comparing only the
    // circle's bounding box, which starts at x = 3.6, would wrongly report an overlap.
    EXPECT_FALSE(RectOverlapsCircle2D({0, 0}, 4, 2, {5, 3}, 1.4f));  // off the corner

    EXPECT_EQ(NearestPointOnLineSegment({0, 0, 0}, {2, 0, 0}, {1, 5, 5}), Vector3(1, 0, 0));
    // The projection falls at 3.5 times the segment's length, so it is clamped to the end.
    EXPECT_EQ(NearestPointOnLineSegment({0, 0, 0}, {2, 0, 0}, {7, 5, 0}), Vector3(2, 0, 0));
    EXPECT_EQ(NearestPointOnLineSegment({1, 1, 1}, {1, 1, 1}, {7, 5, 0}), Vector3(1, 1, 1));
    EXPECT_FALSE(LineSegmentIntersectsSphere({0, 0, 0}, {2, 0, 0}, {1, 0, 3}, 3));  // touching
    EXPECT_TRUE(LineSegmentIntersectsSphere({0, 0, 0}, {2, 0, 0}, {1, 0, 2.9f}, 3));
}

TEST(UtilsGeometry, PolygonsOverlapOnlyWhenTheyPenetrate) {
    PolygonShape square = PolygonShape::FromRect({0, 0}, {2, 2});
    PolygonShape neighbour = PolygonShape::FromRect({2, 0}, {2, 2});
    // FromRect rounds the corners by default, which would make the neighbours overlap. The radii
    // have to be cleared before the neighbour is copied into the array below.
    square.radius = neighbour.radius = 0;
    EXPECT_FALSE(PolygonShapeOverlapsShape(square, neighbour));
    // The disc reaches left to x = 0.9, which is 0.1 inside the square. It stands second, so the
    // search has to go on after the neighbour, which only touches.
    const PolygonShape both[] = {neighbour, PolygonShape::FromCircle({1.5f, 0}, 0.6f)};
    EXPECT_TRUE(PolygonShapeOverlapsShapes(square, both));
    EXPECT_FALSE(PolygonShapeOverlapsShapes(square, std::span(both, 1)));
}
