/*
 * Builds, mirrors and draws convex collision polygons made of vertices and a radius. The factory
 * methods pass their points to SetFromPointCloud, which ends in CacheLengths. That keeps one
 * inverse side length for each vertex and limits the number of vertices. FlipX and DrawGizmos rely
 * on both, so CacheLengths must have run since the vertices were last changed.
 */
#include "physics/math/shapes/PolygonShape.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/Log.h"
#include "physics/math/GlDrawer.h"

namespace KeloPhysics {

PolygonShape PolygonShape::FromCircle(Vec2 position, float radius) {
    PolygonShape shape;
    shape.radius = radius;
    shape.SetFromPointCloud({position});
    return shape;
}

// Two vertices make two sides that run in opposite directions, so their normals point to both
// flanks of the capsule.
PolygonShape PolygonShape::FromSegment(Vec2 endpoint0, Vec2 endpoint1, float radius) {
    PolygonShape shape;
    shape.radius = radius;
    shape.SetFromPointCloud({endpoint0, endpoint1});
    return shape;
}

// With y upwards, a size of (4, 2) about the origin gives (-2, 1), (2, 1), (2, -1), (-2, -1),
// which is clockwise. One negative component in the size would reverse that.
PolygonShape PolygonShape::FromRect(Vec2 center, Vec2 size) {
    const Vec2 half = size * 0.5f;
    PolygonShape shape;
    shape.SetFromPointCloud({{center.x - half.x, center.y + half.y},
                             {center.x + half.x, center.y + half.y},
                             {center.x + half.x, center.y - half.y},
                             {center.x - half.x, center.y - half.y}});
    return shape;
}

void PolygonShape::SetFromPointCloud(std::vector<Vec2> pointsInLocal) {
    verts = std::move(pointsInLocal);
    CacheLengths();
}

void PolygonShape::CacheLengths() {
    // The collision routines work in buffers of this size. What is left of a convex polygon is still convex.
    if (verts.size() > MaxNumVertices) {
        engine::LogWarning("A collision polygon has too many vertices; the last ones are left out");
        verts.resize(MaxNumVertices);
    }
    invLengths.resize(verts.size());
    for (size_t i = 0; i < verts.size(); ++i) {
        // The side that ends at vertex 0 starts at the last vertex. A rectangle of 4 by 2 gets
        // 0.5, 0.25, 0.5, 0.25.
        const float length = Distance(verts[i == 0 ? verts.size() - 1 : i - 1], verts[i]);
        invLengths[i] = length > 1e-12f ? 1.0f / length : 0.0f;
    }
}

// The range grows with the length of `dir`, and stays invalid when there are no vertices.
Common::Math::Range PolygonShape::GetRangeAlong(Vec2 dir) const {
    Common::Math::Range range = Common::Math::Range::invalid;
    for (Vec2 vertex : verts) range.Encapsulate(Dot(dir, vertex));
    return range;
}

void PolygonShape::FlipX(float refX) {
    // Without vertices, begin() + 1 below would lie past the end of the lengths.
    if (verts.empty()) return;
    for (Vec2& vertex : verts) vertex.x = refX + refX - vertex.x;
    // Mirrored vertices run the other way round, so their order is reversed. The first length then stays the
    // first: it is that of the side between the last and the first vertex.
    std::reverse(verts.begin(), verts.end());
    std::reverse(invLengths.begin() + 1, invLengths.end());
}

void PolygonShape::DrawGizmos(const Transform2& t2, engine::Color tint, bool drawSomeDiagonals) const {
    using Viewers::GlDrawer;
    const size_t count = verts.size();
    // This buffer is large enough because CacheLengths has limited the vertices.
    std::array<Vec2, MaxNumVertices> normals;
    for (size_t i = 0; i < count; ++i)
        normals[i] = (verts[i] - verts[(i + count - 1) % count]).rotated90() * invLengths[i];

    const auto drawLine = [&t2](Vec2 from, Vec2 to) {
        GlDrawer::DrawLine(engine::Vector3(t2 * from), engine::Vector3(t2 * to));
    };
    GlDrawer::SetColor(tint);
    for (size_t i = 0; i < count; ++i) {
        const Vec2 offset = normals[i] * radius;
        drawLine(verts[(i + count - 1) % count] + offset, verts[i] + offset);
        if (radius > 0.01f) GlDrawer::DrawCircle(engine::Vector3(t2 * verts[i]), radius, t2.angle_slow());
    }
    if (!drawSomeDiagonals) return;

    // Drawn a hair inside the corners, so that they don't cover the outline.
    const auto insideCorner = [&](size_t i) {
        const Vec2 next = normals[(i + 1) % count];
        // The cosine of half the angle between the two normals. At a right angle it is 0.7071, so
        // the corner moves 0.01 / 0.7071 = 0.0141 and ends up 0.01 from both sides. The lower
        // bound of 0.1 keeps a sharp corner from moving farther than 0.1.
        const float halfAngleCosine = std::sqrt(Dot(normals[i], next) * 0.5f + 0.5f);
        return verts[i] - (normals[i] + next).normalized() * 0.01f / std::max(halfAngleCosine, 0.1f);
    };
    GlDrawer::SetColor({0.5f * tint.r, 0.5f * tint.g, 0.5f * tint.b, tint.a});
    for (size_t i = 0; i < count; ++i) drawLine(insideCorner(i), insideCorner((i + 2) % count));
}

}  // namespace KeloPhysics
