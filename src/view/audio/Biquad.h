#pragma once

#include <mutex>
#include <vector>

#include "engine/sound/Mixer.h"

// The part of an MFilter that runs on the sound thread: a second-order filter,
// y = (b0 x + b1 x' + b2 x'' - a1 y' - a2 y'') / a0,
// where x are the input and y the output samples; ' marks the previous sample, '' the one before it.
class Biquad : public engine::SoundEffect {
  public:
    struct Coefficients {
        double b0 = 1.0, b1 = 0.0, b2 = 0.0;
        double a0 = 1.0, a1 = 0.0, a2 = 0.0;
    };

    // Can be called from any thread. Each block of samples is filtered with one complete set of coefficients,
    // because a mixture of two sets could be unstable.
    void Tune(const Coefficients& coefficients, float volume);
    // The first block decides how many channels are filtered; later blocks may have more, which then pass
    // through.
    void Process(float* samples, int frames, int channels) override;

  private:
    struct Tuning {
        Coefficients coefficients;
        float volume = 1.0f;
    };
    struct DelayedSamples {
        double zb1 = 0.0, zb2 = 0.0;  // the last two input samples
        double za1 = 0.0, za2 = 0.0;  // the last two output samples
    };

    Tuning GetTuning();
    static float Filter(float sample, const Tuning& tuning, DelayedSamples& delayed);

    std::mutex m_Mutex;
    Tuning m_Tuning;
    std::vector<DelayedSamples> _delayedSamples;  // one for each channel
};
