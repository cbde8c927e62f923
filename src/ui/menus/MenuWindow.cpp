/*
 * Fades a window by switching the animator's "visible" flag; the object stays active until the
 * closing transition reports its end.
 */
#include "ui/menus/MenuWindow.h"

#include "engine/content/FieldValues.h"
#include "game/input/GameStateCommonInput.h"

FIELDS_OF_DERIVED(MenuWindow, Window, m_Animator)

void MenuWindow::OnAnimationEventTransitionedOut() {
    // FadeIn() may have set the flag again during the fade, and then the window must stay.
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
