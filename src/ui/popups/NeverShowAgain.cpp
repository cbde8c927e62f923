#include "ui/popups/NeverShowAgain.h"

#include "engine/scene/SceneObject.h"
#include "engine/ui/Toggle.h"
#include "progress/Profile.h"

void NeverShowAgain::Show(engine::Toggle& toggle, PopUpWarningCategory category) {
    toggle.Object().Parent()->SetActive(true);
    toggle.SetOn(Profile::m_NeverShowAgain.contains(category));
}

void NeverShowAgain::Hide(engine::Toggle& toggle) {
    toggle.Object().Parent()->SetActive(false);
}

void NeverShowAgain::Store(const engine::Toggle& toggle, PopUpWarningCategory category) {
    if (toggle.IsOn() == Profile::m_NeverShowAgain.contains(category)) return;
    if (toggle.IsOn())
        Profile::m_NeverShowAgain.insert(category);
    else
        Profile::m_NeverShowAgain.erase(category);
    Profile::Save();
}
