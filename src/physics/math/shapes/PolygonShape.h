#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "foundation/Range.h"
#include "physics/math/shapes/Shape.h"

namespace KeloPhysics {

// A convex polygon, larger by its radius on every side. Its vertices run clockwise, so the side that ends at
// vertex i, turned a quarter turn counter-clockwise, points outwards. One vertex makes a disc, two make a
// capsule.
struct PolygonShape : Shape {
    static constexpr int MaxNumVertices = 32;

    std::vector<Vec2> verts;
    std::vector<float> invLengths;  // of the side that ends at the vertex; 0 for a side without length

    PolygonShape() : Shape(Type::Polygon) {}
    static PolygonShape FromCircle(Vec2 position, float radius);
    static PolygonShape FromSegment(Vec2 endpoint0, Vec2 endpoint1, float radius);
    static PolygonShape FromRect(Vec2 center, Vec2 size);  // with the default radius of 0.5

    // Takes the points as they are: builds no hull and leaves the winding alone.
    void SetFromPointCloud(std::vector<Vec2> pointsInLocal);
    // To be called whenever the vertices were changed.
    void CacheLengths();
    // The range of the vertices along a direction, without the radius.
    Common::Math::Range GetRangeAlong(Vec2 dir) const;
    // Mirrors the shape about a vertical line and keeps it clockwise.
    void FlipX(float refX);

    // For a developer: draws the rounded outline, and diagonals that show where the shape is solid.
    void DrawGizmos(const Transform2& t2, engine::Color tint = engine::Color::White(),
                    bool drawSomeDiagonals = true) const;
};

}  // namespace KeloPhysics
