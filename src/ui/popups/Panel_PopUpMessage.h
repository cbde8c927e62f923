#pragma once

#include <functional>
#include <string>

#include "ui/popups/PopUpPanel.h"

namespace engine {
class Button;
}

// The window behind PopUpMessage: a message with an OK and a cancel button.
class Panel_PopUpMessage : public PopUpPanel {
    FIELDS(Panel_PopUpMessage)
    using OnChoiceDelegate = std::function<void()>;

    OnChoiceDelegate m_OnOkDelegate;
    OnChoiceDelegate m_OnCancelDelegate;
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::Button> m_OkButton;
    engine::Ref<engine::SceneObject> m_GoodNewsBadge;  // replaces the question mark for good news
    engine::Ref<engine::Element> m_Window;

    // Returns false, and shows nothing, while another message is open.
    bool Display(const std::string& message, OnChoiceDelegate okDelegate, OnChoiceDelegate cancelDelegate,
                 PopUpWarningCategory warningCategory);
    void OnOk();
    void OnCancel();
    void PlayOkTween();  // makes the OK button pulse

    void Created() override;
    void Opened() override;
    void Update() override;
};
