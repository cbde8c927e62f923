#pragma once

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/sound/Mixer.h"

// The highest sample, where 1 is full scale.
inline float PeakOf(const std::vector<float>& samples) {
    float peak = 0.0f;
    for (const float sample : samples) peak = std::max(peak, std::fabs(sample));
    return peak;
}

// The loudness of the loudest fifth of a second, in decibels below full scale.
inline float LoudnessOf(const std::vector<float>& samples, int channels = 1) {
    const auto window = static_cast<size_t>(engine::Mixer::Rate / 5 * channels);
    const float* values = samples.data();
    double sum = 0.0, loudest = 1e-12;
    for (size_t i = 0, count = samples.size(); i < count; i++) {
        sum += values[i] * values[i];
        if (i >= window) sum -= values[i - window] * values[i - window];
        if (sum > loudest) loudest = sum;
    }
    return static_cast<float>(10.0 * std::log10(loudest / static_cast<double>(window)));
}
