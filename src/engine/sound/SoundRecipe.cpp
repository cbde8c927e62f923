#include "engine/sound/SoundRecipe.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "engine/content/FieldValues.h"
#include "engine/core/Random.h"
#include "engine/math/Numbers.h"
#include "engine/sound/Mixer.h"

namespace engine {

FIELDS_OF(SoundLayer, wave, start, volume, attack, hold, decay, frequency, partials, crackles, plucked,
          finger, dullness, filter, cutoff, sharpness, tremolo, tremoloRate, vibrato, vibratoRate,
          vibratoGrowth, isHeld, strikes, every, slowing, fading, accents, tune, looseness, scatter)
FIELDS_OF(SoundRecipe, layers, loopSeconds, pitchSpread, volumeSpread, drive)

namespace {

using Samples = std::vector<float>;

constexpr float Rate = static_cast<float>(Mixer::Rate);
constexpr size_t ControlInterval = 32;  // gliding frequencies are updated after so many samples

// A value that moves through a list of numbers while a sound lasts. Each step multiplies the value by the
// same factor, because the ear hears that as even.
class Glide {
  public:
    Glide(const std::vector<float>& values, float factor, size_t length)
        : m_Length(length), m_First(values.empty() ? factor : values.front() * factor) {
        for (const float value : values) m_Logs.push_back(Log(std::max(value * factor, 1.0f)));
    }
    float At(size_t sample) const {
        if (m_Logs.size() < 2) return m_First;
        const float position =
            static_cast<float>(sample) / static_cast<float>(m_Length) * static_cast<float>(m_Logs.size() - 1);
        const size_t from = std::min(static_cast<size_t>(position), m_Logs.size() - 2);
        return Exp(LerpUnclamped(m_Logs[from], m_Logs[from + 1], position - static_cast<float>(from)));
    }

  private:
    size_t m_Length;
    float m_First;
    std::vector<float> m_Logs;
};

// A state-variable filter with trapezoidal integration, which stays stable while its cutoff changes.
class Filter {
  public:
    // `sharpness` is the resonance at the cutoff frequency.
    void Tune(float cutoff, float sharpness) {
        m_Step = Tan(Pi * std::min(cutoff, Rate * 0.45f) / Rate);
        m_Damping = 1.0f / std::max(sharpness, 0.1f);
        m_Scale = 1.0f / (1.0f + m_Step * (m_Damping + m_Step));
    }
    float Run(SoundFilter kind, float in) {
        in += 1e-18f;  // keeps the filter from ending in denormal numbers, which are very slow to calculate
        const float high = (in - (m_Damping + m_Step) * m_Band - m_Low) * m_Scale;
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
    float m_Scale = 1.0f;
    float m_Band = 0.0f;
    float m_Low = 0.0f;
};

size_t ToSamples(float seconds) {
    return static_cast<size_t>(std::max(seconds, 0.0f) * Rate);
}

// A correction for one sample before and after the jump of a saw wave. Without it, the wave would contain
// whistling tones (aliasing). `step` is the part of a wave that one sample takes.
float PolyBlep(float phase, float step) {
    if (phase < step) {
        const float t = phase / step;
        return t + t - t * t - 1.0f;
    }
    if (phase <= 1.0f - step) return 0.0f;
    const float t = (phase - 1.0f) / step;
    return t * t + t + t + 1.0f;
}

// The sine of a place in the wave. `phase` counts whole waves and must not be negative.
float SineAt(double phase) {
    constexpr size_t Size = 2048;
    static const auto table = [] {
        std::array<float, Size + 1> values{};
        for (size_t i = 0; i <= Size; i++) values[i] = Sin(2.0f * Pi * static_cast<float>(i) / Size);
        return values;
    }();
    const auto whole = static_cast<size_t>(phase * Size);
    const auto fraction = static_cast<float>(phase * Size - static_cast<double>(whole));
    return LerpUnclamped(table[whole % Size], table[whole % Size + 1], fraction);
}

float SawAt(float phase, float step) {
    return 2.0f * phase - 1.0f - PolyBlep(phase, step);
}

float WaveAt(SoundWave wave, float phase, float step) {
    switch (wave) {
        case SoundWave::Triangle:
            return 1.0f - 4.0f * std::fabs(phase - 0.5f);
        case SoundWave::Saw:
            return SawAt(phase, step);
        case SoundWave::Square:
            return SawAt(phase, step) - SawAt(phase < 0.5f ? phase + 0.5f : phase - 0.5f, step);
        default:
            return SineAt(phase);
    }
}

// The factor from one sample to the next with which the volume falls to a thousandth in this time.
float DecayFactor(float seconds) {
    // ln(0.001) is -6.9077553.
    return Exp(-6.9077553f / std::max(seconds * Rate, 1.0f));
}

size_t StrikeLength(const SoundLayer& layer) {
    return ToSamples(layer.attack + layer.hold + layer.decay) + 1;
}

// Renders one piece of a layer without gaps: either a single strike or a whole loop whose end fits its
// beginning.
class LayerRenderer {
  public:
    LayerRenderer(const SoundLayer& layer, float pitch, size_t loop)
        : m_Layer(layer),
          m_Pitch(pitch),
          m_IsEndless(loop > 0),
          m_Samples(loop > 0 ? loop : StrikeLength(layer)) {}

