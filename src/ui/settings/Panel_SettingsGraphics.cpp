/*
 * Carries the graphics options between the profile and the controls, in two separate ways. The
 * plain options are read by OnEnableManual and written by Apply. The screen mode goes through
 * IsDirty and TryScreenMode, and then either ApplyAfterConfirmation stores it or Revert brings the
 * former mode back. The sliders hold positions, not values, so the list of resolutions made at
 * opening must stay the same until the trial is over.
 */
#include "ui/settings/Panel_SettingsGraphics.h"

#include <algorithm>
#include <span>

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/platform/Quality.h"
#include "engine/platform/Window.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "progress/Profile.h"
#include "ui/settings/SettingsWidgets.h"
#include "view/Cameras.h"

FIELDS_OF(Panel_SettingsGraphics, m_ColorBlindToggle, m_FullScreenToggle, m_ResolutionSlider,
          m_ResolutionPreview, m_VsyncToggle, m_ColorGradingToggle, m_VehicleLightsToggle, m_BloomToggle,
          m_ShadowResolutionSlider, m_ShadowResolutionPreview, m_AntiAliasingQualitySlider,
          m_AntiAliasingPreview, m_MaxFpsSlider, m_MaxFpsPreview)

using SettingsWidgets::GetIntValue;

namespace {

// The largest divisor of the screen's rate, and so also the number of steps of the frame rate
// slider. At 60 Hz, they are 15, 20, 30 and 60.
constexpr int MaxVsyncCount = 4;
// The enum's value serves as the index in this list and the next one, so their order must follow
// the enums.
constexpr const char* ShadowNames[] = {"UI_SHADOWS_OFF", "UI_SHADOWS_LOW", "UI_SHADOWS_MEDIUM",
                                       "UI_SHADOWS_HIGH", "UI_SHADOWS_VERY_HIGH"};
constexpr const char* AntiAliasingNames[] = {"UI_ANTIALIASING_EXTREME_PERFORMANCE",
                                             "UI_ANTIALIASING_PERFORMANCE", "UI_ANTIALIASING_DEFAULT",
                                             "UI_ANTIALIASING_QUALITY", "UI_ANTIALIASING_EXTREME_QUALITY"};

void SetSteps(engine::Slider& slider, size_t count, int step) {
    // The limits come first, because the new step may lie outside the old ones.
    slider.SetLimits(0.0f, static_cast<float>(count - 1));
    slider.SetValue(static_cast<float>(step));
}

void ShowStepName(engine::Label& preview, std::span<const char* const> names, int step, const char* what) {
    // The signed size lets a negative step fail the test instead of turning into a huge index. A
    // step outside the list is logged and leaves the label empty.
    if (step >= 0 && step < std::ssize(names)) return preview.SetKey(names[static_cast<size_t>(step)]);
    engine::LogWarning(std::string("Unexpected ") + what + " index: " + std::to_string(step));
    preview.SetText("");
}

int FrameRateAt(int vsyncCount) {
    // Whole numbers only: 75 Hz with a count of 2 gives 37. The count must not be 0, so callers
    // have to rule that out.
    return engine::Screen::CurrentResolution().refreshRate / vsyncCount;
}

}  // namespace

void Panel_SettingsGraphics::Created() {
    for (const engine::Toggle* toggle : {m_ColorBlindToggle, m_FullScreenToggle, m_VsyncToggle,
                                         m_ColorGradingToggle, m_VehicleLightsToggle, m_BloomToggle})
        SettingsWidgets::PlaySoundOnClick(*toggle);
    // Connected once for the panel's whole life, so there is nothing to remove when the window
    // closes.
    for (engine::Slider* slider :
         {m_ResolutionSlider, m_ShadowResolutionSlider, m_AntiAliasingQualitySlider, m_MaxFpsSlider})
        slider->m_OnChange.Add(this, [this](float) { UpdatePreviews(); });
}

