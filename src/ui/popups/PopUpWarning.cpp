/*
 * Offers static calls for the one warning window that GameUI holds. The other variants build on
 * the two Display overloads, then adjust the window or log the text. Messages in PendingPopUps
 * wait until DisplayNextPending finds the window free, and each call shows at most one.
 */
#include "ui/popups/PopUpWarning.h"

#include "engine/core/Log.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/controls/Button.h"
#include "foundation/PendingPopUps.h"
#include "ui/GameUI.h"
#include "ui/popups/NeverShowAgain.h"
#include "ui/popups/Panel_PopUpWarning.h"

namespace {

Panel_PopUpWarning& WarningPanel() {
    return *GameUI::m_Instance->m_PopUpWarning;
}

}  // namespace

void PopUpWarning::Display(const std::string& message, PopUpWarningCategory category) {
    WarningPanel().Display(message, category);
}

void PopUpWarning::Display(const std::string& message) {
    if (WarningPanel().Display(message, PopUpWarningCategory::NONE))
        NeverShowAgain::Hide(*WarningPanel().m_NeverShowAgainToggle);
}

void PopUpWarning::DisplayAndLog(const std::string& message, PopUpWarningCategory category) {
    Display(message, category);
    // Logged even if an open warning kept the text from being shown.
    engine::LogWarning(message);
}

void PopUpWarning::DisplayAndLog(const std::string& message) {
    Display(message);
    engine::LogWarning(message);
}

void PopUpWarning::DisplayGoodNews(const std::string& message) {
    // Asked before Display, because afterwards the window is active in either case. Without this,
    // a refused message would put its badge on the open warning.
    const bool isFree = !IsActive();
    Display(message);
    if (isFree) WarningPanel().m_GoodNewsBadge->SetActive(true);
}

void PopUpWarning::DisplayNextPending() {
    // Checked before PopFront, since a message taken out while a warning is open would be lost.
    if (IsActive()) return;
    const std::optional<PendingPopUp> popUp = PendingPopUps::PopFront();
    if (!popUp) return;
    Display(popUp->m_Text());
    WarningPanel().m_GoodNewsBadge->SetActive(popUp->m_IsGoodNews);
}

bool PopUpWarning::IsActive() {
    return WarningPanel().Object().IsActiveInTree();
}

void PopUpWarning::UseCancelButtonInsteadOfOK() {
    WarningPanel().m_OkButton->Object().SetActive(false);
    WarningPanel().m_CancelButton->Object().SetActive(true);
}
