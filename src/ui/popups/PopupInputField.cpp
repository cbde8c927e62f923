/*
 * Passes a question for one line of text, with its default answer and callback, to the input
 * window that GameUI holds.
 */
#include "ui/popups/PopupInputField.h"

#include "engine/scene/SceneObject.h"
#include "ui/GameUI.h"
#include "ui/popups/Panel_PopUpInputField.h"

void PopupInputField::Display(const std::string& title, const std::string& defaultText,
                              OnOkDelegate okDelegate) {
    GameUI::m_Instance->m_PopUpInputField->Display(title, defaultText, std::move(okDelegate));
}

bool PopupInputField::IsActive() {
    return GameUI::m_Instance->m_PopUpInputField->Object().IsActiveInTree();
}
