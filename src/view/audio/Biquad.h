#pragma once

#include <mutex>
#include <vector>

#include "engine/sound/Mixer.h"

// The half of an MFilter that works on the sound thread:
//   y = (b0 x + b1 x' + b2 x'' - a1 y' - a2 y'') / a0, with ' for the sample before.
class Biquad : public engine::SoundEffect {
  public:
    struct Coefficients {
        double b0 = 1.0, b1 = 0.0, b2 = 0.0;
        double a0 = 1.0, a1 = 0.0, a2 = 0.0;
    };

    // From any thread. A block is filtered with one whole set: half of each could make it howl.
    void Tune(const Coefficients& coefficients, float volume);
    // Filters as many channels as the first block had.
    void Process(float* samples, int frames, int channels) override;

  private:
    struct Tuning {
        Coefficients coefficients;
        float volume = 1.0f;
    };
    struct DelayedSamples {
        double zb1 = 0.0, zb2 = 0.0;  // the last two that came in
        double za1 = 0.0, za2 = 0.0;  // and that went out
    };

    Tuning GetTuning();
    static float Filter(float sample, const Tuning& tuning, DelayedSamples& delayed);

    std::mutex m_Mutex;
    Tuning m_Tuning;
    std::vector<DelayedSamples> _delayedSamples;  // one for each channel
};
