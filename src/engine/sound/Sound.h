#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector3.h"

namespace engine {

class SceneObject;
class SoundEffect;

// A sound that was started. All functions are safe to call after it has ended, and also if nothing was
// played.
class Voice {
  public:
    Voice() = default;
    explicit Voice(uint64_t number) : m_Number(number) {}
    explicit operator bool() const { return IsPlaying(); }
    bool IsPlaying() const;  // false as soon as the sound fades out
    float Volume() const;
    float Pitch() const;
    float FadeOutSeconds() const;  // as set in the sound's content file
    void SetVolume(float volume);
    void SetPitch(float pitch);
    void SetPosition(Vector3 position);
    void FadeOut(float seconds);
    void Stop() { FadeOut(0.0f); }
    void SetEffect(std::shared_ptr<SoundEffect> effect);  // null removes the effect

    // For music, which isn't listed in TakePlayed(): the samples that `make` returns follow what the voice
    // plays already, or start it. `make` runs on a thread of its own, and the voice waits for it. Without a
    // device it runs inside the call, or not at all if nothing is recorded, and then the portion is silent.
    void AddPortion(std::string_view bus, size_t frames, std::function<std::vector<float>()> make);
    size_t PortionsLeft() const;  // with the one that is playing

  private:
    uint64_t m_Number = 0;
};

// A call of Play, PlayAt or PlayOn, kept for tests.
struct PlayedSound {
    std::string id;
    float volume = 1.0f;
    float pitch = 1.0f;
    std::optional<Vector3> position;
};

// Plays sounds by their ids: "ui_pop" is the file ui_pop.json in any folder below content/sounds. An empty id
// or "[None]" plays nothing. Buses, mixer values and snapshots are defined in content/mixer.json; mixer
// values are in decibels.
namespace Sound {

// Play is for sounds without a place, such as clicks. PlayAt plays at a place in the level, and PlayOn
// follows an object.
Voice Play(std::string_view id, float volume = 1.0f, float pitch = 1.0f);
Voice PlayAt(std::string_view id, Vector3 position, float volume = 1.0f, float pitch = 1.0f);
Voice PlayOn(std::string_view id, SceneObject& carrier, float volume = 1.0f, float pitch = 1.0f);
double Clock();  // seconds of sound that were mixed so far
// For tests: all sounds that were requested since the last call, even if their ids are unknown.
std::vector<PlayedSound> TakePlayed();

void MuteBus(std::string_view bus, bool muted);    // muted sounds go on unheard
void PauseBus(std::string_view bus, bool paused);  // paused sounds continue at the same place later
// Silences all other buses; an unknown name makes all buses audible again and returns false.
bool SoloBus(std::string_view bus);
void StopBus(std::string_view bus);  // ends all of its sounds
void SetBusVolume(std::string_view bus, float volume, float seconds = 0.0f);
// Changes the pitch of all sounds that are playing on the bus by the same amount. Sounds whose pitch would
// fall below `lowest` keep theirs.
void GlideBusPitch(std::string_view bus, float difference, float lowest, float seconds);

std::optional<float> MixerValue(std::string_view name);
bool SetMixerValue(std::string_view name, float decibels);
bool ChangeSnapshot(std::string_view name, float seconds);

// The place from which sounds in the world are heard, and the direction to its right.
void SetListener(Vector3 position, Vector3 right = {1.0f, 0.0f});

// Returns false if there is no sound device. The game is silent then, but sounds still take their time.
bool OpenDevice();
bool HasDevice();
void CloseDevice();
// Records all that is mixed from now on, as two interleaved channels, while there is no device. Clips are
// then rendered inside the call that plays them, so that the same frames always give the same samples.
void StartRecording();
std::vector<float> TakeRecording();  // returns what was recorded since the last call
void Update();                       // called by the frame loop

}  // namespace Sound
}  // namespace engine
