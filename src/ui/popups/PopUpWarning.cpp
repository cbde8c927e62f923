#include "ui/popups/PopUpWarning.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Button.h"
#include "ui/build/GameUI.h"
#include "ui/popups/NeverShowAgain.h"
#include "ui/popups/Panel_PopUpWarning.h"

namespace {

Panel_PopUpWarning& Panel() {
    return *GameUI::m_Instance->m_PopUpWarning;
}

}  // namespace

void PopUpWarning::Display(const std::string& message, PopUpWarningCategory category) {
    Panel().Display(message, category);
}

void PopUpWarning::Display(const std::string& message) {
    if (Panel().Display(message, PopUpWarningCategory::NONE))
        NeverShowAgain::Hide(*Panel().m_NeverShowAgainToggle);
}

void PopUpWarning::DisplayAndLog(const std::string& message, PopUpWarningCategory category) {
    Display(message, category);
    engine::LogWarning(message);
}

void PopUpWarning::DisplayAndLog(const std::string& message) {
    Display(message);
    engine::LogWarning(message);
}

bool PopUpWarning::IsActive() {
    return Panel().Object().IsActiveInTree();
}

void PopUpWarning::UseCancelButtonInsteadOfOK() {
    Panel().m_OkButton->Object().SetActive(false);
    Panel().m_CancelButton->Object().SetActive(true);
}