    Samples Render(Random& random) && {
        if (m_Layer.wave == SoundWave::Noise || m_Layer.wave == SoundWave::Crackle)
            AddNoise(random);
        else if (m_Layer.wave == SoundWave::String)
            AddString(random);
        else
            AddTones();
        if (m_Layer.filter != SoundFilter::None) ApplyFilter();
        if (m_Layer.tremolo > 0.0f) ApplyTremolo();
        if (!m_IsEndless) FadeIn();
        return std::move(m_Samples);
    }

  private:
    // Index of the sample from which the volume falls. A loop never falls.
    size_t FallStart() const {
        return m_IsEndless ? m_Samples.size() : ToSamples(m_Layer.attack + m_Layer.hold);
    }

    // A loop must contain a whole number of waves, otherwise it would click where it starts again. This is
    // the factor for the frequency that makes them fit.
    double FitFactor(double waves) const {
        return m_IsEndless && waves > 0.0 ? std::max(RoundToEven(waves), 1.0) / waves : 1.0;
    }
    double WavesPerSample(float frequency) const {
        const double step = std::max(frequency, 0.0f) / static_cast<double>(Rate);
        return step * FitFactor(step * static_cast<double>(m_Samples.size()));
    }

    // The frequency is calculated once for each block of `ControlInterval` samples.
    void AddTones() {
        const Glide frequency(m_Layer.frequency, m_Pitch, m_Samples.size());
        const double vibratoStep = WavesPerSample(m_Layer.vibratoRate);
        std::vector<float> steps;
        double waves = 0.0;
        for (size_t i = 0; i < m_Samples.size(); i += ControlInterval) {
            const float growth = m_Layer.vibratoGrowth > 0.0f
                                     ? Clamp01(static_cast<float>(i) / Rate / m_Layer.vibratoGrowth)
                                     : 1.0f;
            const float bend =
                1.0f + m_Layer.vibrato * growth * growth * SineAt(vibratoStep * static_cast<double>(i));
            steps.push_back(std::max(frequency.At(i) * bend, 0.0f) / Rate);
            waves += steps.back() * static_cast<double>(std::min(ControlInterval, m_Samples.size() - i));
        }
        if (m_Layer.partials.empty()) AddTone(steps, waves, {1.0f, 1.0f, 1.0f});
        for (const Vector3 partial : m_Layer.partials) AddTone(steps, waves, partial);
    }

    // `partial` holds the factors for frequency, volume and decay; see SoundLayer::partials.
    void AddTone(const std::vector<float>& steps, double waves, Vector3 partial) {
        const double factor = std::fabs(partial.x) * FitFactor(waves * partial.x);
        const float fall = DecayFactor(m_Layer.decay * partial.z);
        const size_t fallStart = FallStart();
        double phase = 0.0;
        float volume = partial.y;
        for (size_t i = 0; i < m_Samples.size() && std::fabs(volume) > 1e-5f; i++) {
            const double step = steps[i / ControlInterval] * factor;
            // Frequencies above half the sample rate can't be represented.
            if (step >= 0.5) return;
            m_Samples[i] +=
                WaveAt(m_Layer.wave, static_cast<float>(phase), static_cast<float>(step)) * volume;
            phase += step;
            if (phase >= 1.0) phase -= 1.0;
            if (i >= fallStart) volume *= fall;
        }
    }

