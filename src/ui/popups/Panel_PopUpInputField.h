#pragma once

#include <functional>
#include <string>

#include "ui/Window.h"

namespace engine {
class Button;
class Label;
class TextField;
}  // namespace engine

// The window behind PopupInputField: asks for one line of text.
class Panel_PopUpInputField : public Window {
    FIELDS(Panel_PopUpInputField)
    using OnOkDelegate = std::function<void(const std::string&)>;
    static constexpr int CHARACTER_LIMIT = 64;

    OnOkDelegate m_OnOkDelegate;
    engine::Ref<engine::Label> m_Title;
    engine::Ref<engine::TextField> m_InputField;
    // Names the characters that were removed from the text because file names can't have them.
    engine::Ref<engine::Label> m_RemovedCharacters;
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::Button> m_OkButton;
    bool m_FilterInputForFilenames = false;

    void Display(const std::string& title, const std::string& defaultText, OnOkDelegate okDelegate);
    void OnOk();
    void OnCancel();

    void Created() override;
    void Opened() override;
    void Update() override;

  private:
    std::string TrimmedText() const;
    void OnValueChanged(const std::string& text);
    void ProcessInput();
};
