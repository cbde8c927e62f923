#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

namespace engine {
class ScrollView;
}

// Stands beside the ScrollView of an editor panel and tells when the player uses it. The camera then ignores
// the drag or the mouse wheel.
class ScrollWatch : public engine::Component, public engine::HoverListener {
    FIELDS(ScrollWatch)

    // True if the content has moved since the mouse button was last released.
    bool IsDraggingScrollbar() const { return m_IsDraggingScrollbar; }
    // True if the mouse wheel would scroll the content now.
    bool HasScrollFocus() const;
    static bool AnyHasScrollFocus() { return m_Hovered && m_Hovered->HasScrollFocus(); }

    void Enabled() override;
    void Update() override;
    void Disabled() override { PointerLeft(); }
    void PointerEntered() override { m_Hovered = this; }
    void PointerLeft() override;

  private:
    const engine::ScrollView& View() const;

    static inline engine::Ref<ScrollWatch> m_Hovered;
    float m_ContentLastY = 0.0f;
    bool m_IsDraggingScrollbar = false;
};
