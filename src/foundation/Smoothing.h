#pragma once

#include "engine/math/Numbers.h"

// Approaches that don't depend on how the time is split into steps: the smoothing is the share of the
// remaining way that is covered in a second.
namespace Common::Math::Smoothing {

inline float SmoothingToInterpolationParam(float smoothing, float dt) {
    return 1.0f - engine::Pow(1.0f - smoothing, dt);
}
inline float Smooth(float source, float target, float smoothing, float dt) {
    return source + (target - source) * SmoothingToInterpolationParam(smoothing, dt);
}

}  // namespace Common::Math::Smoothing
