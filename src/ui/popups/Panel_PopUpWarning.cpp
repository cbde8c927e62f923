/*
 * Runs the window for a text that the player only confirms. Both buttons and Escape end in OnOk,
 * which closes the window and plays a sound; there is no callback. Display resets the badge and
 * the buttons, since PopUpWarning changes them for a single message.
 */
#include "ui/popups/Panel_PopUpWarning.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/platform/Input.h"
#include "engine/ui/controls/Button.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/PanelHelpers.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_PopUpWarning, PopUpPanel, m_OkButton, m_CancelButton, m_GoodNewsBadge)

void Panel_PopUpWarning::Created() {
    Connect(*m_OkButton, this, &Panel_PopUpWarning::OnOk);
    Connect(*m_CancelButton, this, &Panel_PopUpWarning::OnOk);
    m_CancelButton->Object().SetActive(false);
}

void Panel_PopUpWarning::Update() {
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    if (engine::Input::WentDown(engine::KeyCode::Escape)) OnOk();
}

bool Panel_PopUpWarning::Display(const std::string& message, PopUpWarningCategory category) {
    if (Object().IsActive()) {
        engine::LogWarning("Tried to display popup warning when popup is currently active");
        return false;
    }
    Open(message, category);
    m_GoodNewsBadge->SetActive(false);
    // Undoes PopUpWarning::UseCancelButtonInsteadOfOK, which may have swapped the buttons for the
    // last warning.
    m_OkButton->Object().SetActive(true);
    m_CancelButton->Object().SetActive(false);
    return true;
}

void Panel_PopUpWarning::OnOk() {
    Close();
    InterfaceAudio::Play("ui_menu_accept");
}
