/*
 * Connects the toggles and the cooldown slider with the static settings in Profile. Enabled loads
 * the controls from the profile, clicks and slider moves write to it at once in memory, and
 * Disabled saves it to storage. Options pairs each toggle with its setting, so loading and writing
 * share one table. Update follows the slider drag and keeps dependent toggles in step with their
 * masters.
 */
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "progress/Profile.h"
#include "streaming/KeloTwitch.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "view/audio/InterfaceAudio.h"

namespace {

// While the master toggle is off, the dependent one is pale and can't be clicked, but keeps its tick.
void MakeDependOn(engine::Toggle& dependent, const engine::Toggle& master) {
    dependent.SetEnabled(master.IsOn());
    dependent.Object().Get<engine::CanvasGroup>()->m_Alpha = master.IsOn() ? 1.0f : 0.5f;
}

}  // namespace

FIELDS_OF(Panel_KeloTwitchMain_Settings, m_AllowSuggestionsToggle, m_SubscribersOnlyToggle, m_ModeratedToggle,
          m_AutoPlayToggle, m_AutoAdvanceToggle, m_BitsEnabledToggle, m_BitsMandatoryToggle, m_CooldownSlider,
          m_CooldownPreview)

std::array<Panel_KeloTwitchMain_Settings::Option, 7> Panel_KeloTwitchMain_Settings::Options() const {
    // A new toggle needs a line here, a larger array size in both declarations and its name in
    // FIELDS_OF. Loading, writing and the click sound then work without further code.
    return {{{m_AllowSuggestionsToggle, &Profile::m_TwitchAllowSuggestions},
             {m_SubscribersOnlyToggle, &Profile::m_TwitchSuscribersOnly},
             {m_ModeratedToggle, &Profile::m_TwitchModerated},
             {m_AutoPlayToggle, &Profile::m_TwitchAutoPlay},
             {m_AutoAdvanceToggle, &Profile::m_TwitchAutoAdvance},
             {m_BitsEnabledToggle, &Profile::m_TwitchBitsEnabled},
             {m_BitsMandatoryToggle, &Profile::m_TwitchBitsMandatory}}};
}

void Panel_KeloTwitchMain_Settings::Created() {
    // The option is captured by value, because the array is a temporary that is gone after the
    // loop. The pointers in it lead to the toggle and to a static setting, which stay.
    for (const Option& option : Options())
        option.toggle->Object().Get<PointerEvents>()->RegisterOnClickedDelegate(
            [this, option] { OnToggle(option); });
    // Set the limits before adding the listener: they may change the slider's value, which must not reach the
    // profile.
    m_CooldownSlider->SetLimits(KeloTwitch::VIEWER_COOLDOWN_SECONDS_MIN,
                                KeloTwitch::VIEWER_COOLDOWN_SECONDS_MAX);
    m_CooldownSlider->m_OnChange.Add(this, [this](float value) { OnCooldownChanged(value); });
}

void Panel_KeloTwitchMain_Settings::Enabled() {
    // The profile may have changed while the tab was closed, since auto-play can be switched
    // elsewhere, too.
    for (const Option& option : Options()) option.toggle->SetOn(*option.setting);
    m_CooldownSlider->SetValue(static_cast<float>(Profile::m_TwitchViewerCooldownSeconds));
    RefreshTexts();
    UpdateToggleDependencies();
}

void Panel_KeloTwitchMain_Settings::Disabled() {
    Profile::Save();
    // Update doesn't run while the tab is closed, so a release of the mouse button would be missed
    // and the drag would seem to go on after reopening.
    m_SliderScrolling = false;
}

void Panel_KeloTwitchMain_Settings::Update() {
    TrackSliderScrolling();
    UpdateToggleDependencies();
}

// Copies the toggle's state instead of inverting the setting, so the two can't drift apart. The
// toggle must have switched before the click is reported here.
void Panel_KeloTwitchMain_Settings::OnToggle(const Option& option) const {
    *option.setting = option.toggle->IsOn();
    // Auto-play is saved at once, as wherever else it is switched. Closing this tab saves the rest.
    if (option.toggle == m_AutoPlayToggle.Get()) Profile::Save();
    InterfaceAudio::Play("ui_settings_toggle");
}

void Panel_KeloTwitchMain_Settings::OnCooldownChanged(float value) {
    // The slider gives fractions, but the profile holds whole seconds: 29.6 is stored as 30.
    // RefreshTexts rounds the same way, so the text shows what is stored.
    Profile::m_TwitchViewerCooldownSeconds = engine::RoundToInt(value);
    RefreshTexts();
}

void Panel_KeloTwitchMain_Settings::RefreshTexts() {
    const int seconds = engine::RoundToInt(m_CooldownSlider->Value());
    m_CooldownPreview->SetText(Localize::Get("UI_KELOTWITCH_COOLDOWN", std::to_string(seconds)));
}

void Panel_KeloTwitchMain_Settings::TrackSliderScrolling() {
    // A drag begins with a press on a slider but ends with a release anywhere, so it still counts
    // while the pointer has slipped off the control.
    if (GameInput::GetMouseButtonDown(0) && GameUI::PointerOver(engine::Slider::StaticType()))
        m_SliderScrolling = true;
    if (GameInput::GetMouseButtonUp(0)) m_SliderScrolling = false;
}

void Panel_KeloTwitchMain_Settings::UpdateToggleDependencies() const {
    MakeDependOn(*m_AutoAdvanceToggle, *m_AutoPlayToggle);
    MakeDependOn(*m_BitsMandatoryToggle, *m_BitsEnabledToggle);
    SetShown(*m_BitsEnabledToggle, KeloTwitch::CanUseBits());
    SetShown(*m_BitsMandatoryToggle, KeloTwitch::CanUseBits());
}
