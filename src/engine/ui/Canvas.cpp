#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/FieldValues.h"
#include "engine/Renderer.h"
#include "engine/Screen.h"
#include "engine/ui/Interface.h"

namespace engine {
namespace {

constexpr int PaintingOrder = 100;

std::vector<Canvas*>& Canvases() {
    static std::vector<Canvas*> canvases;
    return canvases;
}

}  // namespace

const std::vector<Canvas*>& Canvas::All() {
    std::stable_sort(Canvases().begin(), Canvases().end(),
                     [](const Canvas* a, const Canvas* b) { return a->m_Order < b->m_Order; });
    return Canvases();
}

Vector2 Canvas::Size() const {
    return {Width, Width / Screen::Shape()};
}

float Canvas::PixelsPerUnit() const {
    return Screen::Size().x / Width;
}

void Canvas::PlaceSelf() const {
    const Vector2 center = Scale(Screen::Size(), Pivot());
    const float scale = PixelsPerUnit();
    Transform& transform = GetTransform();
    const Vector3 place = transform.LocalPosition();
    if (place.x == center.x && place.y == center.y && transform.LocalScale().x == scale) return;
    transform.SetLocalPosition({center.x, center.y});
    transform.SetLocalScale({scale, scale, scale});
}

void Canvas::Enabled() {
    static const bool isPainted = (AddPainting(PaintingOrder, PaintInterface), true);
    (void)isPainted;
    Canvases().push_back(this);
}

void Canvas::Disabled() {
    std::erase(Canvases(), this);
}

FIELDS_OF_DERIVED(Canvas, Element, m_Order, m_TakesHits)

}  // namespace engine
