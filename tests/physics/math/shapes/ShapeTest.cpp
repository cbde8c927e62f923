/*
 * Checks the shapes themselves: their bounding boxes, surface values, vertex order, debug drawing
 * and inertia. Polygons keep their vertices clockwise, with one inverse side length for each, and
 * both lists have to stay in step when a shape is mirrored. The radius matters to some results and
 * not to others: boxes include it, while segment crossings and the inertia of a square leave it
 * out.
 */
#include "physics/math/shapes/Shape.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "physics/math/GlDrawer.h"
#include "physics/math/shapes/AabbShape.h"
#include "physics/math/shapes/Circle.h"
#include "physics/math/shapes/InertiaComputer.h"
#include "physics/math/shapes/Segment.h"
#include "physics/math/shapes/SegmentIntersection.h"
#include "physics/math/shapes/SurfaceMaterial.h"

using namespace KeloPhysics;

namespace {

void ExpectBox(const Aabb& box, Vec2 min, Vec2 max) {
    EXPECT_LT(Distance(box.min, min), 1e-5f) << box.min.x << ", " << box.min.y;
    EXPECT_LT(Distance(box.max, max), 1e-5f) << box.max.x << ", " << box.max.y;
}

void ExpectInertia(const InertiaInfo& info, Vec2 com, float area, float factor) {
    EXPECT_LT(Distance(info.com, com), 1e-5f) << info.com.x << ", " << info.com.y;
    EXPECT_NEAR(info.area, area, 1e-5f);
    EXPECT_NEAR(info.inertiaFactorAroundCom, factor, 1e-5f);
}

PolygonShape Square(Vec2 center) {
    return PolygonShape::FromRect(center, {2, 2});
}

}  // namespace

// The boxes contain the rounded corners, plus the tolerance that is passed.
TEST(Shape, BoxesHoldTheRoundedShapeWhereverItStands) {
    const Transform2 upright({1, 1}, 90.0f);
    ExpectBox(Circle(0.5f).GetAabb(upright, 0.1f), {0.4f, 0.4f}, {1.6f, 1.6f});
    ExpectBox(Segment(4, 0.1f).GetAabb(upright, 0), {0.9f, -1.1f}, {1.1f, 3.1f});
    // The turned rectangle covers x from -1 to 3 and y from 1 to 3. Its default radius of 0.5 and
    // the tolerance of 0.1 add 0.6 on each side.
    ExpectBox(PolygonShape::FromRect({1, 0}, {2, 4}).GetAabb(upright, 0.1f), {-1.6f, 0.4f}, {3.6f, 3.6f});
    // This shape ignores both the transform and the tolerance.
    ExpectBox(AabbShape({{0, 0}, {2, 2}}).GetAabb(upright, 5), {-1, -1}, {1, 1});
}

TEST(Shape, SurfaceComesFromTheMaterial) {
    Circle circle(1);
    const SurfaceMaterial ice{0.05f, 0.2f};
    circle.SetPhysicsProperties(&ice);
    EXPECT_EQ(circle.friction, 0.05f);
    EXPECT_EQ(circle.bounciness, 0.2f);
    // Without a material, the default friction and bounciness come back instead of the values of
    // the ice.
    circle.SetPhysicsProperties(nullptr);
    EXPECT_EQ(circle.friction, 0.4f);
    EXPECT_EQ(circle.bounciness, 0.0f);
}

TEST(SegmentIntersection, NeedsACrossing) {
    const Segment flat(4, 1), upright(2, 1);
    const Transform2 wTa({5, 5}, 90.0f);
    // The position is given in the space of the flat segment, but the other one keeps its world
    // rotation, so the two stand at right angles. At (1.9, 0.9) it covers heights from -0.1 to 1.9
    // and crosses; at (0, 1.1) it starts at 0.1 and misses. The radius of 1 plays no part.
    const auto cross = [&](Vec2 positionInA) {
        return SegmentIntersection::Overlap(flat, wTa, upright, {wTa * positionInA, Rotation2()});
    };
    EXPECT_TRUE(cross({1.9f, 0.9f}));
    EXPECT_FALSE(cross({2.1f, 0}));
    EXPECT_FALSE(cross({0, 1.1f}));
    EXPECT_FALSE(SegmentIntersection::Overlap(flat, {0, 0}, {0, 1}));  // the segments only touch
}

