#include "view/UtilsPicking.h"

#include <limits>

#include "engine/picking/Picking.h"
#include "engine/render/Camera.h"
#include "engine/scene/Transform.h"
#include "view/Cameras.h"

using engine::Collider;
using engine::RayHit;
using engine::Vector2;
using engine::Vector3;

namespace Utils {

Vector3 GetWorldPointFromScreenPos(Vector2 screenPos) {
    return Cameras::MainCamera()->ScreenToWorld(screenPos).XY();
}

Collider* GetClosestRaycastHit(Vector2 screenPos, uint32_t layerMask) {
    constexpr size_t MostHits = 32;
    const engine::Camera& camera = *Cameras::MainCamera();
    RayHit hits[MostHits];
    const size_t count = engine::Picking::CastRay(camera.ScreenRay(screenPos), hits, layerMask);
    Collider* closest = nullptr;
    float closestDistance = std::numeric_limits<float>::max();
    for (size_t i = 0; i < count; ++i) {
        const Vector3 place = camera.WorldToScreen(hits[i].collider->GetTransform().Position());
        const float distance = Distance(place.XY(), screenPos);
        if (distance >= closestDistance) continue;
        closest = hits[i].collider;
        closestDistance = distance;
    }
    return closest;
}

Vector3 CastRayToPlane(const engine::Ray& ray) {
    return ray.origin - ray.direction * (ray.origin.z / ray.direction.z);
}

std::optional<Vector3> FindHitOnPlane(const engine::Ray& ray, Vector3 point, Vector3 normal) {
    const float approach = Dot(ray.direction, normal);
    if (std::fabs(approach) < 1e-6f) return std::nullopt;
    const float distance = Dot(point - ray.origin, normal) / approach;
    if (!(distance > 0.0f)) return std::nullopt;
    return ray.origin + ray.direction * distance;
}

}  // namespace Utils
