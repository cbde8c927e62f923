/*
 * Tests a sphere in world space, with center and radius derived from the transform at each call.
 * Both Touches() overloads take the other shape's closest point to the center and check with
 * Reaches() whether it lies within the radius.
 */
#include "engine/picking/SphereCollider.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"

namespace engine {

FIELDS_OF_DERIVED(SphereCollider, Collider, m_Center, m_Radius)

Vector3 SphereCollider::WorldCenter() const {
    return GetTransform().PointToWorld(m_Center);
}

float SphereCollider::WorldRadius() const {
    const Vector3 scale = GetTransform().Scale();
    // A mirrored object has negative scales, hence the absolute values: radius 0.5 with scale (1,
    // -3, 2) gives 1.5.
    return std::fabs(m_Radius) * std::max({std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)});
}

Box SphereCollider::Bounds() const {
    const float radius = WorldRadius();
    return {WorldCenter(), {radius, radius, radius}};
}

bool SphereCollider::IsHitBy(const Ray& ray, float reach, float& distance) const {
    const Vector3 toCenter = WorldCenter() - ray.origin;
    const float radius = WorldRadius();
    // A ray that starts inside or on the sphere doesn't hit it.
    if (toCenter.LengthSquared() <= radius * radius) return false;
    const float along = Dot(toCenter, ray.direction);
    const float aside = (toCenter - ray.direction * along).LengthSquared();
    if (along < 0.0f || aside > radius * radius) return false;
    // Needs a direction of length 1. With `along` 10, radius 5 and `aside`, which is squared, 9,
    // the ray enters at 10 - 4 = 6.
    distance = along - std::sqrt(radius * radius - aside);
    return distance <= reach;
}

Vector3 SphereCollider::ClosestPoint(Vector3 point) const {
    // This also guarantees that the length divided by below isn't zero.
    if (Reaches(point)) return point;
    const Vector3 fromCenter = point - WorldCenter();
    return WorldCenter() + fromCenter * (WorldRadius() / fromCenter.Length());
}

bool SphereCollider::Touches(const ConvexShape& shape) const {
    return Reaches(shape.ClosestPoint(WorldCenter()));
}

bool SphereCollider::Touches(const Collider& other) const {
    return Reaches(other.ClosestPoint(WorldCenter()));
}

bool SphereCollider::Reaches(Vector3 point) const {
    const float radius = WorldRadius();
    return (point - WorldCenter()).LengthSquared() <= radius * radius;
}

}  // namespace engine
