#pragma once

#include "engine/scene/Component.h"
#include "engine/ui/Pointer.h"

namespace engine {
class ScrollView;
}

// On the scroll view of one of the editor's panels: the camera keeps still while that moves instead.
class ScrollWatch : public engine::Component, public engine::HoverListener {
    FIELDS(ScrollWatch)

    // It has moved, by whatever means, since the pointer's button was last released.
    bool IsDraggingScrollbar() const { return m_IsDraggingScrollbar; }
    // The wheel would move it.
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
