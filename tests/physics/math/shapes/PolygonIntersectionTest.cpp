/*
 * Compares the functions that find the closest features, points and distance of two rounded convex
 * shapes. Fixed cases with results worked out by hand come first, then 400 generated pairs on
 * which the different ways to get the distance have to agree. A feature found by one function is
 * passed on to another that computes the distance from it. Distances are between the rounded
 * surfaces and negative when these overlap, whereas Overlap looks only at the polygons without
 * their radius.
 */
#include "physics/math/shapes/PolygonIntersection.h"

#include <gtest/gtest.h>

#include "engine/math/Numbers.h"

using namespace Kelo::Collide;
using KeloPhysics::Feature;

namespace {

PolygonShape Rounded(PolygonShape shape, float radius) {
    shape.radius = radius;
    return shape;
}

// Makes a regular polygon whose corners lie at the given distance from the origin. Two corners
// give a flat shape, in effect a segment.
PolygonShape Regular(int corners, float size, float radius) {
    PolygonShape shape;
    shape.radius = radius;
    std::vector<Vec2> verts;
    for (int i = 0; i < corners; ++i) {
        // The angle is negative so that the vertices run clockwise, the same order that FromRect
        // uses.
        const float angle = -2 * engine::Pi * float(i) / float(corners);
        verts.push_back({size * engine::Cos(angle), size * engine::Sin(angle)});
    }
    shape.SetFromPointCloud(verts);
    return shape;
}

}  // namespace

TEST(PolygonIntersection, FindsTheClosestPoints) {
    const PolygonShape square = Rounded(PolygonShape::FromRect({0, 0}, {2, 2}), 0);
    const PolygonShape smallDisc = PolygonShape::FromCircle({0, 0}, 0.12f);
    const PolygonShape disc = PolygonShape::FromCircle({0, 0}, 0.5f);
    const PolygonShape discAside = PolygonShape::FromCircle({1, 0}, 1);
    const SegmentPolygon segment(4, 0.1f);
    const SegmentPolygon withoutLength(0, 0.5f);
    // The normal points from A to B in the space of A, and the distance has both radii taken off.
    // For the disc off a corner, (1.3, 1.4) - (1, 1) = (0.3, 0.4) has length 0.5, and 0.5 - 0.12 =
    // 0.38.
    const struct {
        const char* name;
        PolygonView a, b;
        Vec2 positionOfB;
        Vec2 normal;
        float distance;
    } cases[] = {
        {"side against side", square, square, {1.9f, 0.2f}, {1, 0}, -0.1f},
        {"corner against corner", square, square, {5, 6}, {0.6f, 0.8f}, 5},
        {"disc off a corner", square, smallDisc, {1.3f, 1.4f}, {0.6f, 0.8f}, 0.38f},
        {"disc in a side", square, disc, {0.2f, 1.4f}, {0, 1}, -0.1f},
        {"segment below", square, segment, {0, -1.5f}, {0, -1}, 0.4f},
        {"segment above", square, segment, {0, 1.5f}, {0, 1}, 0.4f},
        {"two discs", discAside, disc, {4, 4}, {0.6f, 0.8f}, 3.5f},
        {"disc against a segment without length", disc, withoutLength, {0, 2}, {0, 1}, 1},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        const ClosestPointProcess closest = PolygonIntersection::CalcClosestPoint(
            PolygonCollisionProcess(c.a, {}, c.b, {c.positionOfB, Kelo::Math::Rotation2()}));
        EXPECT_NEAR(closest.distance, c.distance, 1e-5f);
        EXPECT_LT(Distance(closest.normalInLocalA, c.normal), 1e-5f);
    }
}

TEST(PolygonIntersection, NamesTheFeatureNearestTheMiddle) {
    const PolygonShape tall = Rounded(PolygonShape::FromRect({0, 0}, {2, 3}), 0);
    const PolygonShape square = Rounded(PolygonShape::FromRect({0, 0}, {2, 2}), 0);
    const PolygonCollisionProcess process(tall, {}, square, Transform2({1.9f, 0.2f}, 0.0f));
    const ClosestPointProcess closest = PolygonIntersection::CalcClosestPoint(process);
    // The feature is the right side of A, from vertex 1 to 2, with vertex 3 of B. Both left
    // corners of B are equally deep, at heights -0.8 and 1.2, and the one closer to the middle of
    // A is chosen.
    EXPECT_EQ(closest.feature, (Feature{Feature::Type::EdgePoint, 1, 2, 3}));
    EXPECT_NEAR(closest.distance, -0.1f, 1e-5f);
    EXPECT_EQ(closest.normalInLocalA, Vec2(1, 0));
    EXPECT_LT(Distance(closest.pointInLocalA, {1, -0.8f}), 1e-5f);
    // The point is in the space of B, which isn't turned, so adding the position of B is enough to
    // compare it in the space of A.
    EXPECT_LT(Distance(closest.pointInLocalB + Vec2(1.9f, 0.2f), {0.9f, -0.8f}), 1e-5f);
    float separation = 0;
    EXPECT_EQ(PolygonIntersection::CalcClosestFeature(process, separation), closest.feature);
}

