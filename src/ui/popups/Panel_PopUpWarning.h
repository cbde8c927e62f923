#pragma once

#include <string>

#include "ui/popups/PopUpPanel.h"

namespace engine {
class Button;
}

class Panel_PopUpWarning : public PopUpPanel {
    FIELDS(Panel_PopUpWarning)
    engine::Ref<engine::Button> m_OkButton;
    engine::Ref<engine::Button> m_CancelButton;        // stands in for the other one, and does the same
    engine::Ref<engine::SceneObject> m_GoodNewsBadge;  // covers the warning sign

    // False while another warning is open.
    bool Display(const std::string& message, PopUpWarningCategory category);
    void OnOk();

    void Created() override;
    void Update() override;
};
