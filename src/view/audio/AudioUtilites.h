#pragma once

#include <cmath>
#include <string_view>
#include <vector>

#include "engine/math/Vector2.h"

// Loudness in its two measures, and the curves that shape it.
namespace AudioUtilites {

inline constexpr float SILENCE_DECIBELS = -80.0f;

// Straight lines through points that are listed from left to right; level beyond both ends.
using Curve = std::vector<engine::Vector2>;
float Evaluate(const Curve& curve, float x);  // an empty one gives x

float DecibelToLinear(float decibels);
float LinearToDecibel(float gain);
float GetFloat(std::string_view mixerParameter);  // 0, with an error in the log, when there is none

inline bool CheckDouble(double x) {  // true for what is no finite number
    return !std::isfinite(x);
}

}  // namespace AudioUtilites
