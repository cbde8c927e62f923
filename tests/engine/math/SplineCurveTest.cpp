/*
 * Builds small curves whose shape can be worked out by hand, and checks positions, directions,
 * normals and lengths on them. Parameters run from 0 at the start to 1 at the end of the whole
 * curve, however many points it has. Results are in world space, so the object's position and
 * scale count.
 */
#include "engine/math/SplineCurve.h"

#include <gtest/gtest.h>

#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

SplineCurve& MakeCurve(SplineKind kind, std::vector<Vector3> points) {
    SplineCurve& curve = SceneObject::Make("curve").Add<SplineCurve>();
    curve.m_Kind = kind;
    for (const Vector3 point : points) curve.m_Points.push_back({.position = point});
    return curve;
}

}  // namespace

TEST(SplineCurve, EachKindFollowsItsPoints) {
    struct Case {
        SplineKind kind;
        // The B-spline passes below its middle point: that point weighs 4/6 and its neighbours, at
        // height 0, weigh 1/6 each, so the height is 5 * 4/6 = 10/3.
        float heightInMiddle;
    } cases[] = {
        {SplineKind::Hermite, 5.0f}, {SplineKind::BSpline, 10.0f / 3.0f}, {SplineKind::Linear, 5.0f}};
    for (const Case& one : cases) {
        SplineCurve& curve = MakeCurve(one.kind, {{0.0f, 0.0f}, {5.0f, 5.0f}, {10.0f, 0.0f}});
        EXPECT_EQ(curve.Evaluate(0.0f).position, Vector3());
        EXPECT_EQ(curve.Evaluate(1.0f).position, Vector3(10.0f, 0.0f));
        EXPECT_EQ(curve.Evaluate(0.5f).position, Vector3(5.0f, one.heightInMiddle));
        // The curve runs along x here, so the normal points up, even where the linear kind has a
        // corner.
        EXPECT_EQ(curve.Evaluate(0.5f).normal, Vector3(0.0f, 1.0f));
        const SplineCurve& straight = MakeCurve(one.kind, {{1.0f, 0.0f}, {1.0f, 4.0f}});
        EXPECT_EQ(straight.Evaluate(0.25f).position, Vector3(1.0f, 1.0f));
        EXPECT_EQ(straight.Evaluate(0.25f).direction, Vector3(0.0f, 1.0f));
    }
}

TEST(SplineCurve, MeasuresAndFindsPlacesInTheWorld) {
    // A quarter of a circle. The object's scale doubles it. 0.5523 is the known length of the handles with
    // which a Bezier curve comes closest to a circle.
    SplineCurve& arc = MakeCurve(SplineKind::Bezier, {{1.0f, 0.0f}, {0.0f, 1.0f}});
    // Handles are relative to their points: this one ends at (1, 0.5523).
    arc.m_Points[0].outgoing = {0.0f, 0.5523f};
    arc.m_Points[1].incoming = {0.5523f, 0.0f};
    arc.GetTransform().SetPosition({10.0f, 0.0f, 0.0f});
    arc.GetTransform().SetLocalScale({2.0f, 2.0f, 2.0f});
    // The scaled radius is 2, and a quarter of 2 * Pi * 2 is Pi.
    EXPECT_NEAR(arc.Length(), Pi, 2e-3f);
    const Vector3 middle(10.0f + std::sqrt(2.0f), std::sqrt(2.0f));
    EXPECT_LT(Distance(arc.Evaluate(arc.ParameterAtDistance(Pi / 2.0f)).position, middle), 2e-3f);
    // This place lies on the diagonal through the circle's center (10, 0), so the middle of the
    // arc is nearest. The next one lies before the start, which gives 0.
    EXPECT_NEAR(arc.Project({15.0f, 5.0f, 0.0f}), 0.5f, 1e-3f);
    EXPECT_EQ(arc.Project({13.0f, -3.0f, 0.0f}), 0.0f);
    EXPECT_EQ(arc.ParameterAtDistance(100.0f), 1.0f);

    const SplineCurve& empty = MakeCurve(SplineKind::Hermite, {});
    EXPECT_EQ(empty.Length() + empty.Project({}), 0.0f);
}

TEST(SplineCurve, AClosedOneComesBackToItsStartWithoutAKink) {
    SplineCurve& ring =
        MakeCurve(SplineKind::Hermite, {{1.0f, 0.0f}, {0.0f, 1.0f}, {-1.0f, 0.0f}, {0.0f, -1.0f}});
    ring.m_IsClosed = true;
    // A closed curve repeats its first point as its last corner.
    EXPECT_EQ(ring.Corner(ring.CornerCount() - 1), Vector3(1.0f, 0.0f));
    // Four points make four sections when closed, so the fourth point lies at 3/4.
    EXPECT_EQ(ring.Evaluate(0.75f).position, Vector3(0.0f, -1.0f));
    for (const float end : {0.0f, 1.0f}) {
        EXPECT_EQ(ring.Evaluate(end).position, Vector3(1.0f, 0.0f));
        EXPECT_EQ(ring.Evaluate(end).direction, Vector3(0.0f, 1.0f));
    }
}
