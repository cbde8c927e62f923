#pragma once

#include <string>
#include <string_view>

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// A short text over the game.
class ToolTip : public engine::Component {
    FIELDS(ToolTip)
    engine::Ref<engine::Label> m_Text;

    // Hidden, below the interface's root. None without a template.
    static ToolTip* Create(std::string_view name);
    // What stands in parentheses at the end of a text is not for the player.
    void Set(const std::string& text);
    void Hide();
};
