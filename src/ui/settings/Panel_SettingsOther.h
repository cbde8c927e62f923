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

// The settings' tab for all the rest: language, camera speeds, the magnifier, and two ways to start over,
// which don't wait for OK.
class Panel_SettingsOther : public engine::Component {
    FIELDS(Panel_SettingsOther)
    engine::Ref<engine::DropDown> m_LanguageDropdown, m_PipDropdown, m_PipLocationDropdown;
    engine::Ref<engine::Slider> m_MouseWheelSpeedSlider, m_CameraRotateSpeedSlider, m_CameraPanSpeedSlider;
    engine::Ref<engine::Label> m_MouseWheelSpeedPreview, m_CameraRotateSpeedPreview, m_CameraPanSpeedPreview;
    engine::Ref<engine::Toggle> m_LoadAutoSaveToggle;
    engine::Ref<engine::Toggle> m_ReplaysToggle;  // out of sight: this edition records none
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

    PipOption* m_PipOption = nullptr;  // of the hand that has opened the tab
};
