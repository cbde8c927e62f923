#include "ui/menus/MenuWindow.h"

#include "engine/content/FieldValues.h"
#include "game/input/GameStateCommonInput.h"
#include "ui/menus/ActivePanels.h"

FIELDS_OF(MenuWindow, m_Animator)

void MenuWindow::Enabled() {
    ActivePanels::Add(Object());
}

void MenuWindow::Disabled() {
    ActivePanels::Remove(Object());
}

void MenuWindow::OnAnimationEventTransitionedOut() {
    if (!m_Animator->GetBool("visible")) Object().SetActive(false);
}

void MenuWindow::FadeIn() {
    Object().SetActive(true);
    m_Animator->SetBool("visible", true);
}

void MenuWindow::FadeOut() {
    m_Animator->SetBool("visible", false);
}

bool MenuWindow::ReadsKeys() const {
    return !IsClosing() && !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object());
}
