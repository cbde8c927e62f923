#pragma once

#include <vector>

#include "engine/platform/Screen.h"
#include "engine/scene/Component.h"
#include "view/GraphicsSettings.h"

namespace engine {
class Label;
class Slider;
class Toggle;
}  // namespace engine

// The settings' tab for graphics. Vertical sync, bloom, shadows and anti-aliasing can't be changed in this
// edition: their rows only show the values and are disabled in the content file.
class Panel_SettingsGraphics : public engine::Component {
    FIELDS(Panel_SettingsGraphics)
    using Resolution = engine::Screen::Resolution;

    engine::Ref<engine::Toggle> m_ColorBlindToggle, m_FullScreenToggle, m_VsyncToggle, m_ColorGradingToggle,
        m_VehicleLightsToggle, m_BloomToggle;
    engine::Ref<engine::Slider> m_ResolutionSlider, m_ShadowResolutionSlider, m_AntiAliasingQualitySlider,
        m_MaxFpsSlider;
    engine::Ref<engine::Label> m_ResolutionPreview, m_ShadowResolutionPreview, m_AntiAliasingPreview,
        m_MaxFpsPreview;

    void OnEnableManual();
    void Apply();  // everything except the screen mode
    // Sets the frame rate, from the screen's rate / vsyncCount (0: no limit), and the fixed quality settings.
    // Post-processing reads its settings from the profile.
    static void ApplyGraphicsQualitySettings(int vsyncCount);

    // The screen mode (resolution and full screen) is tried first, and then either stored or reverted.
    bool IsDirty() const;
    void TryScreenMode();
    void ApplyAfterConfirmation() const;
    void Revert();

    Resolution GetResolutionFromSlider() const;
    ShadowResolution GetShadowResolutionFromSlider() const;
    AntiAliasingQuality GetAntiAliasingQualityFromSlider() const;
    bool GetFullScreenFromToggle() const;
    int GetSliderValueFromResolution(int width, int height) const;  // -1 if this resolution isn't offered
    static int GetMaxFpsSliderValueFromVsyncCount(int vsyncCount);
    static int GetVsyncCountFromFpsSliderIndex(int index);

    void Created() override;

  private:
    struct ScreenMode {
        int width = 0;
        int height = 0;
        bool isFullScreen = false;
    };

    void ListResolutions();
    bool ResolutionAlreadyAdded(int width, int height) const;
    void UpdatePreviews() const;

    std::vector<Resolution> m_Resolutions;
    bool m_OriginalFullscreen = false;
    int m_OriginalResolutionIndex = 0;
    // May differ from the profile: the player can have resized the window.
    ScreenMode m_ModeBeforeTrial;
};
