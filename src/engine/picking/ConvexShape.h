#pragma once

#include "engine/math/Box.h"
#include "engine/math/Quaternion.h"

namespace engine {

// A box with any rotation, or a triangle. Mesh and box colliders use these shapes to find out what they
// touch.
struct ConvexShape {
    Vector3 corners[8];
    int cornerCount = 0;
    Vector3 normals[3];  // directions of its faces; opposite faces count once
    int normalCount = 0;
    Vector3 edges[3];  // directions of its edges; parallel edges count once

    static ConvexShape FromBox(Vector3 center, Vector3 extents, Quaternion rotation);
    static ConvexShape FromTriangle(Vector3 a, Vector3 b, Vector3 c);
    Box Bounds() const;
    Vector3 ClosestPoint(Vector3 point) const;  // returns `point` itself if that is inside a box
};

// Two convex shapes are apart exactly if there is a gap between them along the normal of a face or along the
// cross product of two edges.
bool AreTouching(const ConvexShape& a, const ConvexShape& b);

}  // namespace engine
