/*
 * Keeps a box as its two corners and converts implicitly to and from Bounds2.
 */
#pragma once

#include "physics/math/Bounds2.h"

namespace KeloPhysics {

// An axis-aligned bounding box, as shapes and the broadphase use it.
struct Aabb {
    Kelo::Math::Vec2 min;
    Kelo::Math::Vec2 max;

    constexpr Aabb() = default;
    // `padding` is half a side: 2 around the origin gives -2 to 2, where a Bounds2 of size 2 gives
    // -1 to 1.
    constexpr Aabb(Kelo::Math::Vec2 center, float padding)
        : min(center.x - padding, center.y - padding), max(center.x + padding, center.y + padding) {}
    constexpr Aabb(const Kelo::Math::Bounds2& bounds) : min(bounds.min), max(bounds.max) {}
    constexpr operator Kelo::Math::Bounds2() const {
        // Set field by field, because the two-argument constructor of Bounds2 takes a center and a
        // size.
        Kelo::Math::Bounds2 bounds;
        bounds.min = min;
        bounds.max = max;
        return bounds;
    }

    constexpr Kelo::Math::Vec2 center() const { return (min + max) * 0.5f; }
    constexpr Kelo::Math::Vec2 size() const { return max - min; }

    // A coordinate that is no number changes nothing.
    constexpr void Include(Kelo::Math::Vec2 point) {
        // No else between min and max: in a box that starts with min above max, the first point
        // has to set both.
        if (point.x < min.x) min.x = point.x;
        if (point.y < min.y) min.y = point.y;
        if (point.x > max.x) max.x = point.x;
        if (point.y > max.y) max.y = point.y;
    }
    constexpr void Expand(float padding) {
        min -= {padding, padding};
        max += {padding, padding};
    }
    // Boxes that only touch count, too. The x axis is left to the caller.
    constexpr bool IsOverlappingY(const Aabb& other) const {
        return min.y <= other.max.y && other.min.y <= max.y;
    }
};

}  // namespace KeloPhysics
