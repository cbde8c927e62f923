/*
 * Keeps a box as its two corners, from which center, size and half size are worked out at each
 * call.
 */
#pragma once

#include "engine/math/Box.h"
#include "physics/math/Vec2.h"

namespace Kelo::Math {

// An axis-aligned box. Points on its border count as inside.
struct Bounds2 {
    Vec2 min;
    Vec2 max;

    constexpr Bounds2() = default;
    // `size` is the full side: (4, 2) around (1, 1) gives (-1, 0) to (3, 2). If a side is
    // negative, min ends up above max and Contains is false for every point.
    constexpr Bounds2(Vec2 center, Vec2 size) : min(center - size * 0.5f), max(center + size * 0.5f) {}
    constexpr explicit Bounds2(const engine::Box& box) : Bounds2(Vec2(box.center), Vec2(box.Size())) {}

    constexpr Vec2 center() const { return (min + max) * 0.5f; }
    constexpr Vec2 size() const { return max - min; }
    constexpr Vec2 extents() const { return (max - min) * 0.5f; }
    constexpr bool Contains(Vec2 point) const {
        return min.x <= point.x && point.x <= max.x && min.y <= point.y && point.y <= max.y;
    }
    constexpr void Expand(float amount) {  // on every side
        min -= Vec2::one * amount;
        max += Vec2::one * amount;
    }
    // Orders by min, and by max only where the mins are equal.
    int CompareTo(const Bounds2& other) const {
        const int byMin = min.CompareTo(other.min);
        return byMin != 0 ? byMin : max.CompareTo(other.max);
    }
};

}  // namespace Kelo::Math
