#pragma once

class AudioMixerManager {
  public:
    static inline float Pitch = 1.0f;  // of the simulation's sounds

    // Slow motion sounds low; standing still silences the engines.
    static void ChangeSimulationPitch(float setPitch, float duration);
};
