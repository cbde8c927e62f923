/*
 * Offers static calls for the one two-choice window that GameUI holds. The overload without a
 * category shows the question under NONE and hides the "never show again" toggle. Neither overload
 * tells the caller whether the question was shown; while another is open, the new callbacks are
 * dropped uncalled.
 */
#include "ui/popups/PopUpTwoChoices.h"

#include "engine/scene/SceneObject.h"
#include "ui/GameUI.h"
#include "ui/popups/NeverShowAgain.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"

namespace {

Panel_PopUpTwoChoices& TwoChoicesPanel() {
    return *GameUI::m_Instance->m_PopUpTwoChoices;
}

}  // namespace

void PopUpTwoChoices::Display(const std::string& message, const std::string& choiceA,
                              const std::string& choiceB, OnChoiceDelegate callbackA,
                              OnChoiceDelegate callbackB, PopUpWarningCategory warningCategory) {
    TwoChoicesPanel().Display(message, choiceA, choiceB, std::move(callbackA), std::move(callbackB),
                              warningCategory);
}

void PopUpTwoChoices::Display(const std::string& message, const std::string& choiceA,
                              const std::string& choiceB, OnChoiceDelegate callbackA,
                              OnChoiceDelegate callbackB) {
    // Hide the toggle only if this question was shown. Otherwise it belongs to the open one.
    if (TwoChoicesPanel().Display(message, choiceA, choiceB, std::move(callbackA), std::move(callbackB),
                                  PopUpWarningCategory::NONE))
        NeverShowAgain::Hide(*TwoChoicesPanel().m_NeverShowAgainToggle);
}

bool PopUpTwoChoices::IsActive() {
    return TwoChoicesPanel().Object().IsActiveInTree();
}
