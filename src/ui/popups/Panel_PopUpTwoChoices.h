#pragma once

#include <functional>
#include <string>

#include "input/BindingType.h"
#include "ui/popups/PopUpPanel.h"

namespace engine {
class Button;
class Label;
}  // namespace engine

class Panel_PopUpTwoChoices : public PopUpPanel {
    FIELDS(Panel_PopUpTwoChoices)
    using OnChoiceDelegate = std::function<void()>;

    OnChoiceDelegate m_ChoiceCallbackA;
    OnChoiceDelegate m_ChoiceCallbackB;
    engine::Ref<engine::Label> m_ChoiceAText;
    engine::Ref<engine::Label> m_ChoiceBText;
    engine::Ref<engine::Button> m_ChoiceA;
    engine::Ref<engine::Button> m_ChoiceB;
    // Actions whose keys choose, too. Each showing starts without them.
    BindingType m_ChoiceAShortcut = BindingType::NONE;
    BindingType m_ChoiceBShortcut = BindingType::NONE;

    // False while another question is open.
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
