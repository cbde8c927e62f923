/*
 * Copies the profile's choice for a warning into the toggle, and writes it back if the player
 * changed it. Show must come before Store, which compares with the value Show remembered.
 */
#include "ui/popups/NeverShowAgain.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Toggle.h"
#include "progress/Profile.h"

void NeverShowAgain::Show(engine::Toggle& toggle, PopUpWarningCategory category) {
    toggle.Object().Parent()->SetActive(true);
    m_InitialValue = Profile::m_NeverShowAgain.contains(category);
    toggle.SetOn(m_InitialValue);
}

void NeverShowAgain::Hide(engine::Toggle& toggle) {
    toggle.Object().Parent()->SetActive(false);
}

void NeverShowAgain::Store(const engine::Toggle& toggle, PopUpWarningCategory category) {
    if (toggle.IsOn() == m_InitialValue) return;
    // Remembered as the new starting point, so storing again without a change doesn't save the
    // profile twice.
    m_InitialValue = toggle.IsOn();
    if (toggle.IsOn())
        Profile::m_NeverShowAgain.insert(category);
    else
        Profile::m_NeverShowAgain.erase(category);
    Profile::Save();
}
