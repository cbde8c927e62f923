/*
 * Asks for a line of text and hands it, trimmed, to the caller's delegate. Display opens the
 * window, Update reads the keys and holds the focus, and OnOk or OnCancel closes it. In file name
 * mode, OnValueChanged strips unsuitable characters while the player types and names them below
 * the field.
 */
#include "ui/popups/Panel_PopUpInputField.h"

#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/text/TextMarkup.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/ScreenKeyboard.h"
#include "engine/ui/controls/TextField.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/ActivePanels.h"
#include "ui/menus/MenuKeys.h"
#include "ui/popups/BringToFront.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_PopUpInputField, Window, m_Title, m_InputField, m_RemovedCharacters, m_CancelButton,
                  m_OkButton)

void Panel_PopUpInputField::Created() {
    Connect(*m_CancelButton, this, &Panel_PopUpInputField::OnCancel);
    Connect(*m_OkButton, this, &Panel_PopUpInputField::OnOk);
    m_InputField->m_OnChange.Add(this, [this](const std::string& text) { OnValueChanged(text); });
}

void Panel_PopUpInputField::Opened() {
    BringToFront(Object());
    BridgeJointPlacement::CancelSelection();
    m_InputField->m_CharacterLimit = CHARACTER_LIMIT;
    m_InputField->m_CaretWidth = 1.0f;
    m_InputField->m_SelectionColor = GameUI::m_Instance->m_InputFieldSelectColor;
    m_InputField->SetText("");
    SetShown(*m_RemovedCharacters, false);
    InterfaceAudio::Play("ui_menubar_gen_on");
}

void Panel_PopUpInputField::Display(const std::string& title, const std::string& defaultText,
                                    OnOkDelegate okDelegate) {
    // A second request is dropped along with its delegate, so the first caller still gets its
    // answer.
    if (Object().IsActive()) {
        engine::LogWarning("Tried to display popup input field when popup is currently active");
        return;
    }
    // Reset for each request, so a caller that wants a file name has to set it after Display.
    m_FilterInputForFilenames = false;
    Object().SetActive(true);
    // Has to follow SetActive, because Opened clears the field.
    m_InputField->SetText(defaultText);
    m_Title->SetText(title);
    m_OnOkDelegate = std::move(okDelegate);
    m_InputField->Focus();
}

std::string Panel_PopUpInputField::TrimmedText() const {
    return Utils::Trim(m_InputField->Text());
}

void Panel_PopUpInputField::Update() {
    // Looks as if it couldn't be pressed, but beeps if it is.
    m_OkButton->Object().Get<engine::CanvasGroup>()->m_Alpha = TrimmedText().empty() ? 0.55f : 1.0f;
    ProcessInput();
    // The focus is taken back on each update, but not while another panel lies on top.
    if (ActivePanels::IsTopPanel(Object())) m_InputField->Focus();
}

// On a desktop, Return and Escape do the same as "done" and "cancel" on a phone's keyboard.
void Panel_PopUpInputField::ProcessInput() {
    using namespace engine::ScreenKeyboard;
    if (GameStateCommonInput::IgnoreKeyboardInputForPanel(Object())) return;
    const Result result = TakeResult();
    // Confirming is checked first, so it wins if both keys are pressed at once.
    if (result == Result::Done || MenuKeys::Confirms()) return OnOk();
    if (result != Result::Cancelled && !MenuKeys::Cancels()) return;
    InterfaceAudio::Play("ui_window_close");
    OnCancel();
}

void Panel_PopUpInputField::OnValueChanged(const std::string& text) {
    const std::string name = m_FilterInputForFilenames ? Utils::RemoveInvalidCharsFromFilename(text) : text;
    // Also ends the matter if SetText below reports a change again, as the filtered text has
    // nothing left to remove.
    if (name == text) return;
    m_InputField->SetText(name);
    std::string removed = text;
    // Keeps the characters that are gone from the name: if "a/b?" becomes "ab", these are "/?".
    // They are escaped below because the label reads markup.
    std::erase_if(removed, [&](char character) { return name.find(character) != std::string::npos; });
    m_RemovedCharacters->SetText(Localize::Get("UI_NAME_REFUSES", engine::EscapeMarkup(removed)));
    // The message stays until the window is next opened, even if the following input is fine.
    SetShown(*m_RemovedCharacters, true);
}

void Panel_PopUpInputField::OnOk() {
    // Calls a copy, which stays valid if the delegate is replaced meanwhile. The window is still
    // active during the call, so a Display from within it is refused.
    if (const OnOkDelegate callback = m_OnOkDelegate) {
        const std::string text = TrimmedText();
        // Empty or blank text leaves the window open. Without a delegate the text isn't checked
        // and the window just closes.
        if (text.empty()) return InterfaceAudio::PlayErrorBeep();
        callback(text);
    }
    Object().SetActive(false);
    InterfaceAudio::Play("ui_menu_accept");
}

// The delegate isn't called, so the caller hears nothing of a cancellation.
void Panel_PopUpInputField::OnCancel() {
    Object().SetActive(false);
    InterfaceAudio::Play("ui_menu_cancel");
}
