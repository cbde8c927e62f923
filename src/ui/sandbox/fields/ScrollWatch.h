#pragma once

#include "engine/scene/Component.h"

namespace engine {
class ScrollView;
}

// Stands beside the ScrollView of an editor panel and tells when the player uses it. The camera then ignores
// the drag or the mouse wheel.
class ScrollWatch : public engine::Component {
    FIELDS(ScrollWatch)

    // True if the content has moved since the mouse button was last released.
    bool IsDraggingScrollbar() const { return m_IsDraggingScrollbar; }
    // True if the mouse wheel would scroll the content now.
    bool HasScrollFocus() const;
    static bool AnyHasScrollFocus();

    void Enabled() override;
    void Update() override;

  private:
    const engine::ScrollView& View() const;

    float m_ContentLastY = 0.0f;
    bool m_IsDraggingScrollbar = false;
};
