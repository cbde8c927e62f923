#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
}
class Panel_EventEditor;
class PointerEvents;

// The bar at the upper edge of the event editor. A click raises or collapses the editor. A drag sets its
// height, which is saved in the profile.
class Panel_CollapseBar : public engine::Component {
    FIELDS(Panel_CollapseBar)
    engine::Ref<PointerEvents> m_CollapseBarPointerEvents;

    bool IsMoving() const { return m_IsMoving; }
    void StopMoving() { OnUpCollapseBar(); }
    void OnDownCollapseBar();
    void OnUpCollapseBar();
    void OnClickedCollapseBar();

    void Created() override;
    void Update() override;
    void Disabled() override { m_IsMoving = false; }

  private:
    void MoveWithPointer(engine::Vector2 screenPos);
    bool EditorIsHigherThanBar() const;

    engine::Ref<Panel_EventEditor> m_EventEditor;
    engine::Ref<engine::Element> m_CollapseBarRectTransform;
    bool m_IsMoving = false;
    bool m_IgnoreNextClick = false;  // the click that ends a drag
    // Set when the bar is pressed, in pixels: the height of the editor minus that of the pointer, and the
    // height of the editor.
    float m_MoveOffset = 0.0f;
    float m_MoveStartPos = 0.0f;
};
