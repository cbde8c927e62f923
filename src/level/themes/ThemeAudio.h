#pragma once

#include <array>
#include <string_view>

#include "engine/math/Vector3.h"
#include "engine/sound/Sound.h"

enum class ThemeAudioClip;

// The ambient sounds of the theme during a run: wind, birds and water.
class ThemeAudio {
  public:
    static constexpr float FADE_OUT_SECONDS = 0.5f;

    static void Play(ThemeAudioClip clip);
    static void Stop();
    static void PlayWaterSounds();
    static void StopWaterSounds();
    static void UpdateAmbienceVolume(float factor) { m_ThemeAudioInstance.SetVolume(factor); }
    static float AmbienceVolume() { return m_ThemeAudioInstance.Volume(); }
    static engine::Vector3 GetAmbientAudioOrigin();
    static std::string_view GetAudioGroupForThemeAudioClip(ThemeAudioClip clip);

  private:
    static inline engine::Voice m_ThemeAudioInstance;
    static inline std::array<engine::Voice, 3> m_WaterInstances;  // close, medium and far
};
