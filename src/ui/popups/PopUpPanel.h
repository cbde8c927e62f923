#pragma once

#include <string>

#include "ui/Window.h"
#include "ui/popups/NeverShowAgain.h"

namespace engine {
class Label;
class Toggle;
}  // namespace engine

// Base of the pop-ups with a message, which the player can switch off by category ("never show again").
class PopUpPanel : public Window {
    FIELDS(PopUpPanel)
    engine::Ref<engine::Label> m_Message;
    engine::Ref<engine::Toggle> m_NeverShowAgainToggle;
    PopUpWarningCategory m_Category = PopUpWarningCategory::NONE;

    PopUpPanel();
    void Close();

    void Opened() override;

  protected:
    void Open(const std::string& message, PopUpWarningCategory category);

  private:
    NeverShowAgain m_NeverShowAgain;
};
