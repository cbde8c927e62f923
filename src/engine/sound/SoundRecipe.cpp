#include "engine/sound/SoundRecipe.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Dice.h"
#include "engine/math/Numbers.h"
#include "engine/sound/Mixer.h"

namespace engine {

FIELDS_OF(SoundLayer, wave, start, volume, attack, hold, decay, frequency, partials, crackles, filter, cutoff,
          sharpness, tremolo, tremoloRate)
FIELDS_OF(SoundRecipe, layers, loopSeconds, pitchSpread, volumeSpread)

namespace {

constexpr float Rate = static_cast<float>(Mixer::Rate);

// A value that goes evenly from each number of the list to the next, in steps that the ear hears as even.
class Glide {
  public:
    Glide(const std::vector<float>& values, float factor, size_t length)
        : m_Length(length), m_First(values.empty() ? factor : values.front() * factor) {
        for (const float value : values) m_Logs.push_back(Log(std::max(value * factor, 1.0f)));
    }
    float At(size_t sample) const {
        if (m_Logs.size() < 2) return m_First;
        // Loops come round again.
        const float place = static_cast<float>(sample % m_Length) / static_cast<float>(m_Length) *
                            static_cast<float>(m_Logs.size() - 1);
        const auto from = static_cast<size_t>(place);
        return Exp(LerpUnclamped(m_Logs[from], m_Logs[from + 1], place - static_cast<float>(from)));
    }

  private:
    size_t m_Length;
    float m_First;
    std::vector<float> m_Logs;
};

// Keeps its shape while the cutoff moves: a state-variable filter with trapezoidal integration.
class Filter {
  public:
    void Tune(float cutoff, float sharpness) {
        m_Step = Tan(Pi * std::min(cutoff, Rate * 0.45f) / Rate);
        m_Damping = 1.0f / std::max(sharpness, 0.1f);
    }
    float Run(SoundFilter kind, float in) {
        const float high =
            (in - (m_Damping + m_Step) * m_Band - m_Low) / (1.0f + m_Step * (m_Damping + m_Step));
        const float band = m_Step * high + m_Band;
        const float low = m_Step * band + m_Low;
        m_Band = m_Step * high + band;
        m_Low = m_Step * band + low;
        if (kind == SoundFilter::LowPass) return low;
        return kind == SoundFilter::BandPass ? band * m_Damping : high;
    }

