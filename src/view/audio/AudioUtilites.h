#pragma once

#include <cmath>
#include <string_view>
#include <vector>

#include "engine/math/Vector2.h"

// Converts between linear gain and decibels, and evaluates volume curves.
namespace AudioUtilites {

inline constexpr float SILENCE_DECIBELS = -80.0f;

// Points joined by straight lines, listed with ascending x. Constant beyond both ends.
using Curve = std::vector<engine::Vector2>;
float Evaluate(const Curve& curve, float x);  // x itself for an empty curve

float DecibelToLinear(float decibels);
float LinearToDecibel(float gain);
// In decibels; 0, with a logged error, if there is no such parameter.
float GetFloat(std::string_view mixerParameter);

inline bool CheckDouble(double x) {  // true for infinity and NaN
    return !std::isfinite(x);
}

}  // namespace AudioUtilites
