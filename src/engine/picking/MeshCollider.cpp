#include "engine/picking/MeshCollider.h"

#include "engine/content/FieldValues.h"
#include "engine/math/WorldMatrix.h"
#include "engine/picking/BoxCollider.h"
#include "engine/render/Mesh.h"

namespace engine {

FIELDS_OF_DERIVED(MeshCollider, Collider, m_Mesh)

// Returns whether `test` is true for any triangle of the mesh, in world coordinates.
template <class Test>
bool MeshCollider::AnyTriangle(Test test) const {
    if (!m_Mesh) return false;
    const auto& corners = m_Mesh->triangles;
    const auto at = [&](size_t corner) {
        return GetTransform().PointToWorld(m_Mesh->vertices[corners[corner]]);
    };
    for (size_t i = 0; i + 2 < corners.size(); i += 3)
        if (test(ConvexShape::FromTriangle(at(i), at(i + 1), at(i + 2)))) return true;
    return false;
}

Box MeshCollider::Bounds() const {
    return m_Mesh ? WorldMatrix::Of(GetTransform()).BoundsOf(m_Mesh->bounds) : Box();
}

// Works in the mesh's local space. The ray's direction isn't normalized there, so distances along the ray are
// the same as in the world.
bool MeshCollider::IsHitBy(const Ray& ray, float reach, float& distance) const {
    if (!m_Mesh) return false;
    const Vector3 start = GetTransform().PointToLocal(ray.origin);
    const Vector3 step = GetTransform().VectorToLocal(ray.direction);
    const Box& bounds = m_Mesh->bounds;
    float unused = 0.0f;
    if (!bounds.Contains(start) &&
        !RayEntersBox({start - bounds.center, step}, bounds.extents, reach, unused))
        return false;
    bool isHit = false;
    const auto& corners = m_Mesh->triangles;
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        const Vector3 a = m_Mesh->vertices[corners[i]];
        const Vector3 ab = m_Mesh->vertices[corners[i + 1]] - a, ac = m_Mesh->vertices[corners[i + 2]] - a;
        // For start + t * step = a + u * ab + v * ac, `alongAB` and `alongAC` are u and v multiplied by
        // `against`.
        const float against = -Dot(step, Cross(ab, ac));
        if (against <= 0.0f) continue;  // the ray hits the back of the triangle
        const Vector3 toStart = start - a, aside = Cross(toStart, step);
        const float alongAB = Dot(ac, aside), alongAC = -Dot(ab, aside);
        if (alongAB < 0.0f || alongAC < 0.0f || alongAB + alongAC > against) continue;
        const float t = Dot(toStart, Cross(ab, ac)) / against;
        if (t < 0.0f || t > reach) continue;
        reach = distance = t;
        isHit = true;
    }
    return isHit;
}

Vector3 MeshCollider::ClosestPoint(Vector3 point) const {
    Vector3 nearest = GetTransform().Position();
    float minGap = std::numeric_limits<float>::max();
    AnyTriangle([&](const ConvexShape& triangle) {
        const Vector3 found = triangle.ClosestPoint(point);
        const float gap = (found - point).LengthSquared();
        if (gap < minGap) {
            minGap = gap;
            nearest = found;
        }
        return false;
    });
    return nearest;
}

bool MeshCollider::Touches(const ConvexShape& shape) const {
    return AnyTriangle([&](const ConvexShape& triangle) { return AreTouching(triangle, shape); });
}

bool MeshCollider::Touches(const Collider& other) const {
    return AnyTriangle([&](const ConvexShape& triangle) { return other.Touches(triangle); });
}

}  // namespace engine
