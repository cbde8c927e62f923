#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "ui/popups/NeverShowAgain.h"

namespace engine {
class Button;
class Label;
class Toggle;
}  // namespace engine

class Panel_PopUpMessage : public engine::Component {
    FIELDS(Panel_PopUpMessage)
    using OnChoiceDelegate = std::function<void()>;

    OnChoiceDelegate m_OnOkDelegate;
    OnChoiceDelegate m_OnCancelDelegate;
    engine::Ref<engine::Label> m_Message;
    engine::Ref<engine::Toggle> m_NeverShowAgainToggle;
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::Button> m_OkButton;
    engine::Ref<engine::SceneObject> m_GoodNewsBadge;  // covers the question mark
    PopUpWarningCategory m_Category = PopUpWarningCategory::NONE;

    // False while another message is open.
    bool Display(const std::string& message, OnChoiceDelegate okDelegate, OnChoiceDelegate cancelDelegate,
                 PopUpWarningCategory warningCategory);
    void Close();
    void OnOk();
    void OnCancel();
    void PlayOkTween();  // draws the eye to the button

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

  private:
    NeverShowAgain m_NeverShowAgain;
};
