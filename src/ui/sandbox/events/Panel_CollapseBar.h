#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

namespace engine {
class Element;
}
class Panel_EventEditor;
class PointerEvents;

// The bar at the top of the event editor. A click opens or collapses the editor, a drag changes its height.
// The height is saved in the profile.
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
    bool m_IgnoreNextClick = false;  // the release after a drag isn't a click
    // In pixels, at the start of a drag: the distance from the pointer up to the top of the editor, and the
    // editor's height.
    float m_MoveOffset = 0.0f;
    float m_MoveStartPos = 0.0f;
};
