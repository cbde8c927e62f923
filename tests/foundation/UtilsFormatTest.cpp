/*
 * Compares what the helpers in Utils return with fixed expected values, many of them at points
 * where rounding or a limit switches the result. The three tests share nothing and need no set-up.
 * Texts must match exactly, while computed colours may differ by a tiny distance, since their
 * channels are floats.
 */
#include "foundation/utils/UtilsFormat.h"

#include <gtest/gtest.h>

#include "foundation/utils/UtilsColors.h"
#include "foundation/utils/UtilsNumbers.h"

using namespace Utils;

// Numbers just below and above a rounding limit, and the highest values, which mean "unlimited".
TEST(UtilsFormat, ValuesAsThePlayerSeesThem) {
    // The helpers don't round halves alike. One decimal place rounds them away from zero (0.25
    // gives 0.3), angles and whole percentages go to the even neighbour (2.5 gives 2, 3.5 gives
    // 4). As a float, 0.35 lies slightly below 0.35 and must still give 0.4.
    const std::pair<std::string, std::string> cases[] = {
        {FormatOneDecimalPlace(0.25f), "0.3"},
        {FormatOneDecimalPlace(0.35f), "0.4"},
        {FormatOneDecimalPlace(-0.25f), "-0.3"},
        {FormatOneDecimalPlace(-0.04f), "0.0"},
        {FormatOneDecimalPlace(9.96f), "10.0"},
        {FormatOneDecimalPlace(123456789.0f), "123456800.0"},
        {FormatOneDecimalPlace_Floor(0.29f), "0.2"},
        {FormatOneDecimalPlace_Floor(2.99f), "2.9"},
        {FormatTwoDecimalPlaces(0.005f), "0.01"},
        {FormatDistance(12.345f), "12.35 m"},
        {FormatSpeed(3), "3.0 m/s"},
        {FormatAcceleration(9.81f), "9.8 m/s²"},
        {FormatWeight(0), "0.0 Wu"},
        {FormatAngle(2.5f), "2º"},
        {FormatAngle(3.5f), "4º"},
        {FormatPercentage(0.125f), "12%"},
        {FormatPercentageToOneDecimalPlace(0.1235f), "12.4%"},
        {FormatIntegerWithCommas(-123456), "-123,456"},
        {FormatCash(0), "$0"},
        {FormatCash(9999999), "$9,999,999"},
        {FormatCash(10000000), "Unlimited"},
        {FormatCash(-1), "Unlimited"},
        {FormatMaterialBudget(99), "99"},
        {FormatMaterialBudget(100), "Unlimited"},
        {FormatVariant(0, 3), "Style 1 of 3"},
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(text, expected);
}

TEST(UtilsNumbers, LettersAndRoundedComparisons) {
    // There is no digit for zero, so Z is followed by AA: 53 is 2 * 26 + 1, which gives BA, and
    // 703 is 676 + 26 + 1, which gives AAA.
    for (const auto& [value, letters] : {std::pair(0, ""), std::pair(26, "Z"), std::pair(27, "AA"),
                                         std::pair(53, "BA"), std::pair(702, "ZZ"), std::pair(703, "AAA")})
        EXPECT_EQ(IntToLetters(value), letters);
    // In steps of a hundredth, 1.004 and 0.996 both round to 100, while 1.01 becomes 101.
    EXPECT_TRUE(ApproximatelyEquals(1.004f, 0.996f, 100));
    EXPECT_FALSE(ApproximatelyEquals(engine::Vector2(1, 1), engine::Vector2(1, 1.01f), 100));
    // A difference of 0.004 counts as equal here, so "less" is false and "greater or equal" is
    // true.
    EXPECT_FALSE(FloatLessThan(1.0f, 1.004f));
    EXPECT_TRUE(FloatGreaterOrEqualThan(1.0f, 1.004f));
    EXPECT_EQ(RoundToNearestMultipleOf(0.37f, 0.25f), 0.25f);
    // Covers nearly a full turn on both sides of zero.
    for (float x = -6; x < 6; x += 0.1f) EXPECT_NEAR(LowResSin(x), engine::Sin(x), 0.06f);
}

TEST(UtilsColors, StressGoesFromGreenToRed) {
    const auto expectNear = [](engine::Color color, float r, float g, float b) {
        EXPECT_LT(GetColorDistance(color, {r, g, b}), 1e-5f) << color.ToHex();
    };
    // The hue falls evenly from about 126 degrees through 63 to 0, at a constant saturation and
    // brightness of 0.7.
    expectNear(GetStressColor(0), 0.21f, 0.7f, 0.259f);
    expectNear(GetStressColor(0.5f), 0.676f, 0.7f, 0.21f);
    expectNear(GetStressColor(1), 0.7f, 0.21f, 0.21f);
    // HSVToRGB takes the hue as a part of a full turn, so 1 is red again like 0. ColorFromHSV
    // takes degrees, where 240 is blue.
    EXPECT_EQ(HSVToRGB(1, 0.5f, 0.5f), HSVToRGB(0, 0.5f, 0.5f));
    expectNear(ColorFromHSV(240, 1, 0.5f, 0.3f), 0, 0, 0.5f);
    expectNear(ScaleBrightness({0.2f, 0.4f, 0.1f}, 2), 0.4f, 0.8f, 0.2f);
    EXPECT_EQ(ColorToHex(RGBToColor(255, 128, 0)), "<#FF8000>");
}
