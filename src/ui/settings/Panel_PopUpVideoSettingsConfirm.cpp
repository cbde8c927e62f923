/*
 * Gives the player limited time to confirm new video settings. Opened starts the countdown and
 * Update runs it down; at zero, as on cancel or Escape, RevertAndClose makes the graphics panel
 * revert. OnOk instead lets that panel apply its settings, closes both windows and saves the
 * profile.
 */
#include "ui/settings/Panel_PopUpVideoSettingsConfirm.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/ui/Label.h"
#include "game/input/GameStateCommonInput.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/settings/Panel_Settings.h"
#include "ui/settings/Panel_SettingsGraphics.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_PopUpVideoSettingsConfirm, Window, m_TimerText, m_CancelButton, m_OkButton)

void Panel_PopUpVideoSettingsConfirm::Created() {
    Connect(*m_CancelButton, this, &Panel_PopUpVideoSettingsConfirm::OnCancel);
    Connect(*m_OkButton, this, &Panel_PopUpVideoSettingsConfirm::OnOk);
}

void Panel_PopUpVideoSettingsConfirm::Opened() {
    m_SecondsLeft = NUM_SECONDS_TO_CONFIRM;
    ShowSecondsLeft();
    InterfaceAudio::PlayMenuBarToggle(true);
}

void Panel_PopUpVideoSettingsConfirm::Closed() {
    InterfaceAudio::PlayMenuBarToggle(false);
}

void Panel_PopUpVideoSettingsConfirm::Update() {
    const bool readsKeys = !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object());
    // Returns at once, so that a timeout in the same frame can't revert a second time.
    if (readsKeys && engine::Input::WentDown(engine::KeyCode::Escape)) return OnCancel();
    // Unscaled time keeps the countdown running at normal speed even if the game is paused or
    // slowed.
    m_SecondsLeft -= engine::Time::UnscaledFrameTime();
    m_SecondsLeft > 0.0f ? ShowSecondsLeft() : RevertAndClose();
}

void Panel_PopUpVideoSettingsConfirm::ShowSecondsLeft() const {
    // Rounds up, so 9.2 shows as 10 and 0.3 as 1. Update reverts at zero, so the countdown never
    // displays 0.
    m_TimerText->SetText(std::to_string(static_cast<int>(std::ceil(m_SecondsLeft))));
}

void Panel_PopUpVideoSettingsConfirm::OnOk() {
    Panel_Settings& settings = *GameUI::m_Instance->m_Settings;
    settings.m_GraphicsPanel->ApplyAfterConfirmation();
    Close();
    settings.Close();
    // Saving comes last, after the confirmed settings were applied.
    Profile::Save();
}

void Panel_PopUpVideoSettingsConfirm::OnCancel() {
    RevertAndClose();
    InterfaceAudio::Play("ui_menu_cancel");
}

void Panel_PopUpVideoSettingsConfirm::RevertAndClose() {
    GameUI::m_Instance->m_Settings->m_GraphicsPanel->Revert();
    Close();
}

void Panel_PopUpVideoSettingsConfirm::Close() {
    Object().SetActive(false);
}
