#pragma once

#include <functional>
#include <string>

#include "ui/popups/PopUpPanel.h"

namespace engine {
class Button;
}

class Panel_PopUpMessage : public PopUpPanel {
    FIELDS(Panel_PopUpMessage)
    using OnChoiceDelegate = std::function<void()>;

    OnChoiceDelegate m_OnOkDelegate;
    OnChoiceDelegate m_OnCancelDelegate;
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::Button> m_OkButton;
    engine::Ref<engine::SceneObject> m_GoodNewsBadge;  // covers the question mark

    // False while another message is open.
    bool Display(const std::string& message, OnChoiceDelegate okDelegate, OnChoiceDelegate cancelDelegate,
                 PopUpWarningCategory warningCategory);
    void OnOk();
    void OnCancel();
    void PlayOkTween();  // draws the eye to the button

    void Created() override;
    void Opened() override;
    void Update() override;
};
