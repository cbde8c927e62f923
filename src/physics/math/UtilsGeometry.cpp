/*
 * Answers overlap and intersection questions about polygons, segments, rectangles, circles and
 * spheres. The polygon tests build on each other: a rectangle becomes a polygon, a list is tested
 * shape by shape, and each pair passes a cheap test along both axes before its distance is
 * calculated. The segment tests rest on cross products, whose signs tell sides and whose ratios
 * tell positions along a segment. The functions keep no state, so they can be called in any order.
 */
#include "physics/math/UtilsGeometry.h"

#include <algorithm>

#include "engine/math/Numbers.h"
#include "physics/math/shapes/PolygonIntersection.h"

namespace Utils {
namespace {

using KeloPhysics::PolygonShape;

// The larger of the two differences is the gap between the ranges, and is negative where they
// overlap. Ranges 0 to 1 and 1.5 to 2 have a gap of 0.5; with radii of 0.2 each this exceeds 0.41,
// so the shapes are apart. Closer calls are left to the exact test.
bool HasGapAlong(Vector2 direction, const PolygonShape& a, const PolygonShape& b) {
    constexpr float RoundingErrors = 0.01f;
    const auto rangeOfA = a.GetRangeAlong(direction), rangeOfB = b.GetRangeAlong(direction);
    const float gap = std::max(rangeOfA.min - rangeOfB.max, rangeOfB.min - rangeOfA.max);
    return gap > a.radius + b.radius + RoundingErrors;
}

}  // namespace

bool PolygonShapeOverlapsShape(const KeloPhysics::PolygonShape& testShape,
                               const KeloPhysics::PolygonShape& shape) {
    // Most shapes of a level are far apart, which is found out much faster than their distance.
    if (HasGapAlong({1.0f, 0.0f}, testShape, shape) || HasGapAlong({0.0f, 1.0f}, testShape, shape))
        return false;
    // The vertices are in world coordinates already, so both shapes get the identity pose.
    const Kelo::Math::Transform2 world;
    const Kelo::Collide::PolygonCollisionProcess process(testShape, world, shape, world);
    return Kelo::Collide::PolygonIntersection::CalcClosestPoint(process).distance < 0.0f;
}

bool PolygonShapeOverlapsShapes(const KeloPhysics::PolygonShape& testShape,
                                std::span<const KeloPhysics::PolygonShape> shapes) {
    // Stops at the first overlap; an empty span gives false.
    return std::any_of(shapes.begin(), shapes.end(),
                       [&](const auto& shape) { return PolygonShapeOverlapsShape(testShape, shape); });
}

bool RectOverlapsShapes(const engine::Rect& rect, std::span<const KeloPhysics::PolygonShape> shapes) {
    auto shape = KeloPhysics::PolygonShape::FromRect(rect.Center(), rect.Size());
    // A radius counts as extra size in the overlap test, so zero keeps the rectangle to its own
    // outline.
    shape.radius = 0.0f;
    return PolygonShapeOverlapsShapes(shape, shapes);
}

Vector3 NearestPointOnLineSegment(Vector3 start, Vector3 end, Vector3 pnt) {
    const Vector3 delta = end - start;
    const Vector3 direction = delta.Normalized();
    // Projects the point onto the direction and clamps the result to the segment. From (0, 0, 0)
    // to (10, 0, 0), the point (12, 3, 0) projects to 12, is clamped to 10 and so yields the end.
    return start + direction * engine::Clamp(Dot(pnt - start, direction), 0.0f, delta.Length());
}

bool LineSegmentIntersectsSphere(Vector3 start, Vector3 end, Vector3 center, float radius) {
    return Distance(center, NearestPointOnLineSegment(start, end, center)) < radius;
}

bool LineIntersectsLine(Vector2 l1p1, Vector2 l1p2, Vector2 l2p1, Vector2 l2p2) {
    const Vector2 u = l1p2 - l1p1;
    const Vector2 v = l2p2 - l2p1;
    const Vector2 w = l1p1 - l2p1;
    const float d = Cross(u, v);
    // Parallel segments, and those without length, have no single crossing; leaving here also
    // avoids a division by zero.
    if (d == 0.0f) return false;
    // Both values are fractions of a segment's length. For (0, 0) to (2, 0) and (1, -1) to (1, 1),
    // d is 4 and both cross products are 2, so the segments meet halfway along each.
    const float alongSecond = Cross(u, w) / d;
    const float alongFirst = Cross(v, w) / d;
    return alongSecond >= 0.0f && alongSecond <= 1.0f && alongFirst >= 0.0f && alongFirst <= 1.0f;
}

// Two segments cross if the ends of each lie on different sides of the other. They also meet if an end of one
// lies on the other.
bool LineSegmentsIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4) {
    const float d1 = Direction(p3, p4, p1);
    const float d2 = Direction(p3, p4, p2);
    const float d3 = Direction(p1, p2, p3);
    const float d4 = Direction(p1, p2, p4);
    // Both comparisons are strict, so an end exactly on the other line is left to the checks
    // below.
    const auto areOpposite = [](float a, float b) { return (a > 0 && b < 0) || (a < 0 && b > 0); };
    if (areOpposite(d1, d2) && areOpposite(d3, d4)) return true;
    // OnSegment looks only at the bounding box of the two ends, so the zero test must come first
    // to establish that the point is on the line.
    return (d1 == 0 && OnSegment(p3, p4, p1)) || (d2 == 0 && OnSegment(p3, p4, p2)) ||
           (d3 == 0 && OnSegment(p1, p2, p3)) || (d4 == 0 && OnSegment(p1, p2, p4));
}

float Direction(Vector2 p1, Vector2 p2, Vector2 p3) {
    return Cross(p3 - p1, p2 - p1);
}

bool OnSegment(Vector2 p1, Vector2 p2, Vector2 p) {
    return std::min(p1.x, p2.x) <= p.x && p.x <= std::max(p1.x, p2.x) && std::min(p1.y, p2.y) <= p.y &&
           p.y <= std::max(p1.y, p2.y);
}

bool LineIntersectsRect(Vector2 p1, Vector2 p2, const engine::Rect& r) {
    const Vector2 corners[] = {
        {r.x, r.y}, {r.x + r.width, r.y}, {r.x + r.width, r.y + r.height}, {r.x, r.y + r.height}};
    for (int i = 0; i < 4; ++i) {
        if (LineIntersectsLine(p1, p2, corners[i], corners[(i + 1) % 4])) return true;
    }
    // A segment that crosses no side lies wholly inside or wholly outside.
    return r.Contains(p1) && r.Contains(p2);
}

bool RectOverlapsCircle2D(Vector2 rectPos, float width, float height, Vector2 circlePos, float radius) {
    // Clamping the centre to the rectangle gives its nearest point, which is the centre itself if
    // that lies inside. For a 2 by 1 rectangle at the origin and a circle at (5, 5), this is (2,
    // 1), at a squared distance of 25, so a radius of 5 only touches.
    const Vector2 nearest(std::max(rectPos.x, std::min(circlePos.x, rectPos.x + width)),
                          std::max(rectPos.y, std::min(circlePos.y, rectPos.y + height)));
    return (circlePos - nearest).LengthSquared() < radius * radius;
}

}  // namespace Utils
