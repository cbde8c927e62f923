#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Vector3.h"

namespace engine {

class SceneObject;
class SoundEffect;

// One sound that was started. All calls are harmless once it has ended, or when nothing played at all.
class Voice {
  public:
    Voice() = default;
    explicit Voice(uint64_t number) : m_Number(number) {}
    explicit operator bool() const { return IsPlaying(); }
    bool IsPlaying() const;  // not any more when it fades out
    float Volume() const;
    float Pitch() const;
    float FadeOutSeconds() const;  // as its recipe has them
    void SetVolume(float volume);
    void SetPitch(float pitch);
    void SetPosition(Vector3 position);
    void FadeOut(float seconds);
    void Stop() { FadeOut(0.0f); }
    void SetEffect(std::shared_ptr<SoundEffect> effect);  // none takes it away

  private:
    uint64_t m_Number = 0;
};

struct PlayedSound {
    std::string id;
    float volume = 1.0f;
    float pitch = 1.0f;
    std::optional<Vector3> position;
};

// Sounds by their ids: `Play("ui_pop")` plays ui_pop.json of content/sounds. The empty id and "[None]" play
// nothing. Buses, mixer values and snapshots have the names of content/mixer.json; volumes there are in
// decibels.
namespace Sound {

Voice Play(std::string_view id, float volume = 1.0f, float pitch = 1.0f);
Voice PlayAt(std::string_view id, Vector3 position, float volume = 1.0f, float pitch = 1.0f);
Voice PlayOn(std::string_view id, SceneObject& carrier, float volume = 1.0f, float pitch = 1.0f);
// For music: starts that many seconds from now, to the sample, and is not remembered.
Voice PlayNote(std::string_view id, float delay, float volume, float pitch);
double Clock();  // seconds of sound that were played so far
// Everything that was asked for since the last call, also where the id has no sound: for tests.
std::vector<PlayedSound> TakePlayed();

void MuteBus(std::string_view bus, bool muted);
void PauseBus(std::string_view bus, bool paused);  // its sounds go on later where they were
bool SoloBus(std::string_view bus);  // all others fall silent; for an unknown one false, and all are heard
void StopBus(std::string_view bus);
void SetBusVolume(std::string_view bus, float volume, float seconds = 0.0f);
// Moves the pitch of all that plays there now by the same amount. What would sink below `lowest` stays as it
// is.
void GlideBusPitch(std::string_view bus, float difference, float lowest, float seconds);

std::optional<float> MixerValue(std::string_view name);
bool SetMixerValue(std::string_view name, float decibels);
bool ChangeSnapshot(std::string_view name, float seconds);

// Who hears the sounds in the world.
void SetListener(Vector3 position, Vector3 right = {1.0f, 0.0f});

// False without a sound device. The game then runs silently, and sounds take their time all the same.
bool OpenDevice();
void CloseDevice();
// In place of a device: keeps all that is mixed from now on, two channels interleaved. Sounds are then made
// inside the call that plays them, so that the same frames always give the same samples.
void StartRecording();
std::vector<float> TakeRecording();  // since the last call
void Update();                       // for the frame loop

}  // namespace Sound
}  // namespace engine
