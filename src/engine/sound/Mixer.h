#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <vector>

namespace engine {

// A sound in memory, at Mixer::Rate. Two channels are interleaved.
struct SoundClip {
    std::vector<float> samples;
    int channels = 1;
    bool isLoop = false;
    size_t silentFrames = 0;  // in place of samples, for a sound that only has to take its time
    // Until then the samples belong to the thread that makes them, and voices wait.
    std::atomic<bool> isReady = true;

    size_t FrameCount() const { return silentFrames + samples.size() / static_cast<size_t>(channels); }
};

// Works on the samples of one voice, at its volume, on the sound thread.
class SoundEffect {
  public:
    virtual ~SoundEffect() = default;
    virtual void Process(float* samples, int frames, int channels) = 0;
};

// Adds up all voices. The main thread changes them between two blocks, never within one; every change of
// loudness takes a few milliseconds, so that nothing clicks.
class Mixer {
  public:
    static constexpr int Rate = 48000;
    static constexpr int BlockSize = 256;

    struct VoiceSettings {
        float volume = 1.0f;
        float pitch = 1.0f;
        float pan = 0.0f;  // -1 is left
        float nearness = 1.0f;
        float delay = 0.0f;  // seconds until it starts, to the sample
        float fadeIn = 0.0f;
        float skipped = 0.0f;  // seconds of a loop
        int bus = 0;
    };

    void SetBusCount(size_t count);

    uint64_t Start(std::shared_ptr<const SoundClip> clip, const VoiceSettings& settings);
    bool IsPlaying(uint64_t voice) const;
    size_t VoiceCount() const;
    void SetVolume(uint64_t voice, float volume);
    void SetPitch(uint64_t voice, float pitch, float seconds = 0.0f);
    void SetPlace(uint64_t voice, float pan, float nearness);
    void FadeOut(uint64_t voice, float seconds);
    // None takes it away. Once this returns, the old one is never called again.
    void SetEffect(uint64_t voice, std::shared_ptr<SoundEffect> effect);

    void SetBusVolume(int bus, float volume, float seconds = 0.0f);
    void SetBusLowPass(int bus, float cutoff, float seconds = 0.0f);
    void PauseBus(int bus, bool paused);  // once it is silent, its voices stand still
    void FadeOutBus(int bus, float seconds);

    double Clock() const;  // seconds that were mixed so far
    // The next frames of two interleaved channels, never beyond 1.
    void Mix(float* output, int frames);

  private:
    // Goes to its target in even steps, one for each frame.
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
        std::shared_ptr<const SoundClip> clip;
        std::shared_ptr<SoundEffect> effect;
        double place = 0.0;  // in frames of the clip
        int64_t framesUntilStart = 0;
        int bus = 0;
        float volume = 1.0f;
        float pan = 0.0f;
        float nearness = 1.0f;
        Ramp pitch;
        Ramp fade;
        bool isEnding = false;
        float left = -1.0f;  // loudness at the end of the last block; none yet
        float right = -1.0f;
    };
    struct Bus {
        Ramp volume;
        Ramp cutoff;
        bool isPaused = false;
        bool isSilent = true;  // in this block
        float low[2] = {};
        std::vector<float> samples;
        void Rest(int frames);  // while nothing plays at all
    };

    Voice* Find(uint64_t voice);
    void MixBlock(float* output, int frames);
    static bool ReadClip(Voice& voice, float* samples, int frames);
    static void ApplyLoudness(Voice& voice, float* samples, int frames);
    void AddVoice(Voice& voice, int frames);
    void AddBus(Bus& bus, float* output, int frames);
    void Limit(float* output, int frames);

    mutable std::mutex m_Mutex;
    std::vector<Voice> m_Voices;
    std::vector<Bus> m_Buses;
    uint64_t m_LastVoice = 0;
    int64_t m_FramesMixed = 0;
    float m_Limit = 1.0f;
};

}  // namespace engine
