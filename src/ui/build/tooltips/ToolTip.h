#pragma once

#include <string>
#include <string_view>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
class Label;
}  // namespace engine

// A short text over the game. It goes by itself a moment after the player has let go.
class ToolTip : public engine::Component {
    FIELDS(ToolTip)
    engine::Ref<engine::Label> m_Text;
    engine::Ref<engine::Label> m_TextSystemFont;
    engine::Ref<engine::Element> m_RectTransform;

    // Hidden, below the interface's root. None without a template.
    static ToolTip* Create(std::string_view name);

    // What stands in parentheses at the end of a text is not for the player.
    void Set(std::string_view text) { SetWhole(WithoutParenthesis(text)); }
    void SetWhole(std::string_view text);
    static std::string_view WithoutParenthesis(std::string_view text);
    // The place in pixels, the offsets in the canvas's units.
    void SetScreenPos(engine::Vector2 screenPos, float anchorOffsetX, float anchorOffsetY);
    void SetScreenPosClamped(engine::Vector2 screenPos, float anchorOffsetX, float anchorOffsetY);

    void Enable();
    void Disable();  // after a while
    void DisableImmediate();
    bool IsLingering() const { return m_DoDisableTimer; }
    void ResetNoInputTimer() { m_NoInputTimer = 0.0f; }

    void Update() override;

  private:
    void UpdateDisableTimer();
    void UpdateNoInputTimer();

    bool m_DoDisableTimer = false;
    float m_DisableTimer = 0.0f;
    float m_NoInputTimer = 0.0f;
};
