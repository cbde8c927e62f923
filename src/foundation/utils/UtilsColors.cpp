/*
 * Converts colors to and from HSV and into markup, with hues as fractions of a full turn, except
 * in ColorFromHSV, which divides degrees by 360.
 */
#include "foundation/utils/UtilsColors.h"

#include "engine/math/Numbers.h"

namespace Utils {

using engine::Clamp01;
using engine::Color;

std::string ColorToHex(Color color) {
    return "<#" + color.ToHex() + ">";
}

// A stress of 0.5 gives the hue 0.175, which is 63 degrees, a yellow.
Color GetStressColor(float normalizedStress) {
    // The hue 0.35 is green, 0 is red.
    return HSVToRGB((1.0f - normalizedStress) * 0.35f, 0.7f, 0.7f);
}

Color HSVToRGB(float hue, float saturation, float value) {
    const Color color = Color::FromHsv(hue, saturation, value);
    return {Clamp01(color.r), Clamp01(color.g), Clamp01(color.b)};
}

Color ColorFromHSV(float degrees, float saturation, float value, float alpha) {
    return Color::FromHsv(degrees / 360.0f, saturation, value).WithAlpha(alpha);
}

Color ScaleBrightness(Color color, float scale) {
    float hue, saturation, value;
    color.ToHsv(hue, saturation, value);
    // The clamp stops at full brightness: a value of 0.6 scaled by 2 gives 1, not 1.2.
    return HSVToRGB(hue, saturation, Clamp01(value * scale));
}

float GetColorDistance(Color c1, Color c2) {
    const float r = c1.r - c2.r, g = c1.g - c2.g, b = c1.b - c2.b;
    return r * r + g * g + b * b;
}

}  // namespace Utils
