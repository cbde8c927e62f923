#pragma once

#include "engine/math/Box.h"
#include "engine/math/Quaternion.h"

namespace engine {

// A turned box or a triangle: what colliders are made of, other than spheres.
struct ConvexShape {
    Vector3 corners[8];
    int cornerCount = 0;
    Vector3 normals[3];  // of its sides; opposite ones count once
    int normalCount = 0;
    Vector3 edges[3];  // their directions; parallel ones count once

    static ConvexShape FromBox(Vector3 center, Vector3 extents, Quaternion rotation);
    static ConvexShape FromTriangle(Vector3 a, Vector3 b, Vector3 c);
    Box Bounds() const;
    Vector3 ClosestPoint(Vector3 point) const;  // the point itself when it lies inside
};

// Two convex shapes are apart exactly when one of the directions below sees a gap between them.
bool AreTouching(const ConvexShape& a, const ConvexShape& b);

}  // namespace engine