void Panel_SettingsGraphics::OnEnableManual() {
    m_FullScreenToggle->SetOn(Profile::m_FullScreen);
    m_ColorBlindToggle->SetOn(Profile::m_ColorBlindModeOn);
    m_ColorGradingToggle->SetOn(Profile::m_ColorGrading);
    m_VehicleLightsToggle->SetOn(Profile::m_VehicleLights);
    m_VsyncToggle->SetOn(Profile::m_Vsync);
    m_BloomToggle->SetOn(Profile::m_Bloom);

    // Has to come before the search below, which returns a position in the new list.
    ListResolutions();
    const int stored = GetSliderValueFromResolution(Profile::m_ScreenWidth, Profile::m_ScreenHeight);
    // A stored size that the screen doesn't offer selects the last entry. That position counts as
    // the original one, so OK alone doesn't change the screen mode.
    m_OriginalResolutionIndex = stored >= 0 ? stored : static_cast<int>(m_Resolutions.size()) - 1;
    m_OriginalFullscreen = Profile::m_FullScreen;

    SetSteps(*m_ResolutionSlider, m_Resolutions.size(), m_OriginalResolutionIndex);
    SetSteps(*m_ShadowResolutionSlider, std::size(ShadowNames),
             static_cast<int>(Profile::m_ShadowResolution));
    SetSteps(*m_AntiAliasingQualitySlider, std::size(AntiAliasingNames),
             static_cast<int>(Profile::m_AntiAliasingQuality));
    SetSteps(*m_MaxFpsSlider, MaxVsyncCount, GetMaxFpsSliderValueFromVsyncCount(Profile::m_VsyncCount));
    // Called directly, so the labels are right even if no slider had to move.
    UpdatePreviews();
}

void Panel_SettingsGraphics::ListResolutions() {
    m_Resolutions.clear();
    // The screen can offer one size at several refresh rates. Only the first of them is kept, so
    // each size takes one step of the slider.
    for (const Resolution& offered : engine::Screen::Resolutions())
        if (!ResolutionAlreadyAdded(offered.width, offered.height)) m_Resolutions.push_back(offered);
}

void Panel_SettingsGraphics::UpdatePreviews() const {
    const Resolution resolution = GetResolutionFromSlider();
    m_ResolutionPreview->SetText(std::to_string(resolution.width) + " x " +
                                 std::to_string(resolution.height));
    ShowStepName(*m_ShadowResolutionPreview, ShadowNames, static_cast<int>(GetShadowResolutionFromSlider()),
                 "ShadowResolution");
    ShowStepName(*m_AntiAliasingPreview, AntiAliasingNames,
                 static_cast<int>(GetAntiAliasingQualityFromSlider()), "AntiAliasingQuality");
    const int vsyncCount = GetVsyncCountFromFpsSliderIndex(GetIntValue(*m_MaxFpsSlider));
    m_MaxFpsPreview->SetText(std::to_string(FrameRateAt(vsyncCount)) + " FPS");
}

void Panel_SettingsGraphics::Apply() {
    Profile::m_ColorBlindModeOn = m_ColorBlindToggle->IsOn();
    Profile::m_ColorGrading = m_ColorGradingToggle->IsOn();
    Profile::m_VehicleLights = m_VehicleLightsToggle->IsOn();
    Profile::m_VsyncCount = GetVsyncCountFromFpsSliderIndex(GetIntValue(*m_MaxFpsSlider));
    // After the lines above, because post-processing reads the new values from the profile.
    ApplyGraphicsQualitySettings(Profile::m_VsyncCount);
}

void Panel_SettingsGraphics::ApplyGraphicsQualitySettings(int vsyncCount) {
    // The count doesn't go to vertical sync, which stays off. It only divides the screen's rate
    // for the limit below: a count of 2 at 60 Hz sets 30.
    engine::Quality::SetVerticalSyncCount(0);
    engine::Quality::SetAntiAliasing(4);
    engine::Quality::SetShadows(false);
    // Can run while there are no cameras; then this step is left out.
    if (Cameras::m_Instance) Cameras::ApplyGraphicsPrefsToAllPostFX();
    engine::Window::SetFrameRate(vsyncCount > 0 ? FrameRateAt(vsyncCount) : 0);
}

