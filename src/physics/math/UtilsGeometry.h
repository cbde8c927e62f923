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

// Both polygons stand in world coordinates and are grown by their radii. It isn't enough that they touch.
bool PolygonShapeOverlapsShape(const KeloPhysics::PolygonShape& testShape,
                               const KeloPhysics::PolygonShape& shape);
bool PolygonShapeOverlapsShapes(const KeloPhysics::PolygonShape& testShape,
                                std::span<const KeloPhysics::PolygonShape> shapes);

Vector3 NearestPointOnLineSegment(Vector3 start, Vector3 end, Vector3 pnt);
// It isn't enough that the segment touches the sphere.
bool LineSegmentIntersectsSphere(Vector3 start, Vector3 end, Vector3 center, float radius);

// Both tell whether two segments meet. For the first one, parallel segments never do, even when they lie on
// each other. For the second one, these do.
bool LineIntersectsLine(Vector2 l1p1, Vector2 l1p2, Vector2 l2p1, Vector2 l2p2);
bool LineSegmentsIntersect(Vector2 p1, Vector2 p2, Vector2 p3, Vector2 p4);
// Positive if p3 is to the right of the way from p1 to p2.
float Direction(Vector2 p1, Vector2 p2, Vector2 p3);
bool OnSegment(Vector2 p1, Vector2 p2, Vector2 p);  // for a point on the segment's line

bool LineIntersectsRect(Vector2 p1, Vector2 p2, const engine::Rect& r);
// Touching is no overlap.
bool RectOverlapsCircle2D(Vector2 rectPos, float width, float height, Vector2 circlePos, float radius);

}  // namespace Utils
