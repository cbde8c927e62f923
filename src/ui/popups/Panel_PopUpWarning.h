#pragma once

#include <string>

#include "ui/popups/PopUpPanel.h"

namespace engine {
class Button;
}

// The window behind PopUpWarning: a text with one button.
class Panel_PopUpWarning : public PopUpPanel {
    FIELDS(Panel_PopUpWarning)
    engine::Ref<engine::Button> m_OkButton;
    // Replaces m_OkButton and does the same (PopUpWarning::UseCancelButtonInsteadOfOK).
    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::SceneObject> m_GoodNewsBadge;  // replaces the warning sign for good news

    // Returns false, and shows nothing, while another warning is open.
    bool Display(const std::string& message, PopUpWarningCategory category);
    void OnOk();

    void Created() override;
    void Update() override;
};