bool Panel_SettingsGraphics::IsDirty() const {
    // Compares with the state at opening, not with the screen. A slider moved away and back is not
    // dirty, nor is a window that the player has resized.
    return GetIntValue(*m_ResolutionSlider) != m_OriginalResolutionIndex ||
           GetFullScreenFromToggle() != m_OriginalFullscreen;
}

void Panel_SettingsGraphics::TryScreenMode() {
    // Must be read before the switch, or Revert would return to the mode on trial.
    m_ModeBeforeTrial = {engine::Screen::Width(), engine::Screen::Height(), engine::Screen::IsFullScreen()};
    const Resolution wanted = GetResolutionFromSlider();
    engine::Screen::SetResolution(wanted.width, wanted.height, GetFullScreenFromToggle());
}

// Reads the controls again, so they must still stand as they did in TryScreenMode. Only changes
// the profile in memory; saving is up to the caller.
void Panel_SettingsGraphics::ApplyAfterConfirmation() const {
    const Resolution chosen = GetResolutionFromSlider();
    Profile::m_FullScreen = GetFullScreenFromToggle();
    Profile::m_ScreenWidth = chosen.width;
    Profile::m_ScreenHeight = chosen.height;
}

void Panel_SettingsGraphics::Revert() {
    // The controls return to their state at opening, so IsDirty is false again. The screen returns
    // to the mode just before the trial, which may be a size that the slider doesn't have, such as
    // 1300 x 700 after resizing the window.
    m_FullScreenToggle->SetOn(m_OriginalFullscreen);
    m_ResolutionSlider->SetValue(static_cast<float>(m_OriginalResolutionIndex));
    const auto [width, height, isFullScreen] = m_ModeBeforeTrial;
    engine::Screen::SetResolution(width, height, isFullScreen);
}

Panel_SettingsGraphics::Resolution Panel_SettingsGraphics::GetResolutionFromSlider() const {
    // A negative value becomes a huge one in this cast, so the single test below covers both ends.
    // Outside the list, the current size of the screen is the answer.
    const auto index = static_cast<size_t>(GetIntValue(*m_ResolutionSlider));
    if (index < m_Resolutions.size()) return m_Resolutions[index];
    return {.width = engine::Screen::Width(), .height = engine::Screen::Height()};
}

ShadowResolution Panel_SettingsGraphics::GetShadowResolutionFromSlider() const {
    return static_cast<ShadowResolution>(GetIntValue(*m_ShadowResolutionSlider));
}

AntiAliasingQuality Panel_SettingsGraphics::GetAntiAliasingQualityFromSlider() const {
    return static_cast<AntiAliasingQuality>(GetIntValue(*m_AntiAliasingQualitySlider));
}

bool Panel_SettingsGraphics::GetFullScreenFromToggle() const {
    return m_FullScreenToggle->IsOn();
}

int Panel_SettingsGraphics::GetSliderValueFromResolution(int width, int height) const {
    const auto found = std::ranges::find_if(
        m_Resolutions, [&](const Resolution& each) { return each.width == width && each.height == height; });
    return found == m_Resolutions.end() ? -1 : static_cast<int>(found - m_Resolutions.begin());
}

// ListResolutions asks this while it is still filling the list, so it compares with the sizes
// added so far.
bool Panel_SettingsGraphics::ResolutionAlreadyAdded(int width, int height) const {
    return GetSliderValueFromResolution(width, height) >= 0;
}

// The slider's value increases with the frame rate, which falls as vsyncCount rises. "No limit" (0) is shown
// as the full rate.
int Panel_SettingsGraphics::GetMaxFpsSliderValueFromVsyncCount(int vsyncCount) {
    const bool isOffered = vsyncCount >= 1 && vsyncCount <= MaxVsyncCount;
    // A count of 1 gives position 3, the full rate, and 4 gives position 0. Counts that aren't
    // offered, such as 0, are treated as 1.
    return MaxVsyncCount - (isOffered ? vsyncCount : 1);
}

int Panel_SettingsGraphics::GetVsyncCountFromFpsSliderIndex(int index) {
    // The reverse: position 3 gives 1 and position 0 gives 4. It never returns 0, so a stored "no
    // limit" becomes 1 with the next OK.
    return index >= 0 && index < MaxVsyncCount ? MaxVsyncCount - index : 1;
}
