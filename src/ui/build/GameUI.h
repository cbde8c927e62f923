#pragma once

#include <string>

#include "engine/Color.h"
#include "engine/Component.h"

namespace engine {
class Label;
}
class Panel_PopUpInputField;
class Panel_PopUpMessage;
class Panel_PopUpTwoChoices;
class Panel_PopUpWarning;

// The root of the game's interface: every window, and what they all share.
class GameUI : public engine::Component {
    FIELDS(GameUI)
    static inline engine::Ref<GameUI> m_Instance;

    static constexpr float DOUBLE_CLICK_THRESHOLD_SECONDS = 0.5f;
    static constexpr float AUTOSCROLL_START_DELAY = 0.4f;
    static constexpr float AUTOSCROLL_DELAY = 0.075f;

    engine::Ref<Panel_PopUpMessage> m_PopUpMessage;
    engine::Ref<Panel_PopUpTwoChoices> m_PopUpTwoChoices;
    engine::Ref<Panel_PopUpWarning> m_PopUpWarning;
    engine::Ref<Panel_PopUpInputField> m_PopUpInputField;

    engine::Color m_InputFieldSelectColor;
    engine::Color m_TabDefaultColor;
    engine::Color m_TabHoverColor;
    engine::Color m_TabSelectedColor;
    engine::Color m_YellowTextColor;
    float m_GridSpacing = 0.25f;

    // Shows the text in the game's letters, or in the twin's where those lack one of its characters. Without
    // a twin the first label shows everything.
    static void SetAndEnableText(engine::Label& gameFontText, engine::Label* systemFontText,
                                 const std::string& rawText);

    void Created() override;
};
