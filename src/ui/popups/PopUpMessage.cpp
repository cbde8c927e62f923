/*
 * Offers static calls for the one message window that GameUI holds. The panel's Display first sets
 * the default look, and some variants then change the buttons or the badge for their message.
 * These changes need no undoing, because the next Display sets the defaults again.
 */
#include "ui/popups/PopUpMessage.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/popups/NeverShowAgain.h"
#include "ui/popups/Panel_PopUpMessage.h"

namespace {

Panel_PopUpMessage& MessagePanel() {
    return *GameUI::m_Instance->m_PopUpMessage;
}

bool DisplayWithoutCategory(const std::string& message, PopUpMessage::OnChoiceDelegate okDelegate,
                            PopUpMessage::OnChoiceDelegate cancelDelegate) {
    const bool isShown = MessagePanel().Display(message, std::move(okDelegate), std::move(cancelDelegate),
                                                PopUpWarningCategory::NONE);
    // After a refusal the window still shows another message, whose toggle has to stay as it is.
    if (isShown) NeverShowAgain::Hide(*MessagePanel().m_NeverShowAgainToggle);
    return isShown;
}

}  // namespace

void PopUpMessage::Display(const std::string& message, OnChoiceDelegate okDelegate,
                           OnChoiceDelegate cancelDelegate, PopUpWarningCategory warningCategory) {
    MessagePanel().Display(message, std::move(okDelegate), std::move(cancelDelegate), warningCategory);
}

void PopUpMessage::Display(const std::string& message, OnChoiceDelegate okDelegate,
                           OnChoiceDelegate cancelDelegate) {
    DisplayWithoutCategory(message, std::move(okDelegate), std::move(cancelDelegate));
}

void PopUpMessage::AskBeforeLoss(const std::string& message, OnChoiceDelegate okDelegate) {
    // The cancel callback may be empty: OnCancel then only closes the window and plays its sound.
    if (!DisplayWithoutCategory(message, std::move(okDelegate), {})) return;
    SetAccent(*MessagePanel().m_OkButton, false);
    SetAccent(*MessagePanel().m_CancelButton, true);
}

void PopUpMessage::DisplayOkOnly(const std::string& message, OnChoiceDelegate okDelegate) {
    if (!DisplayWithoutCategory(message, std::move(okDelegate), {})) return;
    // With the cancel button hidden, Panel_PopUpMessage::Update ignores Escape too.
    MessagePanel().m_CancelButton->Object().SetActive(false);
    MessagePanel().m_GoodNewsBadge->SetActive(true);
    MessagePanel().m_OkButton->Object().GetBelow<engine::Label>()->SetKey("UI_OK");
}

bool PopUpMessage::IsActive() {
    return MessagePanel().Object().IsActiveInTree();
}
