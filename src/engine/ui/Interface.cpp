/*
 * Turns the tree of a canvas into a flat list of painted widgets, from back to front, and uses it
 * for both painting and hit tests, so that the two agree about what is in front. LayOutInterface()
 * places and arranges every canvas and then calls the AfterLayout components. PaintInterface()
 * doesn't call PlaceTree() itself, so it has to come after that. Hit tests do call it, and walk
 * through the canvases and the list backwards.
 */
#include "engine/ui/Interface.h"

#include "engine/platform/Input.h"
#include "engine/render/Painter.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/AfterLayout.h"
#include "engine/ui/Brush.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

namespace engine {
namespace {

// Lists all visible widgets of a canvas from back to front, with the looks that they get from their parents.
class Collector {
  public:
    const std::vector<ShownWidget>& Collect(const Canvas& canvas) {
        m_Shown.clear();
        m_OnTop.clear();
        Visit(canvas.Object(), {});
        // Elements with m_IsOnTop can contain others, which are added to this list meanwhile.
        for (size_t i = 0; i < m_OnTop.size(); i++)
            VisitInside(*m_OnTop[i].object, m_OnTop[i].object->Get<Element>(), m_OnTop[i].look);
        return m_Shown;
    }

  private:
    struct OnTop {
        const SceneObject* object;
        Look look;
    };

    void Visit(const SceneObject& object, const Look& look) {
        if (!object.IsActiveInTree()) return;
        const Element* element = object.Get<Element>();
        if (!element || !element->m_IsOnTop) return VisitInside(object, element, look);
        // Alpha and the hit flags are still inherited, but not the clip, so the element can reach
        // beyond the area that clips its parents.
        m_OnTop.push_back({&object, {look.alpha, 0.0f, look.takesHits, look.isInteractable, {}}});
    }

    // `look` is a copy, which the loop in Collect() needs too: its list can grow and move in
    // memory during the call.
    void VisitInside(const SceneObject& object, const Element* element, Look look) {
        const size_t first = m_Shown.size();
        for (Component* component : object.Components()) {
            const auto* widget = Cast<Widget>(component);
            if (!widget || !widget->IsEnabled()) continue;
            widget->ModifyLook(look);
            if (element && widget->IsPainted()) m_Shown.push_back({widget, element, {}});
        }
        // Only now is the look complete, because a widget can change it after others of the same
        // object were added.
        for (size_t i = first; i < m_Shown.size(); i++) m_Shown[i].look = look;
        for (const SceneObject* child : object.Children()) Visit(*child, look);
    }

    std::vector<ShownWidget> m_Shown;
    std::vector<OnTop> m_OnTop;
};

void AddHits(std::vector<SceneObject*>& hits, const Canvas& canvas, Vector2 pixels) {
    canvas.PlaceTree();
    const Vector3 world = canvas.PixelsToWorld(pixels);
    // Static to keep its memory, because this function is called several times in each frame.
    static Collector collector;
    const std::vector<ShownWidget>& shown = collector.Collect(canvas);
    for (size_t i = shown.size(); i-- > 0;) {
        const auto& [widget, element, look] = shown[i];
        if (!widget->TakesHits() || !look.takesHits || (look.clip && !look.clip->Contains(pixels))) continue;
        SceneObject* object = &widget->Object();
        const Vector3 local = object->transform.PointToLocal(world);
        const bool isHit = element->PlacedRect().Contains({local.x, local.y});
        // Widgets of one object stand next to each other in the list, so comparing with the last
        // hit is enough to name the object once.
        if (isHit && (hits.empty() || hits.back() != object)) hits.push_back(object);
    }
}

Brush BrushFor(Painter& painter, const ShownWidget& shown, const Canvas& canvas) {
    // The differences from the origin give the pixels of one unit along each axis: (100, 50) and
    // (102, 50) make a step of (2, 0).
    const Vector2 origin = shown.element->PlacedToPixels({}, canvas);
    return {painter,
            origin,
            shown.element->PlacedToPixels({1.0f, 0.0f}, canvas) - origin,
            shown.element->PlacedToPixels({0.0f, 1.0f}, canvas) - origin,
            shown.look.alpha,
            shown.look.light};
}

void PaintCanvas(Painter& painter, const Canvas& canvas) {
    for (const ShownWidget& shown : ShownWidgets(canvas)) {
        if (shown.look.alpha <= 0.0f) continue;
        if (shown.look.clip) painter.PushClip(*shown.look.clip);
        shown.widget->Paint(BrushFor(painter, shown, canvas), shown.element->PlacedRect());
        if (shown.look.clip) painter.PopClip();
    }
}

}  // namespace

std::vector<ShownWidget> ShownWidgets(const Canvas& canvas) {
    // Copies the list, because the collector that owns it is gone after this line.
    return Collector().Collect(canvas);
}

std::vector<SceneObject*> HitTest(Vector2 pixels, const Canvas* only) {
    std::vector<SceneObject*> hits;
    HitTest(pixels, only, hits);
    return hits;
}

void HitTest(Vector2 pixels, const Canvas* only, std::vector<SceneObject*>& hits) {
    hits.clear();
    const std::vector<Canvas*>& canvases = Canvas::All();
    // Later canvases are painted over earlier ones, so they are asked first.
    for (size_t i = canvases.size(); i-- > 0;)
        if (canvases[i]->m_TakesHits && (!only || canvases[i] == only)) AddHits(hits, *canvases[i], pixels);
}

bool IsPointerOverInterface() {
    static std::vector<SceneObject*> hits;
    HitTest(Input::PointerPosition(), nullptr, hits);
    return !hits.empty();
}

void LayOutInterface() {
    // Arrange() calls no game code, so the list of canvases can't change in this loop.
    for (Canvas* canvas : Canvas::All()) {
        canvas->PlaceTree();
        Layout::Arrange(*canvas);
    }
    // Runs outside the loop, so whatever these calls do to the list of canvases can't disturb it.
    AfterLayout::CallAll();
}

void PaintInterface(Painter& painter) {
    for (const Canvas* canvas : Canvas::All()) PaintCanvas(painter, *canvas);
}

}  // namespace engine