TEST(PolygonShape, MirroringKeepsItClockwise) {
    PolygonShape shape = PolygonShape::FromRect({0, 0}, {2, 4});
    EXPECT_EQ(shape.verts, (std::vector<Vec2>{{-1, 2}, {1, 2}, {1, -2}, {-1, -2}}));
    // Entry i belongs to the side that ends at vertex i, so the first is for the side from vertex
    // 3 to 0, which is 4 long.
    EXPECT_EQ(shape.invLengths, (std::vector<float>{0.25f, 0.5f, 0.25f, 0.5f}));
    // The direction is used without normalising it: vertex (1, 2) gives 1 * 1 + 2 * 0.5 = 2.
    EXPECT_EQ(shape.GetRangeAlong({1, 0.5f}).min, -2);
    EXPECT_EQ(shape.GetRangeAlong({1, 0.5f}).max, 2);
    EXPECT_FALSE(PolygonShape().GetRangeAlong({1, 0}).isValid());
    shape.FlipX(1);
    // Mirroring at x = 1 turns x into 2 - x, so -1 becomes 3. That alone would make the order
    // anticlockwise, so the list is reversed as well.
    EXPECT_EQ(shape.verts, (std::vector<Vec2>{{3, -2}, {1, -2}, {1, 2}, {3, 2}}));
    EXPECT_EQ(shape.invLengths, (std::vector<float>{0.25f, 0.5f, 0.25f, 0.5f}));
}

TEST(PolygonShape, TakesNoMoreVerticesThanTheCollisionBuffersHold) {
    engine::SetLogPrinted(false);
    PolygonShape shape;
    // All 40 points are equal, but they aren't merged, so the limit is what cuts the list.
    shape.SetFromPointCloud(std::vector<Vec2>(40));
    EXPECT_EQ(shape.verts.size(), size_t(PolygonShape::MaxNumVertices));
    EXPECT_EQ(engine::TakeLog().size(), 1u);
}

TEST(PolygonShape, DrawsItsOutlineAndDiagonals) {
    PolygonShape shape = Square({0, 0});
    shape.radius = 0;
    shape.DrawGizmos(Transform2({5, 0}, 0.0f));
    const auto& lines = Viewers::GlDrawer::Lines();
    ASSERT_EQ(lines.size(), 8u);
    // The top side, from vertex 0 to 1, is the second line, matching the order of the inverse
    // lengths.
    EXPECT_EQ(lines[1].from, engine::Vector3(4, 1));
    EXPECT_EQ(lines[1].to, engine::Vector3(6, 1));
    EXPECT_EQ(lines[4].color, engine::Color(0.5f, 0.5f, 0.5f));
}

// Inertia factors are those of mass 1. A square of 2 metres has 8 / 12, and moved by 1 metre that plus 1.
TEST(InertiaComputer, AddsPartsAboutTheirCommonCentre) {
    const PolygonShape left = Square({-1, 0}), right = Square({1, 0});
    ExpectInertia(InertiaComputer::ComputeInfoFromPolygon(right), {1, 0}, 4, 8.0f / 12);
    const Circle node(1);
    // The empty entry and the circle add nothing, so the area is that of the two squares, 4 + 4.
    const Shape* both[] = {&left, nullptr, &node, &right};
    ExpectInertia(InertiaComputer::ComputeInfoFromShapes(both), {0, 0}, 8, 20.0f / 12);

    // A polygon made from a circle does count its radius: the area is pi * r * r and the factor r
    // * r / 2.
    ExpectInertia(InertiaComputer::ComputeInfoFromPolygon(PolygonShape::FromCircle({2, 3}, 1)), {2, 3},
                  3.1415927f, 0.5f);
    ExpectInertia(InertiaComputer::ComputeInfoFromPolygon(PolygonShape::FromSegment({1, 1}, {2, 2}, 1)),
                  {0, 0}, 0, 0);

    PolygonShape repeated;
    repeated.SetFromPointCloud({{0, 1}, {2, 1}, {2, 1}, {2, -1}, {0, -1}});
    ExpectInertia(InertiaComputer::ComputeInfoFromPolygon(repeated), {1, 0}, 4, 8.0f / 12);
    PolygonShape flat;
    flat.SetFromPointCloud({{0, 0}, {1, 0}, {2, 0}});
    // The flat shape has no area to divide by, so it must leave the sum exactly as the square
    // alone gives it.
    const Shape* withFlat[] = {&flat, &right};
    ExpectInertia(InertiaComputer::ComputeInfoFromShapes(withFlat), {1, 0}, 4, 8.0f / 12);
}
