#pragma once

#include <string>

#include "engine/math/Color.h"

namespace Utils {

constexpr engine::Color RGBToColor(float r, float g, float b) {  // each from 0 to 255
    return {r / 255.0f, g / 255.0f, b / 255.0f};
}
// Returns the markup tag that colors the text after it: "<#RRGGBB>".
std::string ColorToHex(engine::Color color);

// Returns green for 0, yellow for values in between and red for 1, where a piece breaks.
engine::Color GetStressColor(float normalizedStress);
engine::Color HSVToRGB(float hue, float saturation, float value);  // each from 0 to 1
// The hue is in degrees, the other values are from 0 to 1.
engine::Color ColorFromHSV(float degrees, float saturation, float value, float alpha);
engine::Color ScaleBrightness(engine::Color color, float scale);
// Square of the distance between the colors, ignoring alpha.
float GetColorDistance(engine::Color c1, engine::Color c2);

}  // namespace Utils
