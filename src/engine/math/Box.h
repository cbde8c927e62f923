#pragma once

#include <algorithm>

#include "engine/math/Vector3.h"

namespace engine {

// An axis-aligned box, given by its center and half of its size. Points on its faces are inside.
struct Box {
    Vector3 center;
    Vector3 extents;

    static constexpr Box FromCorners(Vector3 low, Vector3 high) {
        return {(low + high) * 0.5f, (high - low) * 0.5f};
    }
    constexpr Vector3 Min() const { return center - extents; }
    constexpr Vector3 Max() const { return center + extents; }
    constexpr Vector3 Size() const { return extents * 2.0f; }

    constexpr bool Contains(Vector3 p) const {
        const Vector3 low = Min(), high = Max();
        return p.x >= low.x && p.x <= high.x && p.y >= low.y && p.y <= high.y && p.z >= low.z &&
               p.z <= high.z;
    }
    constexpr bool Intersects(const Box& other) const {
        const Vector3 low = Min(), high = Max(), otherLow = other.Min(), otherHigh = other.Max();
        return low.x <= otherHigh.x && high.x >= otherLow.x && low.y <= otherHigh.y && high.y >= otherLow.y &&
               low.z <= otherHigh.z && high.z >= otherLow.z;
    }
    constexpr void Include(Vector3 p) {
        const Vector3 low = Min(), high = Max();
        *this = FromCorners({std::min(low.x, p.x), std::min(low.y, p.y), std::min(low.z, p.z)},
                            {std::max(high.x, p.x), std::max(high.y, p.y), std::max(high.z, p.z)});
    }
    constexpr void Include(const Box& other) {
        Include(other.Min());
        Include(other.Max());
    }
    // Grows the whole size by `amount`, half of it on each side.
    constexpr void Expand(float amount) { extents += Vector3(amount, amount, amount) * 0.5f; }
};

}  // namespace engine
