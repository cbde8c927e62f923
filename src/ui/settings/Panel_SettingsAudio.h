#pragma once

#include <array>

#include "engine/scene/Component.h"

namespace engine {
class Label;
class Slider;
class Toggle;
}  // namespace engine

// The settings' tab for volumes. Moving a slider changes the volume at once; it is stored on OK.
class Panel_SettingsAudio : public engine::Component {
    FIELDS(Panel_SettingsAudio)
    engine::Ref<engine::Slider> m_MasterVolumeSlider, m_SFXVolumeSlider, m_MusicVolumeSlider,
        m_UIVolumeSlider;
    engine::Ref<engine::Label> m_MasterVolumePreview, m_SFXVolumePreview, m_MusicVolumePreview,
        m_UIVolumePreview;
    engine::Ref<engine::Toggle> m_SirenAudioToggle;

    void OnEnableManual();
    void OnDisableManual();
    void Apply();
    static void SetMixerFromProfile();

    void Created() override;

  private:
    std::array<engine::Slider*, 4> Sliders() const;
    void SetMixerFromSliders() const;
};
