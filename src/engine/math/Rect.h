#pragma once

#include "engine/math/Vector2.h"

namespace engine {

// An axis-aligned rectangle, given by its lowest corner and its size.
struct Rect {
    float x = 0.0f;
    float y = 0.0f;
    float width = 0.0f;
    float height = 0.0f;

    static constexpr Rect FromCorners(Vector2 low, Vector2 high) {
        return {low.x, low.y, high.x - low.x, high.y - low.y};
    }
    constexpr Vector2 Min() const { return {x, y}; }
    constexpr Vector2 Max() const { return {x + width, y + height}; }
    constexpr Vector2 Size() const { return {width, height}; }
    constexpr Vector2 Center() const { return {x + width / 2.0f, y + height / 2.0f}; }
    // Points on the lower edges (at x and y) are inside, those on the upper edges are not.
    constexpr bool Contains(Vector2 p) const {
        return p.x >= x && p.x < x + width && p.y >= y && p.y < y + height;
    }
    // Rectangles that only share an edge don't overlap.
    constexpr bool Overlaps(const Rect& other) const {
        return other.x + other.width > x && other.x < x + width && other.y + other.height > y &&
               other.y < y + height;
    }
};

}  // namespace engine