// A repeated vertex makes a side of no length, which has no direction. It has to be ignored.
TEST(PolygonIntersection, IgnoresRepeatedVertices) {
    const PolygonShape square = Rounded(PolygonShape::FromRect({0, 0}, {2, 2}), 0);
    // Copied from the square to take over its radius of 0, which the distance of -0.5 below relies
    // on.
    PolygonShape repeated = square;
    repeated.SetFromPointCloud({{-1, 1}, {1, 1}, {1, 1}, {1, -1}, {-1, -1}});
    const Transform2 beside({1.5f, 0}, 0.0f);
    EXPECT_TRUE(PolygonIntersection::Overlap(repeated, {}, square, beside));
    EXPECT_NEAR(PolygonIntersection::CalcClosestPoint({repeated, {}, square, beside}).distance, -0.5f, 1e-5f);
}

// Pairs of shapes in many positions. Each function that tells their distance has to give the same result,
// also with the shapes swapped.
TEST(PolygonIntersection, AgreesWithItselfFromEverySide) {
    int overlapping = 0;
    for (int i = 0; i < 400; ++i) {
        SCOPED_TRACE(i);
        // The remainders have different periods, so that corner counts, sizes, radii and angles
        // are combined in many ways.
        const PolygonShape a = Regular(3 + i % 7, 1 + 0.1f * float(i % 11), 0.05f);
        const PolygonShape b = Regular(2 + i % 5, 1.5f, 0.1f * float(i % 3));
        const Transform2 wTa({0.3f, -0.2f}, float(i * 37));
        // The centres move from 0.5 to 4.49 metres apart, in a direction that changes with each
        // pair. Early pairs therefore overlap, and the last ones are out of reach of each other.
        const Transform2 wTb(wTa.position + Transform2({}, float(i * 71)) * Vec2(0.5f + float(i) / 100, 0),
                             float(i * 13));
        const ClosestPointProcess ab = PolygonIntersection::CalcClosestPoint({a, wTa, b, wTb});
        const ClosestPointProcess ba = PolygonIntersection::CalcClosestPoint({b, wTb, a, wTa});
        EXPECT_NEAR(ab.distance, ba.distance, 1e-4f);
        EXPECT_NEAR(ab.normalInLocalA.magnitude(), 1, 1e-4f);

        const bool isOverlapping = PolygonIntersection::Overlap(a, wTa, b, wTb);
        // Adding the radii back gives the distance of the bare polygons, which is what Overlap
        // judges.
        const float gap = ab.distance + a.radius + b.radius;
        // Closer to zero than this, rounding may decide either way, so the answer isn't compared.
        if (std::fabs(gap) > 1e-4f) {
            EXPECT_EQ(isOverlapping, gap < 0);
        }
        overlapping += isOverlapping;

        // Each point is in the space of its own shape, so both are brought to world space first.
        // The normal is in the space of A and needs only the rotation.
        const Vec2 between = wTb * ab.pointInLocalB - wTa * ab.pointInLocalA;
        if (!isOverlapping) {
            EXPECT_LT(Distance(between, wTa.rotation * ab.normalInLocalA * ab.distance), 1e-4f);
        }
        Vec2 normal;
        EXPECT_NEAR(PolygonIntersection::CalcFeatureDistance(ab.feature, {a, wTa, b, wTb}, normal),
                    ab.distance, 1e-4f);
        float separation = 0;
        // This fills in the separation, which the next call needs together with the feature.
        const Feature exact = PolygonIntersection::CalcClosestFeature({a, wTa, b, wTb}, separation);
        EXPECT_NEAR(PolygonIntersection::CalcClosestPoint_FromEdgeFeature(exact, separation, {a, wTa, b, wTb})
                        .distance,
                    ab.distance, 1e-4f);
    }
    // About as many pairs overlap as don't, so both cases are tested.
    EXPECT_GT(overlapping, 50);
    EXPECT_LT(overlapping, 350);
}
