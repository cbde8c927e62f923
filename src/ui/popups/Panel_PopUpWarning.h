#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "ui/popups/NeverShowAgain.h"

namespace engine {
class Button;
class Label;
class Toggle;
}  // namespace engine

class Panel_PopUpWarning : public engine::Component {
    FIELDS(Panel_PopUpWarning)
    engine::Ref<engine::Label> m_Message;
    engine::Ref<engine::Toggle> m_NeverShowAgainToggle;
    engine::Ref<engine::Button> m_OkButton;
    engine::Ref<engine::Button> m_CancelButton;        // stands in for the other one, and does the same
    engine::Ref<engine::SceneObject> m_GoodNewsBadge;  // covers the warning sign
    PopUpWarningCategory m_Category = PopUpWarningCategory::NONE;

    // False while another warning is open.
    bool Display(const std::string& message, PopUpWarningCategory category);
    void Close();
    void OnOk();

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

  private:
    NeverShowAgain m_NeverShowAgain;
};
