/*
 * Compares the engine's own mathematics with the standard library over a range of inputs, then
 * checks the inputs for which plain C++ gives no defined or no obvious result, such as NaN,
 * infinity and crossed limits. The last test turns vectors by quaternions and converts rotations
 * to Euler angles and back.
 */
#include "engine/math/Numbers.h"

#include <gtest/gtest.h>

#include <limits>

#include "engine/math/Quaternion.h"

using namespace engine;

// The engine has its own functions, so that the physics gives the same numbers on every device.
TEST(Numbers, OwnTrigonometryAgreesWithTheLibraryToOneUnitInTheLastPlace) {
    // The library's double result is rounded to a float. Ours may be that float or its direct
    // neighbour, since nextafter goes exactly one step towards it.
    const auto close = [](float ours, double exact) {
        const float expected = static_cast<float>(exact);
        return ours == expected || std::nextafter(ours, expected) == expected;
    };
    for (float x = -40.0f; x < 40.0f; x += 0.0137f) {
        const double d = x;
        EXPECT_TRUE(close(Sin(x), std::sin(d))) << x;
        EXPECT_TRUE(close(Cos(x), std::cos(d))) << x;
        EXPECT_TRUE(close(Exp(x), std::exp(d))) << x;
        EXPECT_TRUE(close(Log(x * x), std::log(double(x * x)))) << x;
        // Squaring keeps the base from being negative. The exponent is double(0.3f), as 0.3 would
        // be a slightly different number.
        EXPECT_TRUE(close(Pow(x * x, 0.3f), std::pow(double(x * x), double(0.3f)))) << x;
        EXPECT_TRUE(close(Atan2(x, 3.0f), std::atan2(d, 3.0))) << x;
        EXPECT_TRUE(close(Atan2(2.0f, x), std::atan2(2.0, d))) << x;
        EXPECT_TRUE(close(Asin(x / 40.0f), std::asin(double(x / 40.0f)))) << x;
    }
    EXPECT_EQ(Pow(-2.0f, 3.0f), -8.0f);
    // The sign of zero counts: the result is -Pi here, and Pi for +0.
    EXPECT_TRUE(close(Atan2(-0.0f, -1.0f), std::atan2(-0.0, -1.0)));
}

TEST(Numbers, ConversionsAndClampAreDefinedForEveryInput) {
    const float nan = std::numeric_limits<float>::quiet_NaN();
    const float infinity = std::numeric_limits<float>::infinity();
    EXPECT_EQ(Clamp(2.0f, nan, nan), 2.0f);
    // With crossed limits the lower one wins.
    EXPECT_EQ(Clamp(5, 10, 0), 10);
    EXPECT_EQ(ToInt(infinity), 2147483647);
    EXPECT_EQ(ToInt(-3e9), -2147483647 - 1);
    EXPECT_EQ(ToInt(nan), 0);
    // Halves go to the even neighbour, so 2.5 becomes 2 but 3.5 becomes 4.
    EXPECT_EQ(RoundToInt(2.5), 2);
    EXPECT_EQ(RoundToInt(3.5), 4);
    EXPECT_TRUE(Approximately(0.0f, 0.0f));
    EXPECT_FALSE(Approximately(1.0f, 1.00001f));
}

// Angles like 90 and 270 around x are special: there, several angles describe the same rotation.
TEST(Quaternion, TurnsCounterClockwiseAboutZAndSurvivesEulerAngles) {
    EXPECT_EQ(Quaternion::AboutZ(90.0f) * Vector3(1.0f, 0.0f), Vector3(0.0f, 1.0f));
    EXPECT_EQ(Quaternion::LookRotation({1.0f, 0.0f, 0.0f}) * Vector3(0.0f, 0.0f, 1.0f), Vector3(1.0f, 0.0f));
    EXPECT_NEAR(Quaternion::AboutZ(-30.0f).ToEuler().z, 330.0f, 1e-3f);
    for (const Vector3 angles :
         {Vector3(10, 20, 30), Vector3(90, 50, 0), Vector3(270, 0, 0), Vector3(300, 200, 100)}) {
        const Quaternion rotation = Quaternion::FromEuler(angles);
        // Compares the rotations, because ToEuler may return other angles than those that went in.
        EXPECT_LT(AngleBetween(Quaternion::FromEuler(rotation.ToEuler()), rotation), 0.1f) << angles.x;
    }
}
