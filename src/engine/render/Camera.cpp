/*
 * Keeps the list of active cameras and converts between world space, viewport fractions and
 * pixels. The conversions build on one another: TargetSize gives PixelRect, which gives Aspect,
 * which HalfView needs for the view's width at a distance. Screen functions add the pixel offset
 * to the viewport functions, and ScreenRay and GetView build on the same steps. Nothing is cached,
 * so a changed field or target size takes effect at the next call.
 */
#include "engine/render/Camera.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Collider.h"
#include "engine/platform/Screen.h"
#include "engine/render/Texture.h"
#include "engine/render/gl/WorldDrawing.h"
#include "engine/scene/Transform.h"

namespace engine {
namespace {

// Holds bare pointers in the order of enabling, so a camera must be disabled before it is
// destroyed.
std::vector<Camera*>& Cameras() {
    static std::vector<Camera*> cameras;
    return cameras;
}

}  // namespace

FIELDS_OF(Camera, m_IsOrthographic, m_OrthographicSize, m_FieldOfView, m_NearClip, m_FarClip, m_CullingMask,
          m_Depth, m_Viewport, m_Clear, m_BackgroundColor, m_AllowsMsaa)

void Camera::Enabled() {
    Cameras().push_back(this);
}
void Camera::Disabled() {
    std::erase(Cameras(), this);
}

// Called several times in each frame, so the list keeps its memory. This insertion sort needs no further
// memory and is fast enough for a few cameras.
const std::vector<Camera*>& Camera::All() {
    static std::vector<Camera*> cameras;
    // Callers share this one list, and the next call overwrites it. Enabling or disabling a camera
    // during a loop over it doesn't disturb the loop.
    cameras = Cameras();
    const auto isBefore = [](const Camera* a, const Camera* b) { return a->m_Depth < b->m_Depth; };
    // Cameras of equal depth stay in the order of enabling, because upper_bound places a newcomer
    // behind its equals. With depths 0, 2, 1, the last step rotates 1 in front of 2.
    for (auto next = cameras.begin(); next != cameras.end(); ++next)
        std::rotate(std::upper_bound(cameras.begin(), next, *next, isBefore), next, next + 1);
    return cameras;
}

bool Camera::DrawNow() {
    // Without a target, neither callback runs. With one, afterRender runs even if drawing fails,
    // so it can undo what beforeRender did.
    if (!target) return false;
    if (beforeRender) beforeRender();
    const bool isDrawn = DrawToTarget(*this);
    if (afterRender) afterRender();
    return isDrawn;
}

Vector2 Camera::TargetSize() const {
    return target ? Vector2(static_cast<float>(target->Width()), static_cast<float>(target->Height()))
                  : Screen::Size();
}

Rect Camera::PixelRect() const {
    const Vector2 size = TargetSize();
    return {m_Viewport.x * size.x, m_Viewport.y * size.y, m_Viewport.width * size.x,
            m_Viewport.height * size.y};
}

float Camera::Aspect() const {
    const Rect pixels = PixelRect();
    return pixels.height > 0.0f ? pixels.width / pixels.height : 1.0f;
}

// Returns half the width and height of what the camera sees at this distance.
Vector2 Camera::HalfView(float distance) const {
    // With a field of view of 60 degrees, half the height at distance 10 is 10 * tan(30°), about
    // 5.77. An orthographic view ignores the distance.
    const float half =
        m_IsOrthographic ? m_OrthographicSize : distance * Tan(m_FieldOfView / 2.0f * DegreesToRadians);
    return {half * Aspect(), half};
}

float Camera::PixelSize(float distance) const {
    return 2.0f * HalfView(distance).y / std::max(PixelRect().height, 1.0f);
}

Vector3 Camera::WorldToViewport(Vector3 world) const {
    const Transform& pose = GetTransform();
    const Vector3 local = pose.DirectionToLocal(world - pose.Position());
    const Vector2 half = HalfView(local.z);
    // A perspective view shrinks to a point at distance 0, which would divide by zero. Behind the
    // camera, `half` is negative and the result is mirrored, so callers must check z.
    if (half.x == 0.0f || half.y == 0.0f) return {0.5f, 0.5f, local.z};
    return {local.x / half.x / 2.0f + 0.5f, local.y / half.y / 2.0f + 0.5f, local.z};
}

Vector3 Camera::ViewportToWorld(Vector3 viewport) const {
    const Vector2 half = HalfView(viewport.z);
    const Vector3 local((viewport.x * 2.0f - 1.0f) * half.x, (viewport.y * 2.0f - 1.0f) * half.y, viewport.z);
    return GetTransform().Position() + GetTransform().DirectionToWorld(local);
}

Vector3 Camera::WorldToScreen(Vector3 world) const {
    const Vector3 viewport = WorldToViewport(world);
    const Rect pixels = PixelRect();
    return {pixels.x + viewport.x * pixels.width, pixels.y + viewport.y * pixels.height, viewport.z};
}

Vector3 Camera::ScreenToWorld(Vector3 screen) const {
    const Rect pixels = PixelRect();
    if (pixels.width == 0.0f || pixels.height == 0.0f) return GetTransform().Position();
    return ViewportToWorld(
        {(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z});
}

Ray Camera::ScreenRay(Vector2 screen) const {
    const Vector3 start = ScreenToWorld({screen.x, screen.y, m_NearClip});
    if (m_IsOrthographic) return {start, GetTransform().Forward()};
    // The direction runs between two points under the same pixel, one unit of depth apart.
    return {start, (ScreenToWorld({screen.x, screen.y, m_NearClip + 1.0f}) - start).Normalized()};
}

Camera::View Camera::GetView() const {
    const Transform& pose = GetTransform();
    const Vector2 half = HalfView(1.0f);
    // A perspective view grows in proportion to distance, so its size at distance 1 serves as the
    // growth.
    return {pose.Position(), {pose.Right(), pose.Up(), pose.Forward()}, m_NearClip,
            m_FarClip,       m_IsOrthographic ? half : Vector2(),       m_IsOrthographic ? Vector2() : half};
}

// Returns false if the whole box lies outside of one of the view's six sides. Some boxes near an edge of the
// view give true although they aren't visible.
bool Camera::View::Sees(const Box& box) const {
    const Vector3 offset = box.center - position;
    // Half the box's length along an axis: extents (1, 2, 3) on axis (0.6, 0, 0.8) give 0.6 + 2.4
    // = 3.
    const auto reach = [&](Vector3 axis) {
        return std::fabs(axis.x) * box.extents.x + std::fabs(axis.y) * box.extents.y +
               std::fabs(axis.z) * box.extents.z;
    };
    const float distance = Dot(offset, axes[2]), depth = reach(axes[2]);
    if (distance + depth < near || distance - depth > far) return false;
    // Measured at the box's far end, where the view is widest.
    const Vector2 sides = half + growth * std::max(distance + depth, near);
    return std::fabs(Dot(offset, axes[0])) - reach(axes[0]) <= sides.x &&
           std::fabs(Dot(offset, axes[1])) - reach(axes[1]) <= sides.y;
}

}  // namespace engine
