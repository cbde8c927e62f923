#pragma once

#include "physics/math/Vec2.h"

namespace Kelo::Math {

// A rotation, kept as the cosine and the sine of its angle. Functions named slow work with degrees, and so
// need trigonometry.
struct Rotation2 {
    float m00 = 1.0f;
    float m10 = 0.0f;

    constexpr Rotation2() = default;
    constexpr explicit Rotation2(Vec2 right) : m00(right.x), m10(right.y) {}
    static Rotation2 Rotation_Slow(float degrees);
    void SetRotation_Slow(float degrees) { *this = Rotation_Slow(degrees); }
    float angle_slow() const;

    constexpr float m01() const { return -m10; }
    constexpr float m11() const { return m00; }
    constexpr Vec2 right() const { return {m00, m10}; }
    constexpr Vec2 up() const { return {-m10, m00}; }

    constexpr Vec2 operator*(Vec2 v) const { return {m00 * v.x - m10 * v.y, m10 * v.x + m00 * v.y}; }
    constexpr Rotation2 operator*(Rotation2 r) const {
        return Rotation2({m00 * r.m00 - m10 * r.m10, m10 * r.m00 + m00 * r.m10});
    }
    // Applies the inverse rotation.
    constexpr Vec2 InvMul(Vec2 v) const { return {m00 * v.x + m10 * v.y, m00 * v.y - v.x * m10}; }
    constexpr Rotation2 InvMul(Rotation2 r) const {
        return Rotation2({r.m00 * m00 + r.m10 * m10, r.m10 * m00 - r.m00 * m10});
    }
    friend constexpr bool operator==(Rotation2, Rotation2) = default;
};

}  // namespace Kelo::Math
