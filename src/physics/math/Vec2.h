/*
 * Provides a two-dimensional float vector with its arithmetic, products, lengths and ordering. It
 * converts implicitly from and to engine::Vector2, so values pass between physics and engine code
 * without casts. Operators and free functions return new vectors, while the compound operators,
 * Normalize and Rotate90 replace the vector they are called on.
 */
#pragma once

#include <cmath>
#include <span>
#include <string>

#include "engine/math/Vector3.h"
#include "foundation/Mathf.h"

namespace Kelo::Math {

// The physics engine's own vector: equality is exact, and the zero vector normalises to zero.
struct Vec2 {
    float x = 0.0f;
    float y = 0.0f;

    // Only declared here, since the type is still incomplete inside its own body; the constexpr
    // definitions follow below it.
    static const Vec2 zero, one, right, up, left, down;

    constexpr Vec2() = default;
    constexpr Vec2(float x, float y) : x(x), y(y) {}
    constexpr Vec2(engine::Vector2 v) : x(v.x), y(v.y) {}
    // Explicit because z is lost.
    constexpr explicit Vec2(engine::Vector3 v) : x(v.x), y(v.y) {}
    constexpr operator engine::Vector2() const { return {x, y}; }

    // By axis: 0 is x, 1 is y. Any other axis reads 0.
    constexpr float operator[](int axis) const { return axis == 0 ? x : axis == 1 ? y : 0.0f; }

    constexpr Vec2 operator-() const { return {-x, -y}; }
    constexpr Vec2& operator+=(Vec2 v) { return *this = {x + v.x, y + v.y}; }
    constexpr Vec2& operator-=(Vec2 v) { return *this = {x - v.x, y - v.y}; }
    constexpr Vec2& operator*=(float f) { return *this = {x * f, y * f}; }
    constexpr void addMul(Vec2 v, float f) { *this = {x + v.x * f, y + v.y * f}; }
    friend constexpr bool operator==(Vec2, Vec2) = default;

    constexpr float sqrMagnitude() const { return x * x + y * y; }
    float magnitude() const { return std::sqrt(sqrMagnitude()); }
    Vec2 normalized() const {
        // For the zero vector the divisor is MinDenominator instead of zero, which keeps the
        // result from becoming NaN.
        const float factor = 1.0f / (magnitude() + Zv::Mathf::MinDenominator);
        return {x * factor, y * factor};
    }
    void Normalize() { *this = normalized(); }

    // A quarter turn counter-clockwise.
    constexpr Vec2 rotated90() const { return {-y, x}; }
    constexpr void Rotate90() { *this = rotated90(); }

    // A component of zero gives infinity here, but 1 / MinDenominator in inversed_safe.
    constexpr Vec2 inversed_unchecked() const { return {1.0f / x, 1.0f / y}; }
    constexpr Vec2 inversed_safe() const {
        return {1.0f / (x + Zv::Mathf::MinDenominator), 1.0f / (y + Zv::Mathf::MinDenominator)};
    }

    // Orders by y, then by x. Returns -1, 0 or 1.
    int CompareTo(Vec2 other) const {
        const int byY = Zv::Mathf::Compare(y, other.y);
        // x only breaks ties: (9, 1) comes before (0, 2).
        return byY != 0 ? byY : Zv::Mathf::Compare(x, other.x);
    }
    size_t GetHashCode() const;
    std::string ToString() const;  // "(1.5, -2.0)"
};

inline constexpr Vec2 Vec2::zero{0.0f, 0.0f};
inline constexpr Vec2 Vec2::one{1.0f, 1.0f};
inline constexpr Vec2 Vec2::right{1.0f, 0.0f};
inline constexpr Vec2 Vec2::up{0.0f, 1.0f};
inline constexpr Vec2 Vec2::left{-1.0f, 0.0f};
inline constexpr Vec2 Vec2::down{0.0f, -1.0f};

constexpr Vec2 operator+(Vec2 a, Vec2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vec2 operator-(Vec2 a, Vec2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vec2 operator*(Vec2 v, float f) {
    return {v.x * f, v.y * f};
}
constexpr Vec2 operator*(float f, Vec2 v) {
    return {v.x * f, v.y * f};
}
constexpr Vec2 operator/(Vec2 v, float f) {
    return {v.x / f, v.y / f};
}

constexpr float Dot(Vec2 a, Vec2 b) {
    return a.x * b.x + a.y * b.y;
}
// Positive if b points counter-clockwise from a: right and up give 1, up and right give -1, and
// parallel vectors give 0.
constexpr float Cross(Vec2 a, Vec2 b) {
    return a.x * b.y - a.y * b.x;
}
// Turns v a quarter counter-clockwise and scales it by s, so 2 and (1, 0) give (0, 2). With s as
// an angular velocity in radians, this is the velocity of a point at offset v.
constexpr Vec2 Cross(float s, Vec2 v) {
    return {-(v.y * s), v.x * s};
}
constexpr Vec2 Scale(Vec2 a, Vec2 b) {
    return {a.x * b.x, a.y * b.y};
}
// Needs no square root; compare it with a squared limit.
constexpr float DistanceSqr(Vec2 a, Vec2 b) {
    return (b - a).sqrMagnitude();
}
inline float Distance(Vec2 a, Vec2 b) {
    return (b - a).magnitude();
}
// t may lie outside 0 to 1 and then extrapolates: from (0, 0) to (1, 0), a t of 2 gives (2, 0).
constexpr Vec2 LerpUnclamped(Vec2 a, Vec2 b, float t) {
    return {(1.0f - t) * a.x + b.x * t, (1.0f - t) * a.y + b.y * t};
}
inline Vec2 CoordAbs(Vec2 v) {
    return {std::fabs(v.x), std::fabs(v.y)};
}

// The mean of the points, which is not the centre of the area they enclose.
Vec2 CalcGeometricCenter(std::span<const Vec2> points);

}  // namespace Kelo::Math
