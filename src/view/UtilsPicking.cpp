/*
 * Turns screen positions into world points and colliders, and intersects rays with planes.
 * GetClosestRaycastHit collects candidates along a ray and, for a finger, also among the colliders
 * around the touch. It ranks them by how far their object's position is from the point in pixels,
 * not by depth, so an object behind another one can win. The two plane functions at the end are
 * pure geometry and need no camera.
 */
#include "view/UtilsPicking.h"

#include <algorithm>
#include <limits>
#include <span>

#include "engine/picking/Picking.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Canvas.h"
#include "foundation/utils/UtilsLayers.h"
#include "view/Cameras.h"

using engine::Collider;
using engine::RayHit;
using engine::Vector2;
using engine::Vector3;

namespace Utils {

Vector3 GetWorldPointFromScreenPos(Vector2 screenPos) {
    return Cameras::MainCamera()->ScreenToWorld(screenPos).XY();
}

float GetTouchRadius() {
    constexpr float HalfFingertip = 22.0f;  // in canvas units
    const std::vector<engine::Canvas*>& canvases = engine::Canvas::All();
    const auto screen = std::ranges::find(canvases, false, &engine::Canvas::m_IsInWorld);
    // Without a canvas on the screen there is no scale to convert the fingertip with, and 0 also
    // switches off the wider search in GetClosestRaycastHit.
    if (!engine::Input::IsFinger() || screen == canvases.end()) return 0.0f;
    return HalfFingertip * (*screen)->PixelsPerUnit();
}

Collider* GetClosestRaycastHit(Vector2 screenPos, uint32_t layerMask,
                               const std::function<bool(const Collider&)>& filter) {
    constexpr size_t MaxHits = 32;
    const engine::Camera& camera = *Cameras::MainCamera();
    Collider* closest = nullptr;
    float closestDistance = std::numeric_limits<float>::max();
    const auto consider = [&](Collider* collider, float maxDistance = std::numeric_limits<float>::max()) {
        const Vector3 position = camera.WorldToScreen(collider->GetTransform().Position());
        const float distance = Distance(position.XY(), screenPos);
        // Of two equally near colliders the first one stays. This also skips the current closest
        // when the touch search comes across it again. The filter is asked last, so it sees only
        // colliders that would win.
        if (distance >= closestDistance || distance > maxDistance) return;
        if (filter && !filter(*collider)) return;
        closest = collider;
        closestDistance = distance;
    };
    RayHit hits[MaxHits];
    const size_t count = engine::Picking::CastRay(camera.ScreenRay(screenPos), hits, layerMask);
    for (const RayHit& hit : std::span(hits, count)) consider(hit.collider);
    // A finger also means objects that its ray has just missed. The selectors of split joints are an
    // exception, because a tap on one changes the bridge at once.
    if (const float radius = GetTouchRadius(); radius > 0.0f)
        for (Collider* collider : engine::Picking::Colliders())
            if ((layerMask & ~JOINT_SELECTOR_LAYER_MASK) >> collider->Object().layer & 1u)
                consider(collider, radius);
    return closest;
}

Vector3 CastRayToPlane(const engine::Ray& ray) {
    // The line reaches z = 0 at -origin.z / direction.z: from z = -10 with a direction.z of 0.5
    // that is 20 steps along the direction. The ray must not be parallel to the plane, or this
    // divides by zero.
    return ray.origin - ray.direction * (ray.origin.z / ray.direction.z);
}

std::optional<Vector3> FindHitOnPlane(const engine::Ray& ray, Vector3 point, Vector3 normal) {
    const float approach = Dot(ray.direction, normal);
    if (std::fabs(approach) < 1e-6f) return std::nullopt;
    // Measured in lengths of ray.direction, which therefore needn't be normalized for the hit
    // point to be right.
    const float distance = Dot(point - ray.origin, normal) / approach;
    // Written as a negation so that NaN is rejected too. A ray that starts on the plane gets 0,
    // which doesn't count as a hit.
    if (!(distance > 0.0f)) return std::nullopt;
    return ray.origin + ray.direction * distance;
}

}  // namespace Utils
