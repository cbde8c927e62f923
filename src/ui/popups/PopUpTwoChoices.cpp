#include "ui/popups/PopUpTwoChoices.h"

#include "engine/scene/SceneObject.h"
#include "ui/build/GameUI.h"
#include "ui/popups/NeverShowAgain.h"
#include "ui/popups/Panel_PopUpTwoChoices.h"

namespace {

Panel_PopUpTwoChoices& Panel() {
    return *GameUI::m_Instance->m_PopUpTwoChoices;
}

}  // namespace

void PopUpTwoChoices::Display(const std::string& message, const std::string& choiceA,
                              const std::string& choiceB, OnChoiceDelegate callbackA,
                              OnChoiceDelegate callbackB, PopUpWarningCategory warningCategory) {
    Panel().Display(message, choiceA, choiceB, std::move(callbackA), std::move(callbackB), warningCategory);
}

void PopUpTwoChoices::Display(const std::string& message, const std::string& choiceA,
                              const std::string& choiceB, OnChoiceDelegate callbackA,
                              OnChoiceDelegate callbackB) {
    if (Panel().Display(message, choiceA, choiceB, std::move(callbackA), std::move(callbackB),
                        PopUpWarningCategory::NONE))
        NeverShowAgain::Hide(*Panel().m_NeverShowAgainToggle);
}

bool PopUpTwoChoices::IsActive() {
    return Panel().Object().IsActiveInTree();
}