  private:
    float m_Step = 0.0f;
    float m_Damping = 1.0f;
    float m_Band = 0.0f;
    float m_Low = 0.0f;
};

size_t ToSamples(float seconds) {
    return static_cast<size_t>(std::max(seconds, 0.0f) * Rate);
}

// The jump of a saw wave, rounded over one sample on each side so that it doesn't whistle.
float SoftenJump(float phase, float step) {
    if (phase < step) {
        const float t = phase / step;
        return t + t - t * t - 1.0f;
    }
    if (phase <= 1.0f - step) return 0.0f;
    const float t = (phase - 1.0f) / step;
    return t * t + t + t + 1.0f;
}

float WaveAt(SoundWave wave, float phase, float step) {
    switch (wave) {
        case SoundWave::Triangle:
            return 1.0f - 4.0f * std::fabs(phase - 0.5f);
        case SoundWave::Saw:
            return 2.0f * phase - 1.0f - SoftenJump(phase, step);
        default:
            return Sin(2.0f * Pi * phase);
    }
}

// What it takes from one sample to the next to fall to a thousandth in this time.
float DecayFactor(float seconds) {
    return Exp(-6.9077553f / std::max(seconds * Rate, 1.0f));
}

// What the layers of one sound have in common.
struct Setting {
    float pitch = 1.0f;
    size_t loop = 0;  // samples; 0 when the sound ends by itself
};

size_t LengthOf(const SoundLayer& layer, const Setting& setting) {
    // A loop takes two rounds: in the first its filter settles. What follows covers the seam.
    if (setting.loop > 0) return setting.loop * 2 + setting.loop / 4;
    return ToSamples(layer.attack + layer.hold + layer.decay) + 1;
}

void AddTone(std::vector<float>& samples, const SoundLayer& layer, Vector3 partial, const Setting& setting) {
    const size_t round = setting.loop > 0 ? setting.loop : samples.size();
    const Glide frequency(layer.frequency, partial.x * setting.pitch, round);
    const float fall = setting.loop > 0 ? 1.0f : DecayFactor(layer.decay * partial.z);
    const size_t full = ToSamples(layer.attack + layer.hold);
    float tuning = 1.0f;
    if (setting.loop > 0) {
        // Whole waves only, so that each round starts like the one before.
        double waves = 0.0;
        for (size_t i = 0; i < round; i++) waves += frequency.At(i) / Rate;
        tuning = static_cast<float>(std::max(RoundToEven(waves), 1.0) / waves);
    }
    double phase = 0.0;
    float volume = partial.y;
    for (size_t i = 0; i < samples.size(); i++) {
        const float step = frequency.At(i) * tuning / Rate;
        if (step >= 0.5f) return;
        samples[i] += WaveAt(layer.wave, static_cast<float>(phase), step) * volume;
        phase += step;
        if (phase >= 1.0) phase -= 1.0;
        if (i >= full) volume *= fall;
    }
}

void AddNoise(std::vector<float>& samples, const SoundLayer& layer, const Setting& setting, Dice& dice) {
    const bool isCrackle = layer.wave == SoundWave::Crackle;
    const float fall = setting.loop > 0 ? 1.0f : DecayFactor(layer.decay);
    const size_t full = ToSamples(layer.attack + layer.hold);
    const float chance = layer.crackles / Rate;
    float volume = 1.0f;
    for (size_t i = 0; i < samples.size(); i++) {
        if (!isCrackle)
            samples[i] += dice.Next() * volume;
        else if (std::fabs(dice.Next()) < chance)
            samples[i] += dice.Next() * volume * 8.0f;
        if (i >= full) volume *= fall;
    }
}

void ApplyFilter(std::vector<float>& samples, const SoundLayer& layer, const Setting& setting) {
    if (layer.filter == SoundFilter::None) return;
    constexpr size_t Retuning = 32;
    const Glide cutoff(layer.cutoff, setting.pitch, setting.loop > 0 ? setting.loop : samples.size());
    Filter filter;
    for (size_t i = 0; i < samples.size(); i++) {
        if (i % Retuning == 0) filter.Tune(cutoff.At(i), layer.sharpness);
        samples[i] = filter.Run(layer.filter, samples[i]);
    }
}

void ApplyTremolo(std::vector<float>& samples, const SoundLayer& layer, const Setting& setting) {
    if (layer.tremolo <= 0.0f) return;
    float rate = layer.tremoloRate / Rate;
    if (setting.loop > 0) {
        const auto loop = static_cast<float>(setting.loop);
        rate = std::max(RoundToEven(rate * loop), 1.0f) / loop;
    }
    for (size_t i = 0; i < samples.size(); i++) {
        const float wave = Sin(2.0f * Pi * Repeat(rate * static_cast<float>(i), 1.0f));
        samples[i] *= 1.0f - layer.tremolo * (0.5f + 0.5f * wave);
    }
}

void FadeIn(std::vector<float>& samples, float seconds) {
    const size_t length = std::min(ToSamples(std::max(seconds, 0.001f)), samples.size());
    for (size_t i = 0; i < length; i++)
        samples[i] *= 0.5f - 0.5f * Cos(Pi * static_cast<float>(i) / static_cast<float>(length));
}

// Keeps the second round. Tones fit at the seam as they are; noise runs out over the beginning.
void CloseLoop(std::vector<float>& samples, size_t loop, bool isNoise) {
    const size_t seam = isNoise ? samples.size() - 2 * loop : 0;
    for (size_t i = 0; i < seam; i++) {
        const float share = static_cast<float>(i) / static_cast<float>(seam);
        samples[loop + i] =
            samples[loop + i] * std::sqrt(share) + samples[2 * loop + i] * std::sqrt(1.0f - share);
    }
    samples.assign(samples.begin() + static_cast<ptrdiff_t>(loop),
                   samples.begin() + static_cast<ptrdiff_t>(2 * loop));
}

std::vector<float> RenderLayer(const SoundLayer& layer, const Setting& setting, Dice& dice) {
    const bool isNoise = layer.wave == SoundWave::Noise || layer.wave == SoundWave::Crackle;
    std::vector<float> samples(LengthOf(layer, setting));
    if (isNoise)
        AddNoise(samples, layer, setting, dice);
    else if (layer.partials.empty())
        AddTone(samples, layer, {1.0f, 1.0f, 1.0f}, setting);
    else
        for (const Vector3 partial : layer.partials) AddTone(samples, layer, partial, setting);
    ApplyFilter(samples, layer, setting);
    ApplyTremolo(samples, layer, setting);
    if (setting.loop > 0)
        CloseLoop(samples, setting.loop, isNoise);
    else
        FadeIn(samples, layer.attack);
    return samples;
}

}  // namespace

std::vector<float> SoundRecipe::Render(uint32_t variation) const {
    Dice dice(variation + 1);
    dice.Next();
    const Setting setting{1.0f + pitchSpread * dice.Next(), ToSamples(loopSeconds)};
    std::vector<float> sound;
    for (const SoundLayer& layer : layers) {
        const std::vector<float> samples = RenderLayer(layer, setting, dice);
        const size_t start = setting.loop > 0 ? 0 : ToSamples(layer.start);
        const float volume = layer.volume * (1.0f + volumeSpread * dice.Next());
        sound.resize(std::max(sound.size(), start + samples.size()));
        for (size_t i = 0; i < samples.size(); i++) sound[start + i] += samples[i] * volume;
    }
    float loudest = 1e-6f;
    for (const float sample : sound) loudest = std::max(loudest, std::fabs(sample));
    for (float& sample : sound) sample /= loudest;
    return sound;
}

}  // namespace engine
