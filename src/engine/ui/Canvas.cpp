/*
 * Sets the scale between interface units and pixels, and converts between pixels and the world.
 * For a canvas on the screen, Size() chooses the width in units, PixelsPerUnit() divides the
 * screen's pixels by it, and PlaceTransform() makes the result the transform's scale, so world
 * coordinates there are pixels. A canvas in the world leaves its transform alone and converts
 * through a camera instead. Enabled canvases are in one list, which All() sorts again when their
 * order no longer fits.
 */
#include "engine/ui/Canvas.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/platform/Device.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/Interface.h"
#include "engine/ui/controls/ScreenKeyboard.h"

namespace engine {

FIELDS_OF_DERIVED(Canvas, Element, m_Order, m_IsInWorld, m_TakesHits, Optional, m_Camera)

namespace {

constexpr int PaintingOrder = 100;

std::vector<Canvas*>& Canvases() {
    static std::vector<Canvas*> canvases;
    return canvases;
}

// The width in units at which a fingertip is as wide as a control with its gap.
float WidthForFingers() {
    // A screen 112 mm wide has room for 16 fingertips of 7 mm, which gives 16 * 65 = 1040 units.
    const float millimeters = Screen::Size().x / Device::PixelsPerMillimeter();
    return millimeters / FingerMillimeters * (FingerSize + FingerGap);
}

}  // namespace

const std::vector<Canvas*>& Canvas::All() {
    const auto isBehind = [](const Canvas* a, const Canvas* b) { return a->m_Order < b->m_Order; };
    // Sorting allocates memory, and this function is called several times in each frame.
    if (!std::is_sorted(Canvases().begin(), Canvases().end(), isBehind))
        std::ranges::stable_sort(Canvases(), isBehind);
    return Canvases();
}

Vector2 Canvas::Size() const {
    if (m_IsInWorld) return Element::Size();
    const float aspect = Screen::Aspect();
    // A 2:1 screen gets 1280 by 640 units. At 2.5:1, 1280 units would leave a height of only 512,
    // so the width becomes 540 * 2.5 = 1350.
    float width = std::max(DefaultWidth, MinHeight * aspect);
    if (Device::IsPhone())
        width = std::clamp(WidthForFingers(), std::max(MinWidth, MinHeight * aspect), width);
    return {width, width / aspect};
}

float Canvas::PixelsPerUnit() const {
    return m_IsInWorld ? Distance(LocalToPixels({0.0f, 1.0f}), LocalToPixels({}))
                       : Screen::Size().x / Size().x;
}

const Camera* Canvas::FindCamera() const {
    if (m_Camera) return m_Camera;
    for (const Camera* camera : Camera::All())
        if (!camera->target) return camera;
    return nullptr;
}

Vector2 Canvas::WorldToPixels(Vector3 world) const {
    const Camera* camera = m_IsInWorld ? FindCamera() : nullptr;
    const Vector3 pixels = camera ? camera->WorldToScreen(world) : world;
    return {pixels.x, pixels.y};
}

Vector3 Canvas::PixelsToWorld(Vector2 pixels) const {
    const Vector3 own = GetTransform().Position();
    const Camera* camera = m_IsInWorld ? FindCamera() : nullptr;
    if (!camera) return {pixels.x, pixels.y, own.z};
    // A pixel alone stands for a whole line into the scene. The depth of the canvas's own position
    // picks the point on it.
    return camera->ScreenToWorld({pixels.x, pixels.y, camera->WorldToScreen(own).z});
}

void Canvas::PlaceTransform(Vector2) const {
    if (m_IsInWorld) return;
    const Vector2 center = Scale(Screen::Size(), Pivot()) + Vector2(0.0f, ScreenKeyboard::Lift());
    const float scale = PixelsPerUnit();
    Transform& transform = GetTransform();
    const Vector3 position = transform.LocalPosition();
    // Every Place() of an element below comes through here, so the transform is written only if
    // something differs.
    if (position.x == center.x && position.y == center.y && transform.LocalScale().x == scale) return;
    transform.SetLocalPosition({center.x, center.y});
    transform.SetLocalScale({scale, scale, scale});
}

void Canvas::Enabled() {
    // The first canvas registers the function that paints all of them.
    static const bool isPainted = (AddOverlay(PaintingOrder, PaintInterface), true);
    (void)isPainted;
    Canvases().push_back(this);
}

void Canvas::Disabled() {
    std::erase(Canvases(), this);
}

}  // namespace engine
