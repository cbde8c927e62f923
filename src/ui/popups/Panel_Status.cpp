/*
 * Shows a text with a waiting animation while something runs, then the result with an OK button.
 * Open starts the waiting state and Complete ends it, both through Show, which shows either the
 * animation or the button.
 */
#include "ui/popups/Panel_Status.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/popups/BringToFront.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_Status, Window, m_Text, m_OK, m_WaitingAnimation)

void Panel_Status::Created() {
    m_OK->m_OnClick.Add(this, [this] {
        InterfaceAudio::Play("ui_menu_accept");
        Close();
    });
}

void Panel_Status::Update() {
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    // The OK button is hidden during the wait, so Escape does nothing until Complete has shown it.
    if (m_OK->Object().IsActive() && engine::Input::WentDown(engine::KeyCode::Escape)) Close();
}

void Panel_Status::Open(const std::string& text) {
    Show(text, true);
    Object().SetActive(true);
    BringToFront(Object());
}

void Panel_Status::Complete(const std::string& text) {
    Show(text, false);
}

void Panel_Status::Close() {
    Object().SetActive(false);
}

void Panel_Status::Show(const std::string& text, bool isWaiting) {
    m_Text->SetText(text);
    m_WaitingAnimation->SetActive(isWaiting);
    m_OK->Object().SetActive(!isWaiting);
}
