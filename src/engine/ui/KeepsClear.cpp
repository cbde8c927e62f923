/*
 * Moves and narrows an element after the layout, so that it stays clear of the neighbours listed
 * for its left and right. LaidOut() measures in canvas units, so that elements with different
 * parents can be compared, and starts from the original place that it stored on its first call.
 * When the result differs from the current place, it arranges the element's contents again.
 */
#include "engine/ui/KeepsClear.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace engine {

FIELDS_OF(KeepsClear, m_Left, m_Right, m_Gap, m_LeastWidth)

namespace {

// Returns false for elements that are higher or lower than this one, because these can't be in its way.
bool StandsBeside(const Element* other, const Element& element, const Canvas& canvas) {
    if (!other || !other->Object().IsActiveInTree()) return false;
    const auto height = [&](const Element& of, Vector2 point) { return of.PlacedToPixels(point, canvas).y; };
    // Ranges that only touch don't overlap: 100 to 140 isn't beside 140 to 180.
    return height(*other, other->PlacedRect().Min()) < height(element, element.PlacedRect().Max()) &&
           height(*other, other->PlacedRect().Max()) > height(element, element.PlacedRect().Min());
}

}  // namespace

void KeepsClear::LaidOut() {
    Element& element = *Object().Get<Element>();
    const Canvas* canvas = element.GetCanvas();
    if (!canvas) return;
    const Vector2 place = element.Position(), size = element.PlacedRect().Size();
    if (!m_Home) m_Home = {place.x, size.x};

    const float scale = canvas->PixelsPerUnit();
    const auto acrossCanvas = [&](const Element& of, Vector2 point) {
        return of.PlacedToPixels(point, *canvas).x / scale;
    };
    float left = 0.0f, right = canvas->Size().x;
    for (const Element* other : m_Left)
        if (StandsBeside(other, element, *canvas))
            left = std::max(left, acrossCanvas(*other, other->PlacedRect().Max()) + m_Gap);
    for (const Element* other : m_Right)
        if (StandsBeside(other, element, *canvas))
            right = std::min(right, acrossCanvas(*other, other->PlacedRect().Min()) - m_Gap);
    const float pivot = element.Pivot().x - 0.5f;
    const float home =
        // The middle of the element at its original place.
        acrossCanvas(element, {}) - (place.x - m_Home->x) - pivot * m_Home->width;
    // With the middle at 250 and free space from 180 to 290, the nearer side leaves 40, so a width
    // of 80 fits at home.
    const float roomAtHome = 2.0f * std::min(home - left, right - home);
    const bool stays = roomAtHome >= std::min(m_LeastWidth, m_Home->width);
    const float width = std::clamp(stays ? roomAtHome : right - left, 0.0f, m_Home->width);
    const float half = 0.5f * width;
    // The inner max keeps the limits in order, as std::clamp demands, even if the neighbours leave
    // no room.
    const float middle = stays ? home : std::clamp(home, left + half, std::max(right - half, left + half));
    // The position belongs to the pivot, so a change of width needs a correction: with the pivot
    // at the left edge, 10 units less width add 5.
    const float x = m_Home->x + middle - home + pivot * (width - m_Home->width);
    if (Approximately(x, place.x) && Approximately(width, size.x)) return;
    element.SetSize({width, size.y});
    element.SetPosition({x, place.y});
    Layout::Arrange(element);
}

}  // namespace engine
