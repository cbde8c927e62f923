#pragma once

#include <string>

#include "engine/scene/Component.h"
#include "ui/popups/NeverShowAgain.h"

namespace engine {
class Label;
class Toggle;
}  // namespace engine

// A message over everything else, which the player may do without from now on.
class PopUpPanel : public engine::Component {
    FIELDS(PopUpPanel)
    engine::Ref<engine::Label> m_Message;
    engine::Ref<engine::Toggle> m_NeverShowAgainToggle;
    PopUpWarningCategory m_Category = PopUpWarningCategory::NONE;

    void Close();

    void Enabled() override;
    void Disabled() override;

  protected:
    void Open(const std::string& message, PopUpWarningCategory category);

  private:
    NeverShowAgain m_NeverShowAgain;
};
