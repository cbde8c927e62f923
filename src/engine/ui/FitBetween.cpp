#include "engine/ui/FitBetween.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace engine {

FIELDS_OF(FitBetween, m_Left, m_Right, m_Gap, m_MinWidth)

namespace {

// Returns false for elements that are higher or lower than this one, because these can't be in its way.
bool IsAtSameHeight(const Element* other, const Element& element, const Canvas& canvas) {
    if (!other || !other->Object().IsActiveInTree()) return false;
    const auto height = [&](const Element& of, Vector2 point) { return of.PlacedToPixels(point, canvas).y; };
    return height(*other, other->PlacedRect().Min()) < height(element, element.PlacedRect().Max()) &&
           height(*other, other->PlacedRect().Max()) > height(element, element.PlacedRect().Min());
}

// The x of a point of the element, in the canvas's units from its left edge.
float CanvasX(const Element& element, Vector2 point, const Canvas& canvas) {
    return element.PlacedToPixels(point, canvas).x / canvas.PixelsPerUnit();
}

struct Room {
    float left, right;
};

// The room that the elements on both sides leave free, in the canvas's units. An element that has gone to the
// other side of the original place is in nobody's way.
Room FindRoom(const FitBetween& settings, const Element& element, const Canvas& canvas, Room reserved) {
    Room room{settings.m_Gap, canvas.Size().x - settings.m_Gap};
    const auto edges = [&](const Element& other) {
        return Room{CanvasX(other, other.PlacedRect().Min(), canvas) - settings.m_Gap,
                    CanvasX(other, other.PlacedRect().Max(), canvas) + settings.m_Gap};
    };
    for (const Element* other : settings.m_Left)
        if (IsAtSameHeight(other, element, canvas) && edges(*other).left < reserved.right)
            room.left = std::max(room.left, edges(*other).right);
    for (const Element* other : settings.m_Right)
        if (IsAtSameHeight(other, element, canvas) && edges(*other).right > reserved.left)
            room.right = std::min(room.right, edges(*other).left);
    return room;
}

}  // namespace

void FitBetween::LaidOut() {
    Element& element = *Object().Get<Element>();
    const Canvas* canvas = element.GetCanvas();
    if (!canvas) return;
    const Vector2 position = element.Position(), size = element.PlacedRect().Size();
    if (!m_Original) m_Original = {position.x, size.x};

    // From the middle of the element to its pivot, as a share of its width.
    const float pivot = element.Pivot().x - 0.5f;
    // The middle of the element at its original place.
    const float original =
        CanvasX(element, {}, *canvas) - (position.x - m_Original->x) - pivot * m_Original->width;
    const float reach = 0.5f * m_Original->width;
    const auto [left, right] = FindRoom(*this, element, *canvas, {original - reach, original + reach});
    const float roomAround = 2.0f * std::min(original - left, right - original);
    const bool stays = roomAround >= std::min(m_MinWidth, m_Original->width);
    const float width = std::clamp(stays ? roomAround : right - left, 0.0f, m_Original->width);
    const float half = 0.5f * width;
    const float middle =
        stays ? original : std::clamp(original, left + half, std::max(right - half, left + half));
    const float x = m_Original->x + middle - original + pivot * (width - m_Original->width);
    if (Approximately(x, position.x) && Approximately(width, size.x)) return;
    element.SetSize({width, size.y});
    element.SetPosition({x, position.y});
    Layout::Arrange(element);
}

}  // namespace engine
