#pragma once

#include "engine/math/Numbers.h"

// Moves a value towards a target at a speed that doesn't depend on the frame rate. `smoothing` is the share
// of the remaining distance that is covered in one second, from 0 to 1.
namespace Common::Math::Smoothing {

inline float SmoothingToInterpolationParam(float smoothing, float dt) {
    return 1.0f - engine::Pow(1.0f - smoothing, dt);
}
inline float Smooth(float source, float target, float smoothing, float dt) {
    return source + (target - source) * SmoothingToInterpolationParam(smoothing, dt);
}

}  // namespace Common::Math::Smoothing
