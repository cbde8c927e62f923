#pragma once

#include "engine/core/Assert.h"
#include "physics/math/shapes/PolygonShape.h"
#include "physics/math/shapes/Segment.h"

namespace Kelo::Collide {

using KeloPhysics::PolygonShape;
using Math::Transform2;
using Math::Vec2;

// A convex polygon as the collision routines read it. Owns nothing: the arrays have to outlive the view.
struct PolygonView {
    const Vec2* verts;
    const float* invLengths;
    int count;
    float radius;

    PolygonView(const Vec2* verts, const float* invLengths, int count, float radius)
        : verts(verts), invLengths(invLengths), count(count), radius(radius) {}
    PolygonView(const PolygonShape& shape)
        : PolygonView(shape.verts.data(), shape.invLengths.data(), int(shape.verts.size()), shape.radius) {
        ASSERT(shape.invLengths.size() == shape.verts.size());  // CacheLengths has to come first
    }
};

// A segment as a polygon of two vertices, one side facing each way.
struct SegmentPolygon {
    Vec2 verts[2];
    float invLengths[2];
    float radius;

    SegmentPolygon(float lengthX, float radius) : radius(radius) {
        verts[0] = {lengthX * -0.5f, 0.0f};
        verts[1] = {lengthX * 0.5f, 0.0f};
        invLengths[0] = invLengths[1] = lengthX > 1e-12f ? 1.0f / lengthX : 0.0f;
    }
    explicit SegmentPolygon(const KeloPhysics::Segment& segment)
        : SegmentPolygon(segment.halfLengthX * 2.0f, segment.radius) {}
    operator PolygonView() const { return {verts, invLengths, 2, radius}; }
};

}  // namespace Kelo::Collide
