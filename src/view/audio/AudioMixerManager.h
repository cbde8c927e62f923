#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "view/audio/AudioUtilites.h"

// Sets the volume of the mixer's buses from the player's settings, and mutes buses while the game is paused.
class AudioMixerManager : public engine::Component {
    FIELDS(AudioMixerManager)

    // In percent.
    static constexpr int DEFAULT_MASTER_VOLUME = 70;
    static constexpr int DEFAULT_SFX_VOLUME = 100;
    static constexpr int DEFAULT_MUSIC_VOLUME = 60;
    static constexpr int DEFAULT_UI_VOLUME = 80;

    // The names in content/mixer.json.
    static constexpr const char* MASTERVOL = "MasterVolume";
    static constexpr const char* SFXVOL = "SFXVolume";
    static constexpr const char* MUSICVOL = "MusicVolume";
    static constexpr const char* UIVOL = "UIVolume";
    static constexpr const char* AMBIENCE_BUS_NAME = "Ambience";
    static constexpr const char* SIMULATION_BUS_NAME = "Simulation";
    static constexpr const char* HYDRAULICLOOP_BUS_NAME = "Sim - HydraulicLoop";
    static constexpr const char* VEHICLE_BUS_NAME = "Sim - Vehicle";

    static inline engine::Ref<AudioMixerManager> Instance;
    static inline std::string ClearAmbience, MuffledAmbience;
    static inline AudioUtilites::Curve FaderCurve;
    static inline float Pitch = 1.0f;  // of the sounds of a run, which follow its speed
    // True from PauseSFX on, which mutes the ambience and the run; the other Pause functions don't set this
    // flag.
    static inline bool m_PausedSFX = false;

    std::string _clearAmbience, _muffledAmbience;  // names of mixer snapshots
    AudioUtilites::Curve _faderCurve;              // from a slider's position (0 to 1) to a gain
    bool _debug = false;

    void Created() override;

    // Linear gains; 1 is the full volume.
    static float MasterVolume() { return GetGain(MASTERVOL); }
    static float MusicVolume() { return GetGain(MUSICVOL); }
    static float SFXVolume() { return GetGain(SFXVOL); }
    static float UIVolume() { return GetGain(UIVOL); }
    static void SetMasterVolume(float gain) { SetGain(MASTERVOL, gain); }
    static void SetMusicVolume(float gain) { SetGain(MUSICVOL, gain); }
    static void SetSFXVolume(float gain) { SetGain(SFXVOL, gain); }
    static void SetUIVolume(float gain) { SetGain(UIVOL, gain); }

    // The player's settings, each from 0 to 1.
    static void Set(float master, float sfx, float music, float ui);
    // Each from 0 to 100, as in the profile.
    static void SetPercentages(int master, int sfx, int music, int ui);
    static void SetSFXLowpassLevel(bool muffle, float duration);  // `duration`: seconds of the change

    // PauseSimulationSFX mutes the run, PauseNonSimulationSFX the ambience, and PauseSFX both.
    static void PauseSFX();
    static void UnPauseSFX();
    static void PauseSimulationSFX();
    static void UnPauseSimulationSFX();
    static void StopSimulationSFX();  // ends the run's sounds for good
    static void PauseNonSimulationSFX();
    static void UnPauseNonSimulationSFX();
    static void PauseMusic();
    static void UnPauseMusic();

    // Adapts the sounds of a run to the simulation's speed: slow motion lowers their pitch, and at speed 0
    // the engines are muted.
    static void ChangeSimulationPitch(float setPitch, float duration);

  private:
    static float GetGain(const char* parameter);
    static void SetGain(const char* parameter, float gain);
};
