#pragma once

// How loud everything is, and what keeps silent while the game stands still.
class AudioMixerManager {
  public:
    // Of 100.
    static constexpr int DEFAULT_MASTER_VOLUME = 70;
    static constexpr int DEFAULT_SFX_VOLUME = 100;
    static constexpr int DEFAULT_MUSIC_VOLUME = 60;
    static constexpr int DEFAULT_UI_VOLUME = 80;

    static constexpr const char* AMBIENCE_BUS_NAME = "Ambience";
    static constexpr const char* SIMULATION_BUS_NAME = "Simulation";
    static constexpr const char* HYDRAULICLOOP_BUS_NAME = "Sim - HydraulicLoop";
    static constexpr const char* VEHICLE_BUS_NAME = "Sim - Vehicle";

    static inline float Pitch = 1.0f;  // of the simulation's sounds
    static inline bool m_PausedSFX = false;

    // Each from 0 to 1. There is no fader curve yet: a setting is the gain itself.
    static void Set(float master, float sfx, float music, float ui);
    static void SetPercentages(int master, int sfx, int music, int ui);  // as the profile holds them
    static void SetSFXLowpassLevel(bool muffle, float duration);

    static void PauseSFX();
    static void UnPauseSFX();
    static void PauseSimulationSFX();
    static void UnPauseSimulationSFX();
    static void PauseNonSimulationSFX();
    static void UnPauseNonSimulationSFX();

    // Slow motion sounds low; standing still silences the engines.
    static void ChangeSimulationPitch(float setPitch, float duration);
};
