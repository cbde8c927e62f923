/*
 * Converts between decibels and linear gain, reads mixer parameters and interpolates volume
 * curves, without keeping any state.
 */
#include "view/audio/AudioUtilites.h"

#include <algorithm>

#include "engine/core/Log.h"
#include "engine/math/Numbers.h"
#include "engine/sound/Sound.h"

namespace AudioUtilites {

float Evaluate(const Curve& curve, float x) {
    if (curve.empty()) return x;
    // Because the comparison is strict, an x equal to a point's x falls in the segment starting
    // there, and the division below never sees a zero width, even if two points share an x.
    const auto after = std::ranges::find_if(curve, [x](engine::Vector2 point) { return point.x > x; });
    if (after == curve.begin()) return curve.front().y;
    if (after == curve.end()) return curve.back().y;
    const engine::Vector2 before = *(after - 1);
    return engine::Lerp(before.y, after->y, (x - before.x) / (after->x - before.x));
}

float DecibelToLinear(float decibels) {
    // 20 dB are a factor of 10: -20 gives 0.1, and -80 gives 0.0001 rather than 0.
    return std::pow(10.0f, decibels / 20.0f);
}

float LinearToDecibel(float gain) {
    return gain > 0.0f ? 20.0f * std::log10(gain) : SILENCE_DECIBELS;
}

float GetFloat(std::string_view mixerParameter) {
    const std::optional<float> value = engine::Sound::MixerValue(mixerParameter);
    if (!value) engine::LogError("Mixer param '" + std::string(mixerParameter) + "' didn't exist in mixer");
    return value.value_or(0.0f);
}

}  // namespace AudioUtilites
