/*
 * Fills the controls for language, speeds, replays and the small camera picture from the profile,
 * and writes them back on OK. StartManual adds the click sounds once, while OnEnableManual runs at
 * each opening and needs OnDisableManual in between. It also sets m_PipOption, through which Apply
 * writes, so Apply must not run before it. The two resets don't wait for OK: they act as soon as
 * the player agrees to the question.
 */
#include "ui/settings/Panel_SettingsOther.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/text/LineBreaks.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/settings/SettingsWidgets.h"
#include "view/PIP_Camera.h"

FIELDS_OF(Panel_SettingsOther, m_LanguageDropdown, m_MouseWheelSpeedSlider, m_MouseWheelSpeedPreview,
          m_LoadAutoSaveToggle, m_PipDropdown, m_PipLocationDropdown, m_ReplaysToggle,
          m_CameraRotateSpeedSlider, m_CameraRotateSpeedPreview, m_CameraPanSpeedSlider,
          m_CameraPanSpeedPreview, m_ResetNotifications, m_ResetCampaignProgress)

namespace {

// The options are in the order of the enum. A value below 0 selects the first one, a value beyond the end the
// last one.
template <class Enum>
void FillDropdown(engine::DropDown& dropdown, const std::vector<std::string>& options, Enum chosen) {
    dropdown.SetOptions(options, std::max(static_cast<int>(chosen), 0));
}

// Takes its own copy of the keys and replaces each one in place, so the order, which has to match
// the enum, is kept.
std::vector<std::string> Localized(std::vector<std::string> keys) {
    for (std::string& key : keys) key = Localize::Get(key);
    return keys;
}

std::vector<std::string> LanguageNames() {
    std::vector<std::string> names;
    // Relies on PORTUGUESE being the last value of the enum. A language added after it appears
    // only when this bound is changed.
    for (int index = 0; index <= static_cast<int>(Language::PORTUGUESE); index++)
        names.push_back(Localize::GetLanguageName(static_cast<Language>(index)));
    return names;
}

void ShowSpeed(engine::Slider& slider, engine::Label& preview, float speed) {
    // A speed of 0.35 is shown as 35. Rounding matters because the product can end up just below
    // the whole number.
    SettingsWidgets::ShowPercentage(slider, preview, engine::RoundToInt(speed * 100.0f));
}

float SpeedOf(const engine::Slider& slider) {
    // The way back: 35 becomes 0.35. The result stays between 0 and 1, whatever limits the slider
    // has.
    return engine::Clamp01(slider.Value() / 100.0f);
}

void ResetNotifications() {
    Profile::m_NeverShowAgain.clear();
    Profile::m_ViewedTipLocIds.clear();
    // Saved at once, so Cancel doesn't bring the notifications back.
    Profile::Save();
}

void ResetCampaign() {
    // The result arrives later, perhaps when the window is closed, so the callback uses nothing of
    // this panel. Success shows no message.
    Campaign::ResetProgress().Then([](bool isWritten) {
        if (!isWritten) PopUpWarning::Display(Localize::Get("WARN_RESET_CAMPAIGN_NOT_SAVED"));
    });
}

void ConfirmOnClick(engine::Button& button, const char* question, void (*action)()) {
    // The question is translated at the click, not here, so it follows a change of language. Only
    // its pointer is kept, so the key must outlive the button's handler; the callers pass
    // literals.
    button.m_OnClick.Add(
        [question, action] { PopUpMessage::AskBeforeLoss(Localize::Get(question), action); });
}

}  // namespace

void Panel_SettingsOther::StartManual() {
    SettingsWidgets::PlaySoundOnClick(*m_LoadAutoSaveToggle);
    SettingsWidgets::PlaySoundOnClick(*m_ReplaysToggle);
}

void Panel_SettingsOther::OnEnableManual() {
    engine::ReadLineBreakDictionary();
    ConfirmOnClick(*m_ResetNotifications, "POPUP_RESET_NOTIFICATIONS", ResetNotifications);
    ConfirmOnClick(*m_ResetCampaignProgress, "POPUP_RESET_CAMPAIGN", ResetCampaign);
    m_LoadAutoSaveToggle->SetOn(Profile::m_AutomatiallyLoadAutoSave);
    m_ReplaysToggle->SetOn(Profile::m_Replays);
    ShowSpeed(*m_MouseWheelSpeedSlider, *m_MouseWheelSpeedPreview, Profile::m_MouseWheelSpeedNormalized);
    ShowSpeed(*m_CameraRotateSpeedSlider, *m_CameraRotateSpeedPreview,
              Profile::m_CameraRotateSpeedNormalized);
    ShowSpeed(*m_CameraPanSpeedSlider, *m_CameraPanSpeedPreview, Profile::m_CameraPanSpeedNormalized);
    // Points to the option itself, not to a copy, because Apply writes to it later. Has to be set
    // before FillDropdowns, which reads it.
    m_PipOption = &PIP_Camera::Option();
    FillDropdowns();
}

