#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "view/AsyncCapture.h"

namespace engine {
class Button;
class DropDown;
class Label;
class Slider;
class Toggle;
}  // namespace engine

enum class PipOption : int;

// The settings' tab for everything else: language, camera speeds and the magnifier. Its two reset buttons
// take effect at once, not on OK.
class Panel_SettingsOther : public engine::Component {
    FIELDS(Panel_SettingsOther)
    engine::Ref<engine::DropDown> m_LanguageDropdown, m_PipDropdown, m_PipLocationDropdown;
    engine::Ref<engine::Slider> m_MouseWheelSpeedSlider, m_CameraRotateSpeedSlider, m_CameraPanSpeedSlider;
    engine::Ref<engine::Label> m_MouseWheelSpeedPreview, m_CameraRotateSpeedPreview, m_CameraPanSpeedPreview;
    engine::Ref<engine::Toggle> m_LoadAutoSaveToggle;
    engine::Ref<engine::Toggle> m_ReplaysToggle;  // hidden, because this edition records no replays
    engine::Ref<engine::Button> m_ResetNotifications, m_ResetCampaignProgress;

    void StartManual();
    void OnEnableManual();
    void OnDisableManual();
    void Apply();

    static AsyncCaptureQuality GetReplayQuality(float value);
    static float GetSliderValueFromReplayQuality(AsyncCaptureQuality quality);
    static std::string GetReplayQualityLabel(float value);

  private:
    void FillDropdowns() const;
    void ApplyLanguage() const;

    // The setting for the device (mouse or finger) with which the tab was opened.
    PipOption* m_PipOption = nullptr;
};