    // A wave runs along the string and back, and loses a little each time.
    void AddString(Random& random) {
        const float frequency = m_Layer.frequency.empty() ? 440.0f : m_Layer.frequency.front();
        const float period = Clamp(Rate / std::max(frequency * m_Pitch, 1.0f), 4.0f, Rate / 20.0f);
        const float dullness = Clamp01(m_Layer.dullness) * 0.5f;
        // Dulling takes a part of a sample, whole samples are those of the string, and the rest is the
        // bridge's.
        const auto length = static_cast<size_t>(period - dullness - 0.2f);
        const float rest = period - dullness - static_cast<float>(length);
        const float bridge = (1.0f - rest) / (1.0f + rest), fall = Pow(DecayFactor(m_Layer.decay), period);
        Samples string = Pluck(length, random);
        float before = 0.0f, in = 0.0f, out = 0.0f;
        for (size_t i = 0, position = 0; i < m_Samples.size(); i++) {
            m_Samples[i] = string[position];
            const float dulled = LerpUnclamped(string[position], before, dullness) * fall;
            before = string[position];
            out = bridge * (dulled - out) + in;
            in = dulled;
            string[position] = out + 1e-18f;  // see Filter
            if (++position == length) position = 0;
        }
    }

    // The string's motion when the finger leaves it.
    Samples Pluck(size_t length, Random& random) const {
        const float fraction = Clamp(m_Layer.plucked, 0.02f, 0.5f),
                    touch = 1.0f - 0.97f * Clamp01(m_Layer.finger);
        Samples string(length);
        for (size_t i = 0; i < length; i++) {
            const bool isBefore = static_cast<float>(i) < fraction * static_cast<float>(length);
            string[i] = (isBefore ? 1.0f - fraction : -fraction) + 0.03f * random.Next();
        }
        const float mean = std::accumulate(string.begin(), string.end(), 0.0f) / static_cast<float>(length);
        for (float& sample : string) sample -= mean;
        // Twice round, so that the end fits the beginning.
        float soft = 0.0f;
        for (size_t i = 0; i < length * 2; i++) {
            soft += (string[i % length] - soft) * touch;
            if (i >= length) string[i - length] = soft;
        }
        return string;
    }

    void AddNoise(Random& random) {
        const bool isCrackle = m_Layer.wave == SoundWave::Crackle;
        const float fall = DecayFactor(m_Layer.decay), chance = m_Layer.crackles / Rate;
        const size_t fallStart = FallStart();
        float volume = 1.0f;
        for (size_t i = 0; i < m_Samples.size(); i++) {
            if (!isCrackle)
                m_Samples[i] = random.Next() * volume;
            else if (std::fabs(random.Next()) < chance)
                m_Samples[i] = random.Next() * volume * 8.0f;  // single peaks sound softer than steady noise
            if (i >= fallStart) volume *= fall;
        }
    }

    void ApplyFilter() {
        const size_t length = m_Samples.size();
        const Glide cutoff(m_Layer.cutoff, m_Pitch, length);
        Filter filter;
        const auto run = [&](size_t i) {
            if (i % ControlInterval == 0) filter.Tune(cutoff.At(i), m_Layer.sharpness);
            return filter.Run(m_Layer.filter, m_Samples[i]);
        };
        // Runs over the end of a loop first, so that the filter's state fits when the loop starts again.
        if (m_IsEndless)
            for (size_t i = length - std::min(length, ToSamples(0.3f)); i < length; i++) run(i);
        for (size_t i = 0; i < length; i++) m_Samples[i] = run(i);
    }

    void ApplyTremolo() {
        const double step = WavesPerSample(m_Layer.tremoloRate);
        for (size_t i = 0; i < m_Samples.size(); i++)
            m_Samples[i] *= 1.0f - m_Layer.tremolo * (0.5f + 0.5f * SineAt(step * static_cast<double>(i)));
    }

    void FadeIn() {
        const size_t length = std::min(ToSamples(std::max(m_Layer.attack, 0.001f)), m_Samples.size());
        for (size_t i = 0; i < length; i++)
            m_Samples[i] *=
                0.5f - 0.5f * SineAt(0.25 + 0.5 * static_cast<double>(i) / static_cast<double>(length));
    }

