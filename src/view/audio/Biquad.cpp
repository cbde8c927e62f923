/*
 * Filters interleaved samples in place. Tune replaces the coefficients and the volume together
 * under a mutex, and Process copies them once for each block, so the lock isn't held while
 * filtering. The delayed samples carry the filter's state from block to block; only Process uses
 * them, so they need no lock.
 */
#include "view/audio/Biquad.h"

#include <algorithm>

#include "view/audio/AudioUtilites.h"

void Biquad::Tune(const Coefficients& coefficients, float volume) {
    std::lock_guard lock(m_Mutex);
    m_Tuning = {coefficients, volume};
}

Biquad::Tuning Biquad::GetTuning() {
    std::lock_guard lock(m_Mutex);
    return m_Tuning;
}

void Biquad::Process(float* samples, int frames, int channels) {
    if (_delayedSamples.empty()) _delayedSamples.resize(static_cast<size_t>(channels));
    const Tuning tuning = GetTuning();
    const size_t filtered = std::min(static_cast<size_t>(channels), _delayedSamples.size());
    for (int frame = 0; frame < frames; frame++, samples += channels)
        for (size_t channel = 0; channel < filtered; channel++)
            samples[channel] = Filter(samples[channel], tuning, _delayedSamples[channel]);
}

float Biquad::Filter(float sample, const Tuning& tuning, DelayedSamples& delayed) {
    // A NaN or infinity in the delayed samples would feed back into later outputs, so it becomes 0
    // before it is stored.
    const auto finite = [](double value) { return AudioUtilites::CheckDouble(value) ? 0.0 : value; };
    const Coefficients& c = tuning.coefficients;
    const double x = finite(sample);
    const double y = finite(
        (c.b0 * x + c.b1 * delayed.zb1 + c.b2 * delayed.zb2 - c.a1 * delayed.za1 - c.a2 * delayed.za2) /
        c.a0);
    // Store y without volume and clamping: the recursion needs the filter's own output.
    delayed = {x, delayed.zb1, y, delayed.za1};
    return static_cast<float>(std::clamp(tuning.volume * y, -1.0, 1.0));
}