void Panel_SettingsOther::FillDropdowns() const {
    FillDropdown(*m_LanguageDropdown, LanguageNames(), Profile::m_Language);
    FillDropdown(*m_PipDropdown,
                 Localized({"PIP_CAMERA_OFF", "PIP_CAMERA_SMALL", "PIP_CAMERA_NORMAL", "PIP_CAMERA_LARGE"}),
                 *m_PipOption);
    FillDropdown(*m_PipLocationDropdown,
                 Localized({"PIP_LOCATION_TOPLEFT", "PIP_LOCATION_BOTLEFT", "PIP_LOCATION_TOPRIGHT",
                            "PIP_LOCATION_BOTRIGHT"}),
                 Profile::m_PipLocation);
}

void Panel_SettingsOther::OnDisableManual() {
    for (engine::Slider* slider :
         {m_MouseWheelSpeedSlider, m_CameraRotateSpeedSlider, m_CameraPanSpeedSlider})
        slider->m_OnChange.RemoveAll();
    // OnEnableManual adds these handlers at every opening. If they stayed, a click on the second
    // visit would ask twice.
    m_ResetNotifications->m_OnClick.RemoveAll();
    m_ResetCampaignProgress->m_OnClick.RemoveAll();
}

void Panel_SettingsOther::Apply() {
    // The language goes first, because FillDropdowns below fetches its texts in the language that
    // is set by then.
    ApplyLanguage();
    Profile::m_MouseWheelSpeedNormalized = SpeedOf(*m_MouseWheelSpeedSlider);
    Profile::m_AutomatiallyLoadAutoSave = m_LoadAutoSaveToggle->IsOn();
    Profile::m_Replays = m_ReplaysToggle->IsOn();
    // Takes no argument, so the profile must already hold the new value.
    Profile::ApplyReplaySetting();
    Profile::m_CameraRotateSpeedNormalized = SpeedOf(*m_CameraRotateSpeedSlider);
    Profile::m_CameraPanSpeedNormalized = SpeedOf(*m_CameraPanSpeedSlider);
    *m_PipOption = static_cast<PipOption>(m_PipDropdown->Value());
    Profile::m_PipLocation = static_cast<PipLocation>(m_PipLocationDropdown->Value());
    // Must stay behind all the lines that read a drop-down: it selects from the stored values and
    // would overwrite a choice not yet stored.
    FillDropdowns();  // in the new language, because the window may stay open
}

void Panel_SettingsOther::ApplyLanguage() const {
    Profile::m_Language = static_cast<Language>(m_LanguageDropdown->Value());
    // Has to precede the call below, so that the interface renews its texts from the new language.
    Localize::SwitchToLanguage(Profile::m_Language);
    GameUI::OnLanguageChanged();
}

AsyncCaptureQuality Panel_SettingsOther::GetReplayQuality(float value) {
    // Cuts off the fraction: 0.9 counts as 0 and gives LOW, 2.5 counts as 2 and gives HIGH.
    // Everything else, even a negative value or 3, gives MEDIUM.
    const float step = std::floor(value);
    if (step == 0.0f) return AsyncCaptureQuality::LOW;
    return step == 2.0f ? AsyncCaptureQuality::HIGH : AsyncCaptureQuality::MEDIUM;
}

float Panel_SettingsOther::GetSliderValueFromReplayQuality(AsyncCaptureQuality quality) {
    if (quality == AsyncCaptureQuality::LOW) return 0.0f;
    // Any quality besides LOW and HIGH lands in the middle, which matches GetReplayQuality.
    return quality == AsyncCaptureQuality::HIGH ? 2.0f : 1.0f;
}

std::string Panel_SettingsOther::GetReplayQualityLabel(float value) {
    constexpr const char* Names[] = {"UI_LOW", "UI_MEDIUM", "UI_HIGH"};
    // The test keeps the index between 0 and 2: 1.7 gives index 1, UI_MEDIUM. Values outside give
    // an empty label.
    return value >= 0.0f && value < 3.0f ? Localize::Get(Names[static_cast<int>(value)]) : "";
}
