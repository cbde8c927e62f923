#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

namespace engine {
class ScrollView;
}

// A component for the scroll views of the editor's panels. It keeps the camera from moving while the player
// scrolls a panel.
class ScrollWatch : public engine::Component, public engine::HoverListener {
    FIELDS(ScrollWatch)

    // Whether the view has scrolled since the pointer's button was last released.
    bool IsDraggingScrollbar() const { return m_IsDraggingScrollbar; }
    // Whether the mouse wheel would scroll this view.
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
