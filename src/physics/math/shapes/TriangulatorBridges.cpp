/*
 * Triangulates an outline by cutting ears from a list of indices, so the points themselves stay as
 * they are. The indices are first put in counter-clockwise order, on which the sign tests in IsEar
 * depend. CutEars then removes ears until two indices are left or no ear can be found.
 */
#include "physics/math/shapes/TriangulatorBridges.h"

#include <algorithm>
#include <numeric>

using engine::Vector2;

std::vector<int> TriangulatorBridges::Triangulate() const {
    std::vector<int> triangles;
    if (m_Points.size() < 3) return triangles;
    // Only an outline with details that are finer than the margin needs the second try.
    if (!CutEars(ROUNDING_MARGIN, triangles) && !CutEars(0.0f, triangles)) return triangles;
    // Reversing the whole list also turns each triangle round: 0, 1, 2 becomes 2, 1, 0, which is
    // clockwise.
    std::reverse(triangles.begin(), triangles.end());
    return triangles;
}

bool TriangulatorBridges::CutEars(float margin, std::vector<int>& triangles) const {
    triangles.clear();
    std::vector<int> rest = CounterClockwiseIndices();
    size_t corner = rest.size() - 1;
    size_t attempts = 2 * rest.size();
    while (rest.size() > 2) {
        if (attempts-- == 0) return false;  // two rounds without an ear
        // After a cut, `corner` is the index of the vertex that followed the ear. That one becomes
        // `before`, so the next try is one vertex further on.
        const size_t before = corner < rest.size() ? corner : 0;
        corner = (before + 1) % rest.size();
        const size_t after = (corner + 1) % rest.size();
        if (!IsEar(rest, before, corner, after, margin)) continue;
        triangles.insert(triangles.end(), {rest[before], rest[corner], rest[after]});
        rest.erase(rest.begin() + corner);
        attempts = 2 * rest.size();
    }
    return true;
}

std::vector<int> TriangulatorBridges::CounterClockwiseIndices() const {
    float area = 0.0f;
    Vector2 previous = m_Points.back();
    for (const Vector2 point : m_Points) {
        area += Cross(previous, point);
        previous = point;
    }
    std::vector<int> indices(m_Points.size());
    std::iota(indices.begin(), indices.end(), 0);
    if (!(area > 0.0f)) std::reverse(indices.begin(), indices.end());
    return indices;
}

bool TriangulatorBridges::IsEar(const std::vector<int>& rest, size_t before, size_t corner, size_t after,
                                float margin) const {
    const Vector2 a = m_Points[rest[before]];
    const Vector2 b = m_Points[rest[corner]];
    const Vector2 c = m_Points[rest[after]];
    // A cross product is the distance from a line times the length of the side, so the margin is
    // scaled by that length. For a side of 2 m, 0.0001 becomes 0.0002.
    const float marginAB = margin * Distance(a, b);
    const float marginBC = margin * Distance(b, c);
    const float marginCA = margin * Distance(c, a);
    if (!(Cross(b - a, c - a) > marginCA)) return false;
    for (size_t i = 0; i < rest.size(); ++i) {
        if (i == before || i == corner || i == after) continue;
        const Vector2 p = m_Points[rest[i]];
        if (Cross(c - b, p - b) >= -marginBC && Cross(b - a, p - a) >= -marginAB &&
            Cross(a - c, p - c) >= -marginCA)
            return false;
    }
    return true;
}
