#pragma once

#include <functional>
#include <string>

#include "input/BindingType.h"
#include "ui/popups/PopUpPanel.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

// The window behind PopUpTwoChoices: a question with two answers. Escape closes it without an answer.
class Panel_PopUpTwoChoices : public PopUpPanel {
    FIELDS(Panel_PopUpTwoChoices)
    using OnChoiceDelegate = std::function<void()>;

    OnChoiceDelegate m_ChoiceCallbackA;
    OnChoiceDelegate m_ChoiceCallbackB;
    engine::Ref<engine::Label> m_ChoiceAText;
    engine::Ref<engine::Label> m_ChoiceBText;
    engine::Ref<engine::Button> m_ChoiceA;
    engine::Ref<engine::Button> m_ChoiceB;
    // The keys of these actions choose an answer, too. Reset to NONE whenever the window opens.
    BindingType m_ChoiceAShortcut = BindingType::NONE;
    BindingType m_ChoiceBShortcut = BindingType::NONE;

    // Returns false, and shows nothing, while another question is open.
    bool Display(const std::string& message, const std::string& choiceA, const std::string& choiceB,
                 OnChoiceDelegate callbackA, OnChoiceDelegate callbackB,
                 PopUpWarningCategory warningCategory);
    void OnChoiceA();
    void OnChoiceB();

    void Opened() override;
    void Update() override;
    void Closed() override;

  private:
    void Answer(OnChoiceDelegate callback);
};
