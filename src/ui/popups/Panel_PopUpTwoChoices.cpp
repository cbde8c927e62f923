/*
 * Runs the window that asks a question with two answers, each with its own callback. A click and a
 * shortcut take the same path: OnChoiceA or OnChoiceB hands its callback to Answer, which calls it
 * and then closes the window. Escape skips Answer, so neither callback is called.
 */
#include "ui/popups/Panel_PopUpTwoChoices.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/platform/Input.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "ui/PanelHelpers.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_PopUpTwoChoices, PopUpPanel, m_ChoiceAText, m_ChoiceBText, m_ChoiceA, m_ChoiceB)

void Panel_PopUpTwoChoices::Opened() {
    PopUpPanel::Opened();
    Connect(*m_ChoiceA, this, &Panel_PopUpTwoChoices::OnChoiceA);
    Connect(*m_ChoiceB, this, &Panel_PopUpTwoChoices::OnChoiceB);
    // Opening drops the shortcuts, so a caller has to set them after the window has opened.
    m_ChoiceAShortcut = m_ChoiceBShortcut = BindingType::NONE;
}

void Panel_PopUpTwoChoices::Closed() {
    // Opened connects the buttons anew each time, so connections left here would pile up.
    m_ChoiceA->m_OnClick.RemoveAll();
    m_ChoiceB->m_OnClick.RemoveAll();
}

void Panel_PopUpTwoChoices::Update() {
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    if (engine::Input::WentDown(engine::KeyCode::Escape)) return Close();
    if (GameInput::JustPressed(m_ChoiceAShortcut)) return OnChoiceA();
    if (GameInput::JustPressed(m_ChoiceBShortcut)) OnChoiceB();
}

bool Panel_PopUpTwoChoices::Display(const std::string& message, const std::string& choiceA,
                                    const std::string& choiceB, OnChoiceDelegate callbackA,
                                    OnChoiceDelegate callbackB, PopUpWarningCategory warningCategory) {
    // A refused call returns before it touches the callbacks, so the open question keeps its own.
    if (Object().IsActive()) {
        engine::LogWarning("Tried to display TwoChoices popup when another is currently active");
        return false;
    }
    Open(message, warningCategory);
    m_ChoiceCallbackA = std::move(callbackA);
    m_ChoiceCallbackB = std::move(callbackB);
    m_ChoiceAText->SetText(choiceA);
    m_ChoiceBText->SetText(choiceB);
    return true;
}

// The window is still open while the callback runs, so Display refuses a further two-choice
// question from there.
void Panel_PopUpTwoChoices::Answer(OnChoiceDelegate callback) {
    if (callback) callback();
    if (IsAlive()) Close();  // the callback may have destroyed the whole interface
}

void Panel_PopUpTwoChoices::OnChoiceA() {
    Answer(m_ChoiceCallbackA);
    InterfaceAudio::Play("ui_fail_tryAgain");
}

void Panel_PopUpTwoChoices::OnChoiceB() {
    Answer(m_ChoiceCallbackB);
    InterfaceAudio::Play("ui_fail_play");
}
