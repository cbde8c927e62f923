/*
 * Converts between a scroll position and the handle's place on its track, as fractions from the
 * lower end. Show() sets the handle's anchors. A press or drag reverses that calculation but only
 * reports the result through m_OnMove, so the handle stays where it is until Show() is called.
 */
#include "engine/ui/controls/ScrollBar.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"

namespace engine {

FIELDS_OF_DERIVED(ScrollBar, Widget, Optional, m_Handle)

namespace {

// In canvas units.
constexpr float MinHandleHeight = 32.0f;

}  // namespace

void ScrollBar::Show(float position, float size) {
    m_Position = position;
    m_Size = size;
    if (!m_Handle || !m_Handle->ParentElement()) return;
    const float track = m_Handle->ParentElement()->Size().y;
    // On a track of 200 units the minimum is 0.16, so size 0.05 at position 0.5 spans 0.42 to
    // 0.58. A track without height gets a full handle.
    const float height = track > 0.0f ? std::min(std::max(size, MinHandleHeight / track), 1.0f) : 1.0f;
    const float low = position * (1.0f - height);
    m_Handle->SetAnchors({{0.0f, low}, {1.0f, low + height}});
}

float ScrollBar::FractionAt(Vector2 pixels) const {
    const Element* track = m_Handle ? m_Handle->ParentElement() : nullptr;
    if (!track) return 0.0f;
    const Rect rect = track->LocalRect();
    return rect.height > 0.0f ? (track->PixelsToLocal(pixels).y - rect.y) / rect.height : 0.0f;
}

void ScrollBar::PointerDown(PointerEvent& event) {
    if (event.button != 0 || !m_Handle) return;
    m_IsDragged = true;
    const Anchors& handle = m_Handle->GetAnchors();
    const float fraction = FractionAt(event.position);
    const bool isOnHandle = fraction >= handle.low.y && fraction <= handle.high.y;
    // A handle that is hit keeps its distance to the pointer. Otherwise its middle jumps there in
    // the call below.
    m_GrabOffset = isOnHandle ? fraction - handle.low.y : (handle.high.y - handle.low.y) / 2.0f;
    Dragged(event);
}

void ScrollBar::Dragged(PointerEvent& event) {
    if (event.button != 0 || !m_Handle) return;
    const Anchors& handle = m_Handle->GetAnchors();
    // Read from the anchors, not from m_Size, because the minimum height may have enlarged the
    // handle.
    const float room = 1.0f - (handle.high.y - handle.low.y);
    if (room <= 0.0f) return;
    // Reverses Show(): fraction 0.5, offset 0.08 and room 0.84 give position 0.5.
    const float position = std::clamp((FractionAt(event.position) - m_GrabOffset) / room, 0.0f, 1.0f);
    if (position != m_Position) m_OnMove.Invoke(position);
}

}  // namespace engine
