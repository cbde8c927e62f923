/*
 * Checks the basic 2D types: vectors, rotations and transforms, boxes, and the text they are
 * printed as. The cases concentrate on input that plain arithmetic handles badly, such as a zero
 * vector, NaN, huge angles and values exactly on an edge. Transforms are tested by going there and
 * back, so that an error in either direction shows up.
 */
#include "physics/math/Vec2.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <limits>
#include <vector>

#include "engine/core/Log.h"
#include "physics/math/Aabb.h"
#include "physics/math/Transform3.h"
#include "physics/math/Vector2s.h"

using namespace Kelo::Math;
using KeloPhysics::Aabb;
using KeloPhysics::Vector2s;

// Sorting compares the height first, and puts invalid numbers at the front.
TEST(Vec2, NormalisesWithoutDividingByZeroAndSortsByHeight) {
    EXPECT_EQ(Vec2().normalized(), Vec2());
    EXPECT_FLOAT_EQ(Vec2(3, 4).normalized().x, 0.6f);
    const float nan = std::numeric_limits<float>::quiet_NaN();
    std::vector<Vec2> points = {{1, 2}, {5, 1}, {0, 2}, {0, nan}};
    // std::sort needs a consistent order, which a plain comparison with NaN wouldn't give.
    std::sort(points.begin(), points.end(), [](Vec2 a, Vec2 b) { return a.CompareTo(b) < 0; });
    // The first point is skipped because it holds the NaN, which is unequal even to itself. Points
    // of the same height are ordered by x.
    EXPECT_EQ(std::vector<Vec2>(points.begin() + 1, points.end()),
              (std::vector<Vec2>{{5, 1}, {0, 2}, {1, 2}}));
    // Halves are rounded away from zero, so -1.25 becomes -1.3.
    EXPECT_EQ(Vec2(-1.25f, 0.04f).ToString(), "(-1.3, 0.0)");
}

TEST(Transform2, InverseAndDegrees) {
    EXPECT_EQ(Rotation2::Rotation_Slow(0), Rotation2(Vec2::right));
    // An angle above 90 degrees shows whether the quadrant is kept, as the sine alone would also
    // fit 50 degrees.
    const Transform2 t({3, -2}, 130);
    EXPECT_NEAR(t.angle_slow(), 130, 1e-4);
    EXPECT_LT(Distance(t.InvMul(t * Vec2(1, 2)), {1, 2}), 1e-6f);
    const Transform2 same = t * t.inverse_unoptimized();
    EXPECT_LT(same.position.magnitude() + Distance(same.right(), Vec2::right), 1e-6f);
    EXPECT_EQ(Transform2::CircularClipPlusMinusRange_Slow(370, 360), 10);
    // The sign of the input is kept, so the result is -10 and not 350.
    EXPECT_EQ(Transform2::CircularClipPlusMinusRange_Slow(-370, 360), -10);
    const Transform3 pose{{1, 2, 3}, engine::Quaternion::AboutZ(40)};
    EXPECT_NEAR(pose.inverse().ToTransform2().angle_slow(), -40, 1e-3);

    engine::SetLogPrinted(false);
    // Drops earlier messages, so that the count below covers only the next call.
    engine::TakeLog();
    EXPECT_EQ(Rotation2::Rotation_Slow(6e16f), Rotation2());
    const auto log = engine::TakeLog();
    ASSERT_EQ(log.size(), 1u);
    EXPECT_EQ(log[0].text, "Rotation2's angle value too high");
}

TEST(Aabb, GrowsAndOverlapsWithItsEdges) {
    Aabb box({1, 1}, 1);
    // The box covers 0 to 2 on both axes. The valid x extends it to 5, while the NaN must leave
    // the height as it was.
    box.Include({5, std::numeric_limits<float>::quiet_NaN()});
    EXPECT_EQ(box.max, Vec2(5, 2));
    EXPECT_TRUE(box.IsOverlappingY(Aabb({0, 3}, 1)));
    EXPECT_FALSE(box.IsOverlappingY(Aabb({0, 3.5f}, 1)));
    Bounds2 bounds(Vec2(1, 1), Vec2(2, 2));
    EXPECT_TRUE(bounds.Contains({2, 2}));
    bounds.Expand(1);
    // The bounds are made from a centre and a size, and grow by 1 on each side: 2 + 2 * 1 = 4.
    EXPECT_EQ(bounds.size(), Vec2(4, 4));
}

TEST(Vector2s, ItsTextHasOneDecimalLessThanThePrecisionAndNineAtMost) {
    const Vector2s v(1.5f, -0.123456789f);
    EXPECT_EQ(v.ToString(), "[1.5000, -0.1235]");  // the usual precision is 5
    EXPECT_EQ(v.ToString(0), "[2, 0]");
    EXPECT_EQ(v.ToString(1), "[2, 0]");
    // Eleven decimals are cut to nine, and the digits after the seventh significant one are filled
    // with zeros.
    EXPECT_EQ(v.ToString(12), "[1.500000000, -0.123456800]");
}
