#include "engine/picking/ConvexShape.h"

#include "engine/math/Numbers.h"

namespace engine {
namespace {

// Returns whether there is a gap between the shapes when both are projected onto this direction.
bool HasGap(const ConvexShape& a, const ConvexShape& b, Vector3 direction) {
    // The cross product of parallel edges is zero, which isn't a direction.
    if (direction.LengthSquared() < 1e-12f) return false;
    const auto project = [&](const ConvexShape& shape, float& low, float& high) {
        low = high = Dot(shape.corners[0], direction);
        for (int i = 1; i < shape.cornerCount; i++) {
            const float projection = Dot(shape.corners[i], direction);
            low = std::min(low, projection);
            high = std::max(high, projection);
        }
    };
    float lowA, highA, lowB, highB;
    project(a, lowA, highA);
    project(b, lowB, highB);
    return highA < lowB || highB < lowA;
}

// The closest point is a corner, a point on an edge or a point on the face. The signs of these products tell
// in which region p lies: abA tells how far p is along the edge ab as seen from a, and besideAB is positive
// if p lies on the triangle's side of that edge.
Vector3 ClosestPointOnTriangle(Vector3 p, Vector3 a, Vector3 b, Vector3 c) {
    const Vector3 ab = b - a, ac = c - a;
    const float abA = Dot(ab, p - a), acA = Dot(ac, p - a);
    if (abA <= 0.0f && acA <= 0.0f) return a;
    const float abB = Dot(ab, p - b), acB = Dot(ac, p - b);
    if (abB >= 0.0f && acB <= abB) return b;
    const float abC = Dot(ab, p - c), acC = Dot(ac, p - c);
    if (acC >= 0.0f && abC <= acC) return c;
    const float besideAB = abA * acB - abB * acA;
    if (besideAB <= 0.0f && abA >= 0.0f && abB <= 0.0f) return a + ab * (abA / (abA - abB));
    const float besideAC = abC * acA - abA * acC;
    if (besideAC <= 0.0f && acA >= 0.0f && acC <= 0.0f) return a + ac * (acA / (acA - acC));
    const float besideBC = abB * acC - abC * acB;
    const float fromB = acB - abB, fromC = abC - acC;
    if (besideBC <= 0.0f && fromB >= 0.0f && fromC >= 0.0f) return b + (c - b) * (fromB / (fromB + fromC));
    const float sum = besideAB + besideAC + besideBC;
    return sum > 0.0f ? a + ab * (besideAC / sum) + ac * (besideAB / sum) : a;
}

}  // namespace

ConvexShape ConvexShape::FromBox(Vector3 center, Vector3 extents, Quaternion rotation) {
    ConvexShape shape;
    const Vector3 axes[] = {rotation * Vector3(1.0f, 0.0f), rotation * Vector3(0.0f, 1.0f),
                            rotation * Vector3(0.0f, 0.0f, 1.0f)};
    for (int i = 0; i < 3; i++) shape.normals[i] = shape.edges[i] = axes[i];
    shape.normalCount = 3;
    for (int i = 0; i < 8; i++)
        shape.corners[shape.cornerCount++] = center + axes[0] * (i & 1 ? extents.x : -extents.x) +
                                             axes[1] * (i & 2 ? extents.y : -extents.y) +
                                             axes[2] * (i & 4 ? extents.z : -extents.z);
    return shape;
}

ConvexShape ConvexShape::FromTriangle(Vector3 a, Vector3 b, Vector3 c) {
    ConvexShape shape{{a, b, c}, 3, {Cross(b - a, c - a).Normalized()}, 1, {}};
    shape.edges[0] = (b - a).Normalized();
    shape.edges[1] = (c - b).Normalized();
    shape.edges[2] = (a - c).Normalized();
    return shape;
}

Box ConvexShape::Bounds() const {
    Box bounds{corners[0], {}};
    for (int i = 1; i < cornerCount; i++) bounds.Include(corners[i]);
    return bounds;
}

bool AreTouching(const ConvexShape& a, const ConvexShape& b) {
    for (int i = 0; i < a.normalCount; i++)
        if (HasGap(a, b, a.normals[i])) return false;
    for (int i = 0; i < b.normalCount; i++)
        if (HasGap(a, b, b.normals[i])) return false;
    for (const Vector3 edgeA : a.edges)
        for (const Vector3 edgeB : b.edges)
            if (HasGap(a, b, Cross(edgeA, edgeB))) return false;
    return true;
}

Vector3 ConvexShape::ClosestPoint(Vector3 point) const {
    if (cornerCount == 3) return ClosestPointOnTriangle(point, corners[0], corners[1], corners[2]);
    const Vector3 center = (corners[0] + corners[7]) * 0.5f;
    Vector3 nearest = center;
    bool isInside = true;
    for (const Vector3 axis : normals) {
        const float extent = Dot(corners[7] - center, axis), projection = Dot(point - center, axis);
        isInside = isInside && std::fabs(projection) <= extent;
        nearest += axis * Clamp(projection, -extent, extent);
    }
    return isInside ? point : nearest;
}

}  // namespace engine
