/*
 * Controls the mixer for the whole game: volumes, muffling, pauses and the pitch that follows the
 * simulation speed. The functions are static and work on static copies of the settings that
 * Created takes from the component, so the component has to exist before volumes or snapshots are
 * set. Volumes go from a percentage to a fraction, through the fader curve to a linear gain, and
 * to the mixer in decibels. Pausing mutes buses instead of stopping them, in two groups: the
 * ambience, and the three buses of a simulation.
 */
#include "view/audio/AudioMixerManager.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/sound/Playlist.h"
#include "engine/sound/Sound.h"
#include "view/audio/VehicleAudio.h"

FIELDS_OF(AudioMixerManager, _clearAmbience, _muffledAmbience, _faderCurve, _debug)

namespace {

constexpr const char* SimulationBuses[] = {AudioMixerManager::SIMULATION_BUS_NAME,
                                           AudioMixerManager::VEHICLE_BUS_NAME,
                                           AudioMixerManager::HYDRAULICLOOP_BUS_NAME};

void TraceMixerCall(const std::string& name) {
    // There may be no manager yet, in which case the call goes untraced.
    const AudioMixerManager* manager = AudioMixerManager::Instance;
    if (manager && manager->_debug) engine::LogInfo("AudioMixerManager." + name + "()");
}

void MuteAmbience(bool muted) {
    engine::Sound::MuteBus(AudioMixerManager::AMBIENCE_BUS_NAME, muted);
}

void MuteSimulation(bool muted) {
    for (const char* bus : SimulationBuses) engine::Sound::MuteBus(bus, muted);
}

}  // namespace

void AudioMixerManager::Created() {
    if (Instance) engine::LogError("More than one AudioMixerManager exists.");
    // The newest manager wins even after the error: it replaces Instance and the static settings
    // below.
    Instance = this;
    ClearAmbience = _clearAmbience;
    MuffledAmbience = _muffledAmbience;
    FaderCurve = _faderCurve;
}

float AudioMixerManager::GetGain(const char* parameter) {
    // The mixer holds decibels, callers work with linear factors: 0 dB is a gain of 1. SetGain is
    // the inverse.
    return AudioUtilites::DecibelToLinear(AudioUtilites::GetFloat(parameter));
}

void AudioMixerManager::SetGain(const char* parameter, float gain) {
    engine::Sound::SetMixerValue(parameter, AudioUtilites::LinearToDecibel(gain));
}

void AudioMixerManager::Set(float master, float sfx, float music, float ui) {
    SetMasterVolume(AudioUtilites::Evaluate(FaderCurve, master));
    SetMusicVolume(AudioUtilites::Evaluate(FaderCurve, music));
    SetSFXVolume(AudioUtilites::Evaluate(FaderCurve, sfx));
    SetUIVolume(AudioUtilites::Evaluate(FaderCurve, ui));
}

void AudioMixerManager::SetPercentages(int master, int sfx, int music, int ui) {
    // The cast comes before the division, because 50 / 100 in integers would be 0 instead of 0.5.
    const auto fraction = [](int volume) { return static_cast<float>(volume) / 100.0f; };
    Set(fraction(master), fraction(sfx), fraction(music), fraction(ui));
}

void AudioMixerManager::SetSFXLowpassLevel(bool muffle, float duration) {
    // A negative duration counts as 0.
    engine::Sound::ChangeSnapshot(muffle ? MuffledAmbience : ClearAmbience, std::max(duration, 0.0f));
}

void AudioMixerManager::PauseSFX() {
    TraceMixerCall(__func__);
    MuteAmbience(true);
    MuteSimulation(true);
    // Set only by this full pause. The partial pauses below leave it alone, so it can't tell
    // whether one of the two groups is muted on its own.
    m_PausedSFX = true;
}

void AudioMixerManager::UnPauseSFX() {
    TraceMixerCall(__func__);
    MuteAmbience(false);
    MuteSimulation(false);
    m_PausedSFX = false;
}

void AudioMixerManager::PauseSimulationSFX() {
    TraceMixerCall(__func__);
    MuteSimulation(true);
}

void AudioMixerManager::UnPauseSimulationSFX() {
    TraceMixerCall(__func__);
    MuteSimulation(false);
}

void AudioMixerManager::StopSimulationSFX() {
    // Mutes are not touched here, so a paused bus still needs its unpause call before the next run
    // can be heard.
    for (const char* bus : SimulationBuses) engine::Sound::StopBus(bus);
}

void AudioMixerManager::PauseNonSimulationSFX() {
    TraceMixerCall(__func__);
    MuteAmbience(true);
}

// Unmutes the ambience only; the sounds of a run return when the run continues. Also clears m_PausedSFX, so
// that the next window doesn't believe that another one has paused everything.
void AudioMixerManager::UnPauseNonSimulationSFX() {
    TraceMixerCall(__func__);
    MuteAmbience(false);
    m_PausedSFX = false;
}

void AudioMixerManager::PauseMusic() {
    TraceMixerCall(__func__);
    engine::Playlist::Pause();
}

void AudioMixerManager::UnPauseMusic() {
    TraceMixerCall(__func__);
    engine::Playlist::Resume();
}

void AudioMixerManager::ChangeSimulationPitch(float setPitch, float duration) {
    // Sounds start with pitches of their own. One that would fall below this limit keeps its pitch: at 0 it
    // would stand still.
    const float lowest = setPitch / 2.0f;
    // Passes the change, not the target, so that sounds keep their differences in pitch. From 1 to
    // 0.5 the change is -0.5 and the limit 0.25: a sound at 1.2 goes to 0.7, while one at 0.7
    // would reach 0.2 and therefore stays.
    for (const char* bus : {SIMULATION_BUS_NAME, HYDRAULICLOOP_BUS_NAME})
        engine::Sound::GlideBusPitch(bus, setPitch - Pitch, lowest, duration);
    // Only now, because both buses need the difference from the old pitch.
    Pitch = setPitch;
    // Exactly 0 is the special case. Other speeds give the vehicles their distance from normal
    // speed: 1 adds 0, and 0.5 adds -0.5.
    const bool standsStill = setPitch == 0.0f;
    // The vehicles are muted at speed 0. Their pitch only has to stay above 0.
    VehicleAudio::S_AddedPitch = standsStill ? -0.9f : setPitch - 1.0f;
    // Runs on every change of pitch, so that leaving speed 0 also unmutes the vehicles.
    engine::Sound::MuteBus(VEHICLE_BUS_NAME, standsStill);
}
