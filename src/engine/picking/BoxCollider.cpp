/*
 * Tests a box that follows its object's transform against rays, and supplies its shape for the
 * other queries. For a ray, the box isn't turned; instead the ray is moved and turned into the
 * box's own axes, where RayEntersBox can treat each axis separately.
 */
#include "engine/picking/BoxCollider.h"

#include "engine/content/FieldValues.h"
#include "engine/scene/Transform.h"

namespace engine {

FIELDS_OF_DERIVED(BoxCollider, Collider, m_Center, m_Size)

Vector3 BoxCollider::Extents() const {
    const Vector3 size = Scale(GetTransform().Scale(), m_Size) * 0.5f;
    // A mirrored object has a negative scale, but half sizes must be positive: size 2 with scale
    // -3 gives 3.
    return {std::fabs(size.x), std::fabs(size.y), std::fabs(size.z)};
}

ConvexShape BoxCollider::Shape() const {
    return ConvexShape::FromBox(GetTransform().PointToWorld(m_Center), Extents(), GetTransform().Rotation());
}

bool BoxCollider::IsHitBy(const Ray& ray, float reach, float& distance) const {
    return IsHitBy(ray, reach, distance, 1.0f);
}

bool BoxCollider::IsHitBy(const Ray& ray, float reach, float& distance, float heightFactor) const {
    const Quaternion toBox = GetTransform().Rotation().Inverse();
    const Vector3 start = ray.origin - GetTransform().PointToWorld(m_Center);
    // A rotation keeps lengths, so the distance found here also holds in world space.
    return RayEntersBox({toBox * start, toBox * ray.direction}, Scale(Extents(), {1.0f, heightFactor, 1.0f}),
                        reach, distance);
}

// The ray is between each pair of opposite sides from one distance to another. It is inside the box where
// these three intervals overlap.
bool RayEntersBox(const Ray& ray, Vector3 extents, float reach, float& distance) {
    const float starts[] = {ray.origin.x, ray.origin.y, ray.origin.z};
    const float steps[] = {ray.direction.x, ray.direction.y, ray.direction.z};
    const float sides[] = {extents.x, extents.y, extents.z};
    float enter = -1.0f, leave = reach;
    for (int i = 0; i < 3; i++) {
        // Parallel to these two sides, the ray is either between them all along or never.
        if (std::fabs(steps[i]) < 1e-12f) {
            if (std::fabs(starts[i]) > sides[i]) return false;
            continue;
        }
        // From -5 with step 1 and sides at ±1, the interval is 4 to 6.
        const float a = (-sides[i] - starts[i]) / steps[i], b = (sides[i] - starts[i]) / steps[i];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    // If the ray starts inside, each interval begins below 0, and so `enter` stays negative.
    if (enter < 0.0f || enter > leave) return false;
    distance = enter;
    return true;
}

}  // namespace engine
