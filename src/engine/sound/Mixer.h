#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace engine {

// A sound in memory, with Mixer::Rate frames per second. A frame has one sample for each channel, one after
// the other.
struct SoundClip {
    std::vector<float> samples;
    int channels = 1;
    bool isLoop = false;
    size_t silentFrames = 0;  // length of a clip without samples, which is silent but takes its time
    // False while another thread is still writing the samples. Until then, nobody else may read them, and
    // voices wait.
    std::atomic<bool> isReady = true;

    size_t FrameCount() const { return silentFrames + samples.size() / static_cast<size_t>(channels); }
};

// Changes the samples of one voice after its volume was applied. Called on the sound thread.
class SoundEffect {
  public:
    virtual ~SoundEffect() = default;
    virtual void Process(float* samples, int frames, int channels) = 0;
};

// Mixes all playing voices. The sound thread calls Mix(), the main thread everything else. Such calls take
// effect between two blocks. Each change of volume takes a few milliseconds, because sudden changes click.
class Mixer {
  public:
    static constexpr int Rate = 48000;
    static constexpr int BlockSize = 256;

    struct VoiceSettings {
        float volume = 1.0f;
        float pitch = 1.0f;
        float pan = 0.0f;  // from -1 (left) to 1 (right)
        // From 0 (too far away to be heard) to 1 (full volume).
        float nearness = 1.0f;
        float delay = 0.0f;  // seconds until the voice starts, exact to the frame
        float fadeIn = 0.0f;
        float skipped = 0.0f;  // seconds to skip at the start of a loop
        int bus = 0;
        // If this voice is still playing, it goes on with the clip, and the other settings don't count. There
        // is no gap if the clip before takes whole blocks and plays at its normal pitch.
        uint64_t after = 0;
    };

    void SetBusCount(size_t count);

    uint64_t Start(std::shared_ptr<const SoundClip> clip, const VoiceSettings& settings);
    bool IsPlaying(uint64_t voice) const;
    size_t ClipsLeft(uint64_t voice) const;  // with the one that is playing
    void FreeEndedClips();                   // the sound thread itself never frees any
    void SetVolume(uint64_t voice, float volume);
    void SetPitch(uint64_t voice, float pitch, float seconds = 0.0f);
    void SetPanAndNearness(uint64_t voice, float pan, float nearness);
    void FadeOut(uint64_t voice, float seconds);
    // Null removes the effect. When this returns, the previous effect is no longer in use.
    void SetEffect(uint64_t voice, std::shared_ptr<SoundEffect> effect);

    void SetBusVolume(int bus, float volume, float seconds = 0.0f);
    void SetBusLowPass(int bus, float cutoff, float seconds = 0.0f);
    void PauseBus(int bus, bool paused);  // fades the bus out, then stops its voices until it goes on
    void FadeOutBus(int bus, float seconds);

    double Clock() const;  // seconds of sound that were mixed so far
    // Writes the next frames as two interleaved channels, with samples between -1 and 1.
    void Mix(float* output, int frames);

  private:
    // A value that moves evenly to its target within a number of frames.
    struct Ramp {
        float value = 0.0f;
        float target = 0.0f;
        int framesLeft = 0;
        void Set(float newTarget, float seconds);
        void Jump(float newValue) { *this = {newValue, newValue, 0}; }
        float Advance(int frames);
    };
    struct Voice {
        uint64_t id = 0;
        std::vector<std::shared_ptr<const SoundClip>> clips;
        size_t endedClips = 0;  // of these; the next one is playing
        std::shared_ptr<SoundEffect> effect;
        double position = 0.0;  // next frame of the clip, may be fractional
        int64_t framesUntilStart = 0;
        int bus = 0;
        float volume = 1.0f;
        float pan = 0.0f;
        float nearness = 1.0f;
        Ramp pitch;
        Ramp fade;
        bool isEnding = false;
        // Left and right: volume of each channel at the end of the last block, -1 before the first one.
        float left = -1.0f;
        float right = -1.0f;
        size_t ClipsLeft() const { return clips.size() - endedClips; }
    };
    struct Bus {
        Ramp volume;
        Ramp cutoff;
        bool isPaused = false;
        bool isSilent = true;  // in this block there is no voice, and no rest of sound in the filter
        // State of the low-pass filter, for each channel.
        float low[2] = {};
        std::vector<float> samples;
        void AdvanceSilently(int frames);
    };

    Voice* Find(uint64_t voice);
    void MixBlock(float* output, int frames);
    static bool ReadClip(Voice& voice, float* samples, int frames);
    static void ApplyLoudness(Voice& voice, float* samples, int frames);
    void MixVoice(Voice& voice, int frames);
    void MixBus(Bus& bus, float* output, int frames);
    void Limit(float* output, int frames);

    mutable std::mutex m_Mutex;
    std::vector<Voice> m_Voices;
    std::vector<Bus> m_Buses;
    uint64_t m_LastVoice = 0;
    int64_t m_FramesMixed = 0;
    float m_Limit = 1.0f;  // factor that keeps the sum of all sounds from clipping; recovers slowly
};

}  // namespace engine
