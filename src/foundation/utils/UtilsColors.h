#pragma once

#include <string>

#include "engine/math/Color.h"

namespace Utils {

constexpr engine::Color RGBToColor(float r, float g, float b) {
    return {r / 255.0f, g / 255.0f, b / 255.0f};
}
// The tag that colors the text behind it: "<#RRGGBB>".
std::string ColorToHex(engine::Color color);

// From green at 0 through yellow to red at 1.
engine::Color GetStressColor(float normalizedStress);
engine::Color HSVToRGB(float hue, float saturation, float value);  // each from 0 to 1
engine::Color ColorFromHSV(float degrees, float saturation, float value, float alpha);
engine::Color ScaleBrightness(engine::Color color, float scale);
float GetColorDistance(engine::Color c1, engine::Color c2);  // squared, without alpha

}  // namespace Utils
