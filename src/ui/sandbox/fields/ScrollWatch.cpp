/*
 * Compares the content's position between frames to notice scrolling, and asks the interface which
 * ScrollWatch is hovered.
 */
#include "ui/sandbox/fields/ScrollWatch.h"

#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Interface.h"
#include "engine/ui/controls/ScrollView.h"
#include "input/GameInput.h"

FIELDS_OF(ScrollWatch)

const engine::ScrollView& ScrollWatch::View() const {
    return *Object().Get<engine::ScrollView>();
}

bool ScrollWatch::HasScrollFocus() const {
    return engine::FindHovered<ScrollWatch>() == this && View().CanScroll();
}

bool ScrollWatch::AnyHasScrollFocus() {
    const auto* watch = engine::FindHovered<ScrollWatch>();
    return watch && watch->HasScrollFocus();
}

void ScrollWatch::Enabled() {
    // Starts from the present position, so movement while disabled doesn't count as a drag.
    m_ContentLastY = View().Content()->Position().y;
    m_IsDraggingScrollbar = false;
}

void ScrollWatch::Update() {
    const float y = View().Content()->Position().y;
    // Reacts to movement of whatever cause, so the wheel sets the flag, too.
    if (std::fabs(y - std::exchange(m_ContentLastY, y)) > 0.001f) m_IsDraggingScrollbar = true;
    if (GameInput::GetMouseButtonUp(0)) m_IsDraggingScrollbar = false;
}
