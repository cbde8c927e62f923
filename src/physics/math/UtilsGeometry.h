#pragma once

#include <span>

#include "engine/math/Rect.h"
#include "engine/math/Vector3.h"

namespace KeloPhysics {
struct PolygonShape;
}

// The small geometric questions of the editors. Touching counts unless a comment says otherwise.
namespace Utils {

using engine::Vector2;
using engine::Vector3;

// Both polygons are in world coordinates, and larger by their radii. Polygons that only touch don't overlap.
bool PolygonShapeOverlapsShape(const KeloPhysics::PolygonShape& testShape,
                               const KeloPhysics::PolygonShape& shape);
bool PolygonShapeOverlapsShapes(const KeloPhysics::PolygonShape& testShape,
                                std::span<const KeloPhysics::PolygonShape> shapes);
bool RectOverlapsShapes(const engine::Rect& rect, std::span<const KeloPhysics::PolygonShape> shapes);

Vector3 NearestPointOnLineSegment(Vector3 start, Vector3 end, Vector3 pnt);
// A segment that only touches the sphere doesn't intersect it.
bool LineSegmentIntersectsSphere(Vector3 start, Vector3 end, Vector3 center, float radius);

// LineIntersectsLine and LineSegmentsIntersect both tell whether two segments meet. They differ for parallel
// segments that lie on each other: only for LineSegmentsIntersect do these meet.
bool LineIntersectsLine(Vector2 l1p1, Vector2 l1p2, Vector2 l2p1, Vector2 l2p2);
bool LineSegmentsIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4);
// Positive if p3 is to the right of the line from p1 to p2.
float Direction(Vector2 p1, Vector2 p2, Vector2 p3);
// Whether p lies between p1 and p2. It has to be on the line through both.
bool OnSegment(Vector2 p1, Vector2 p2, Vector2 p);

bool LineIntersectsRect(Vector2 p1, Vector2 p2, const engine::Rect& r);
// `rectPos` is the corner with the smallest coordinates. A circle that only touches doesn't overlap.
bool RectOverlapsCircle2D(Vector2 rectPos, float width, float height, Vector2 circlePos, float radius);

}  // namespace Utils
