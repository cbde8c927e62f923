/*
 * Registers a polygon with Picking while it is enabled and tests points and rays against it in
 * world x and y. Corners are transformed anew in each call, so a moved object needs no update.
 * IsHitBy() asks Contains() first and looks at the sides only for an origin outside.
 */
#include "engine/picking/PolygonCollider2D.h"

#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/picking/Picking.h"

namespace engine {

FIELDS_OF(PolygonCollider2D, m_Points)

void PolygonCollider2D::Enabled() {
    Picking::Add(*this);
}
void PolygonCollider2D::Disabled() {
    Picking::Remove(*this);
}

// The index wraps around, so WorldPoint(size) is corner 0 and closes the outline. Callers must
// rule out an empty m_Points, which would mean a division by zero.
Vector2 PolygonCollider2D::WorldPoint(size_t index) const {
    return GetTransform().PointToWorld(m_Points[index % m_Points.size()]).XY();
}

Box PolygonCollider2D::WorldBounds() const {
    if (!IsActiveAndEnabled() || m_Points.empty()) return {};
    Box bounds{{WorldPoint(0), GetTransform().Position().z}, {}};
    for (size_t i = 1; i < m_Points.size(); i++)
        bounds.Include(Vector3(WorldPoint(i), GetTransform().Position().z));
    return bounds;
}

// A point is inside if a horizontal line from it to the right crosses the outline an odd number of times.
bool PolygonCollider2D::Contains(Vector2 point) const {
    bool isInside = false;
    Vector2 a, b = m_Points.empty() ? Vector2() : WorldPoint(0);
    for (size_t i = 1; i <= m_Points.size(); i++) {
        a = std::exchange(b, WorldPoint(i));
        // A corner exactly at point.y counts as below, so a line through it isn't counted twice.
        // Level sides are skipped too, which keeps the divisor below from being zero.
        if ((a.y > point.y) == (b.y > point.y)) continue;
        if (point.x < a.x + (b.x - a.x) * (point.y - a.y) / (b.y - a.y)) isInside = !isInside;
    }
    return isInside;
}

bool PolygonCollider2D::IsHitBy(Vector2 origin, Vector2 direction, float reach, float& distance) const {
    distance = 0.0f;
    if (Contains(origin)) return true;
    if (direction == Vector2()) return false;
    direction = direction.Normalized();
    bool isHit = false;
    for (size_t i = 0; i < m_Points.size(); i++) {
        const Vector2 a = WorldPoint(i), side = WorldPoint(i + 1) - a;
        const float turn = Cross(direction, side);
        // The side is parallel to the ray; its neighbors yield the hit if the ray runs along it.
        if (turn == 0.0f) continue;
        // `along` is the distance along the ray, `fraction` the position on this side from 0 to 1.
        const float along = Cross(a - origin, side) / turn, fraction = Cross(a - origin, direction) / turn;
        if (along < 0.0f || along > reach || fraction < 0.0f || fraction > 1.0f) continue;
        // Shortening the reach leaves the nearest side as the result, whatever the order of the
        // corners.
        reach = distance = along;
        isHit = true;
    }
    return isHit;
}

}  // namespace engine
