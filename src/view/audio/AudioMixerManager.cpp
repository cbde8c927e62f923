#include "view/audio/AudioMixerManager.h"

#include <algorithm>
#include <cmath>

#include "engine/sound/Sound.h"
#include "view/audio/VehicleAudio.h"

namespace {

void SetGain(const char* mixerValue, float gain) {
    constexpr float Silence = -80.0f;
    engine::Sound::SetMixerValue(mixerValue, gain > 0.0f ? 20.0f * std::log10(gain) : Silence);
}

void MuteSimulation(bool muted) {
    engine::Sound::MuteBus(AudioMixerManager::HYDRAULICLOOP_BUS_NAME, muted);
    engine::Sound::MuteBus(AudioMixerManager::SIMULATION_BUS_NAME, muted);
    engine::Sound::MuteBus(AudioMixerManager::VEHICLE_BUS_NAME, muted);
}

}  // namespace

void AudioMixerManager::Set(float master, float sfx, float music, float ui) {
    SetGain("MasterVolume", master);
    SetGain("MusicVolume", music);
    SetGain("SFXVolume", sfx);
    SetGain("UIVolume", ui);
}

void AudioMixerManager::SetPercentages(int master, int sfx, int music, int ui) {
    const auto share = [](int volume) { return static_cast<float>(volume) / 100.0f; };
    Set(share(master), share(sfx), share(music), share(ui));
}

void AudioMixerManager::SetSFXLowpassLevel(bool muffle, float duration) {
    engine::Sound::ChangeSnapshot(muffle ? "MuffledAmbience" : "ClearAmbience", std::max(duration, 0.0f));
}

void AudioMixerManager::PauseSFX() {
    PauseNonSimulationSFX();
    PauseSimulationSFX();
    m_PausedSFX = true;
}

void AudioMixerManager::UnPauseSFX() {
    UnPauseNonSimulationSFX();
    UnPauseSimulationSFX();
    m_PausedSFX = false;
}

void AudioMixerManager::PauseSimulationSFX() {
    MuteSimulation(true);
}

void AudioMixerManager::UnPauseSimulationSFX() {
    MuteSimulation(false);
}

void AudioMixerManager::PauseNonSimulationSFX() {
    engine::Sound::MuteBus(AMBIENCE_BUS_NAME, true);
}

void AudioMixerManager::UnPauseNonSimulationSFX() {
    engine::Sound::MuteBus(AMBIENCE_BUS_NAME, false);
}

void AudioMixerManager::ChangeSimulationPitch(float setPitch, float duration) {
    engine::Sound::GlideBusPitch(SIMULATION_BUS_NAME, setPitch - Pitch, duration);
    engine::Sound::GlideBusPitch(HYDRAULICLOOP_BUS_NAME, setPitch - Pitch, duration);
    Pitch = setPitch;
    const bool standsStill = setPitch == 0.0f;
    VehicleAudio::S_AddedPitch = standsStill ? -0.9f : setPitch - 1.0f;
    engine::Sound::MuteBus(VEHICLE_BUS_NAME, standsStill);
}
