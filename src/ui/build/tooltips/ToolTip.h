#pragma once

#include <string>
#include <string_view>

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
class Label;
}  // namespace engine

// A box with a short text over the game. It disappears by itself some time after the last press.
class ToolTip : public engine::Component {
    FIELDS(ToolTip)
    engine::Ref<engine::Label> m_Text;
    engine::Ref<engine::Label> m_TextSystemFont;
    engine::Ref<engine::Element> m_RectTransform;

    // Creates a hidden tooltip as a child of GameUI. Returns null when there is no template.
    static ToolTip* Create(std::string_view name);

    // Set cuts the text at its first parenthesis, in which texts usually name a key. SetFullText shows all of
    // it.
    void Set(std::string_view text) { SetFullText(WithoutParenthesis(text)); }
    void SetFullText(std::string_view text);
    static std::string_view WithoutParenthesis(std::string_view text);
    // screenPos is in pixels, the offsets are in canvas units. SetScreenPosClamped also keeps the box on the
    // screen.
    void SetScreenPos(engine::Vector2 screenPos, float anchorOffsetX, float anchorOffsetY);
    void SetScreenPosClamped(engine::Vector2 screenPos, float anchorOffsetX, float anchorOffsetY);

    void Enable();
    void Disable();  // a little later, or at the next touch; IsLingering is true until then
    void DisableImmediate();
    bool IsLingering() const { return m_DoDisableTimer; }
    void ResetNoInputTimer() { m_NoInputTimer = 0.0f; }

    void Update() override;
    void Disabled() override;  // also when the tray around the box is closed: the box doesn't return with it

  private:
    void UpdateDisableTimer();
    void UpdateNoInputTimer();

    bool m_DoDisableTimer = false;
    float m_DisableTimer = 0.0f;
    float m_NoInputTimer = 0.0f;
};