    const SoundLayer& m_Layer;
    float m_Pitch;
    bool m_IsEndless;
    Samples m_Samples;
};

// One strike of a layer as described in the recipe. Random changes come later.
struct Strike {
    float time = 0.0f;
    // In seconds; the actual delay is random.
    float maxDelay = 0.0f;
    float volume = 1.0f;
    float pitch = 1.0f;
};

std::vector<Strike> StrikesOf(const SoundLayer& layer, float loopSeconds) {
    const auto count = static_cast<size_t>(std::max(layer.strikes, 1));
    const auto inTurn = [](const std::vector<float>& values, size_t i) {
        return values.empty() ? 1.0f : values[i % values.size()];
    };
    float gap = layer.every > 0.0f ? layer.every : loopSeconds / static_cast<float>(count);
    float time = layer.start, volume = 1.0f;
    std::vector<Strike> strikes;
    for (size_t i = 0; i < count; i++) {
        if (const float accent = inTurn(layer.accents, i); accent > 0.0f)
            strikes.push_back({time, gap * layer.looseness, volume * accent, inTurn(layer.tune, i)});
        time += gap;
        gap *= layer.slowing;
        volume *= layer.fading;
    }
    return strikes;
}

// Adds samples to the sound. What goes beyond the end continues at the beginning, which is right for loops;
// other sounds are long enough for all their samples.
void AddAt(Samples& sound, size_t start, const Samples& samples, float volume) {
    size_t position = start % sound.size();
    for (const float sample : samples) {
        sound[position] += sample * volume;
        if (++position == sound.size()) position = 0;
    }
}

void AddLayer(Samples& sound, const SoundLayer& layer, float loopSeconds, float pitch, float volume,
              Random& random) {
    if (loopSeconds > 0.0f && layer.strikes <= 0)
        return AddAt(sound, ToSamples(layer.start), LayerRenderer(layer, pitch, sound.size()).Render(random),
                     volume);
    for (const Strike& strike : StrikesOf(layer, loopSeconds)) {
        const float delay = strike.maxDelay * std::fabs(random.Next());
        const float loudness = 1.0f - 0.7f * Clamp01(layer.looseness) * std::fabs(random.Next());
        const float detune = 1.0f + layer.scatter * random.Next();
        AddAt(sound, ToSamples(strike.time + delay),
              LayerRenderer(layer, pitch * strike.pitch * detune, 0).Render(random),
              volume * strike.volume * loudness);
    }
}

void NormalizePeak(Samples& sound) {
    float loudest = 1e-6f;
    for (const float sample : sound) loudest = std::max(loudest, std::fabs(sample));
    for (float& sample : sound) sample /= loudest;
}

void SoftClip(Samples& sound, float drive) {
    NormalizePeak(sound);
    for (float& sample : sound) sample /= std::sqrt(1.0f + sample * sample * drive * drive);
}

// Shifts the samples so that their mean is 0. Many short bangs can move it in one direction, and then the
// loop would thump when it starts and stops.
void RemoveDcOffset(Samples& sound) {
    const double mean = std::accumulate(sound.begin(), sound.end(), 0.0) / static_cast<double>(sound.size());
    for (float& sample : sound) sample -= static_cast<float>(mean);
}

}  // namespace

size_t SoundRecipe::Length() const {
    if (loopSeconds > 0.0f) return ToSamples(loopSeconds);
    size_t length = 0;
    for (const SoundLayer& layer : layers)
        for (const Strike& strike : StrikesOf(layer, 0.0f))
            length = std::max(length, ToSamples(strike.time + strike.maxDelay) + StrikeLength(layer));
    return length;
}

std::vector<float> SoundRecipe::Render(uint32_t variation) const {
    Samples sound(Length());
    if (sound.empty()) return sound;
    Random random(variation + 1);
    random.Next();
    const float pitch = 1.0f + pitchSpread * random.Next();
    for (const SoundLayer& layer : layers)
        AddLayer(sound, layer, loopSeconds, pitch, layer.volume * (1.0f + volumeSpread * random.Next()),
                 random);
    if (drive > 0.0f) SoftClip(sound, drive);
    if (loopSeconds > 0.0f) RemoveDcOffset(sound);
    NormalizePeak(sound);
    return sound;
}

SoundRecipe SoundRecipe::OfNote(float pitch, float seconds, float strength) const {
    SoundRecipe note = *this;
    for (SoundLayer& layer : note.layers) {
        if (layer.isHeld) layer.hold = std::max(seconds - layer.attack, 0.0f);
        if (layer.wave == SoundWave::Noise) continue;
        for (float& frequency : layer.frequency) frequency *= pitch;
        for (float& cutoff : layer.cutoff) cutoff *= std::sqrt(pitch) * (0.4f + 0.6f * strength);
        if (!layer.isHeld) layer.decay /= std::sqrt(pitch);
    }
    return note;
}

}  // namespace engine
