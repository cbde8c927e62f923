/*
 * Lowers the element below the visible others that cover its home, and puts it back when they are
 * gone. Each layout measures from m_Home and not from the current height, so repeated calls don't
 * add up. A height that was set by other code becomes the new home.
 */
#include "ui/widgets/StandsBelow.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

FIELDS_OF(StandsBelow, m_Others, m_Gap)

void StandsBelow::LaidOut() {
    auto& element = *Object().Get<engine::Element>();
    const engine::Canvas* canvas = element.GetCanvas();
    if (!canvas) return;
    const engine::Vector2 place = element.Position();
    if (place.y != m_Given) m_Home = place.y;
    const float scale = canvas->PixelsPerUnit();
    const engine::Rect own = element.PixelRect();
    // Where the element's edges are while it stands at home.
    const float top = own.Max().y + (*m_Home - place.y) * scale, bottom = top - own.height;
    float y = *m_Home;
    for (const engine::Element* other : m_Others) {
        if (!other || !other->Object().IsActiveInTree()) continue;
        const engine::Rect pixels = other->PixelRect();
        // Tested against the edges at home. With the current edges, an element that has moved out
        // of the way would no longer overlap, go back, and overlap again at the next layout.
        const bool isThere = pixels.Min().x < own.Max().x && pixels.Max().x > own.Min().x &&
                             pixels.Min().y < top && pixels.Max().y > bottom;
        // Pixels become units before the gap is taken off: 90 pixels at 3 per unit and a gap of 12
        // lower the element by 42.
        if (isThere) y = std::min(y, *m_Home - (top - pixels.Min().y) / scale - m_Gap);
    }
    m_Given = place.y;
    if (engine::Approximately(y, place.y)) return;
    element.SetPosition({place.x, y});
    m_Given = element.Position().y;
    engine::Layout::Arrange(element);
}
