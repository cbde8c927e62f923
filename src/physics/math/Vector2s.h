#pragma once

#include <string>

#include "physics/math/Vec2.h"

namespace KeloPhysics {

// A position in the records of the determinism log, whose text shows more decimals than that of Vec2.
struct Vector2s {
    float x = 0.0f;
    float y = 0.0f;

    constexpr Vector2s() = default;
    constexpr Vector2s(float x, float y) : x(x), y(y) {}
    constexpr Vector2s(Kelo::Math::Vec2 v) : x(v.x), y(v.y) {}
    constexpr explicit Vector2s(engine::Vector3 v) : x(v.x), y(v.y) {}

    constexpr Vector2s operator-(Vector2s other) const { return {x - other.x, y - other.y}; }
    friend constexpr bool operator==(Vector2s, Vector2s) = default;
    size_t GetHashCode() const { return Kelo::Math::Vec2(x, y).GetHashCode(); }

    std::string ToString() const;  // "[1.5000, -2.0000]"
    // With one decimal less than the precision, and nine at most.
    std::string ToString(int precision) const;
};

}  // namespace KeloPhysics
