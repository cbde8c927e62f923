/*
 * A plain 2D float vector with the arithmetic that belongs to it. The compound operators, Distance
 * and Lerp build on the simpler functions. Length, Normalized and Distance aren't constexpr,
 * because they need std::sqrt.
 */
#pragma once

#include <cmath>

namespace engine {

// A position, direction or size in two dimensions.
struct Vector2 {
    float x = 0.0f;
    float y = 0.0f;

    constexpr Vector2() = default;
    constexpr Vector2(float x, float y) : x(x), y(y) {}

    constexpr Vector2 operator-() const { return {-x, -y}; }
    constexpr Vector2& operator+=(Vector2 other) { return *this = {x + other.x, y + other.y}; }
    constexpr Vector2& operator-=(Vector2 other) { return *this = {x - other.x, y - other.y}; }
    constexpr Vector2& operator*=(float factor) { return *this = {x * factor, y * factor}; }

    constexpr float LengthSquared() const { return x * x + y * y; }
    float Length() const { return std::sqrt(LengthSquared()); }
    // A vector shorter than 1e-5 has no direction and gives (0, 0).
    Vector2 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? Vector2(x / length, y / length) : Vector2();
    }
};

constexpr Vector2 operator+(Vector2 a, Vector2 b) {
    return {a.x + b.x, a.y + b.y};
}
constexpr Vector2 operator-(Vector2 a, Vector2 b) {
    return {a.x - b.x, a.y - b.y};
}
constexpr Vector2 operator*(Vector2 a, float f) {
    return {a.x * f, a.y * f};
}
constexpr Vector2 operator*(float f, Vector2 a) {
    return {a.x * f, a.y * f};
}
// The caller must rule out f == 0, which would put infinity or NaN into the result.
constexpr Vector2 operator/(Vector2 a, float f) {
    return {a.x / f, a.y / f};
}
// Vectors that are less than 1e-5 apart are equal, so that rounding errors don't matter.
constexpr bool operator==(Vector2 a, Vector2 b) {
    // Comparing squares saves the root. This equality isn't transitive: (0, 0) equals (0.000008,
    // 0), and that equals (0.000016, 0), but the first and last differ.
    return (a - b).LengthSquared() < 1e-10f;
}

constexpr float Dot(Vector2 a, Vector2 b) {
    return a.x * b.x + a.y * b.y;
}
// The z component of the 3D cross product: positive if b lies counterclockwise from a, with y up.
// (1, 0) and (0, 1) give 1, swapped -1.
constexpr float Cross(Vector2 a, Vector2 b) {
    return a.x * b.y - a.y * b.x;
}
constexpr Vector2 Scale(Vector2 a, Vector2 b) {
    return {a.x * b.x, a.y * b.y};
}
inline float Distance(Vector2 a, Vector2 b) {
    return (a - b).Length();
}
// A t outside 0..1 goes beyond the ends: from (0, 0) to (10, 0), 1.5 gives (15, 0).
constexpr Vector2 LerpUnclamped(Vector2 a, Vector2 b, float t) {
    return a + (b - a) * t;
}
constexpr Vector2 Lerp(Vector2 a, Vector2 b, float t) {
    return LerpUnclamped(a, b, t < 0.0f ? 0.0f : t > 1.0f ? 1.0f : t);
}

}  // namespace engine
