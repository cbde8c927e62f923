/*
 * Works out after each layout how far down the element has to go from its own height, m_OwnY, to
 * clear the visible others. It starts from there every time, so the element returns once nothing
 * is in its way. m_AssignedY tells its own moves from those of other code.
 */
#include "ui/widgets/StackBelow.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

FIELDS_OF(StackBelow, m_Others, m_Gap)

void StackBelow::LaidOut() {
    auto& element = *Object().Get<engine::Element>();
    const engine::Canvas* canvas = element.GetCanvas();
    if (!canvas) return;
    const engine::Vector2 position = element.Position();
    // A height that wasn't assigned here comes from elsewhere and becomes the new home. In the
    // first call m_AssignedY is empty, so this sets m_OwnY before it is read.
    if (position.y != m_AssignedY) m_OwnY = position.y;
    const float scale = canvas->PixelsPerUnit();
    const engine::Rect own = element.PixelRect();
    // Where the element's edges are while it stands at home.
    const float top = own.Max().y + (*m_OwnY - position.y) * scale, bottom = top - own.height;
    float y = *m_OwnY;
    for (const engine::Element* other : m_Others) {
        if (!other || !other->Object().IsActiveInTree()) continue;
        const engine::Rect pixels = other->PixelRect();
        const bool overlaps = pixels.Min().x < own.Max().x && pixels.Max().x > own.Min().x &&
                              pixels.Min().y < top && pixels.Max().y > bottom;
        // With home 0, top 500, a lower edge at 440, 2 pixels per unit and a gap of 12, y is 0 -
        // 60 / 2 - 12 = -42. The lowest result wins.
        if (overlaps) y = std::min(y, *m_OwnY - (top - pixels.Min().y) / scale - m_Gap);
    }
    m_AssignedY = position.y;
    if (engine::Approximately(y, position.y)) return;
    element.SetPosition({position.x, y});
    // Read back from the element, because the next call compares it exactly.
    m_AssignedY = element.Position().y;
    engine::Layout::Arrange(element);
}
