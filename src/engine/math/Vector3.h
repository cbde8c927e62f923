/*
 * The 3D counterpart of Vector2, with the same operators, tolerances and helper functions. A
 * Vector2 turns into a Vector3 by itself, while the way back has to be written out with XY(),
 * since it drops z.
 */
#pragma once

#include "engine/math/Vector2.h"

namespace engine {

// The axes point right (x), up (y) and away from the viewer (z).
struct Vector3 {
    float x = 0.0f;
    float y = 0.0f;
    float z = 0.0f;

    constexpr Vector3() = default;
    constexpr Vector3(float x, float y, float z = 0.0f) : x(x), y(y), z(z) {}
    // Not explicit, so a Vector2 can be passed where a Vector3 is expected. In a mixed sum, the
    // Vector2 is converted and counts with z = 0.
    constexpr Vector3(Vector2 v, float z = 0.0f) : x(v.x), y(v.y), z(z) {}
    constexpr Vector2 XY() const { return {x, y}; }

    constexpr Vector3 operator-() const { return {-x, -y, -z}; }
    constexpr Vector3& operator+=(Vector3 o) { return *this = {x + o.x, y + o.y, z + o.z}; }
    constexpr Vector3& operator-=(Vector3 o) { return *this = {x - o.x, y - o.y, z - o.z}; }
    constexpr Vector3& operator*=(float f) { return *this = {x * f, y * f, z * f}; }

    constexpr float LengthSquared() const { return x * x + y * y + z * z; }
    float Length() const { return std::sqrt(LengthSquared()); }
    // A vector shorter than 1e-5 has no direction and gives (0, 0, 0).
    Vector3 Normalized() const {
        const float length = Length();
        return length > 1e-5f ? Vector3(x / length, y / length, z / length) : Vector3();
    }
};

constexpr Vector3 operator+(Vector3 a, Vector3 b) {
    return {a.x + b.x, a.y + b.y, a.z + b.z};
}
constexpr Vector3 operator-(Vector3 a, Vector3 b) {
    return {a.x - b.x, a.y - b.y, a.z - b.z};
}
constexpr Vector3 operator*(Vector3 a, float f) {
    return {a.x * f, a.y * f, a.z * f};
}
constexpr Vector3 operator*(float f, Vector3 a) {
    return {a.x * f, a.y * f, a.z * f};
}
constexpr Vector3 operator/(Vector3 a, float f) {
    return {a.x / f, a.y / f, a.z / f};
}
// Vectors that are less than 1e-5 apart are equal.
constexpr bool operator==(Vector3 a, Vector3 b) {
    return (a - b).LengthSquared() < 1e-10f;
}

constexpr float Dot(Vector3 a, Vector3 b) {
    return a.x * b.x + a.y * b.y + a.z * b.z;
}
// The result is perpendicular to both, and swapping a and b reverses it: right (1, 0, 0) and up
// (0, 1, 0) give (0, 0, 1), away from the viewer. Parallel vectors give (0, 0, 0), so check for
// that before using the result as a direction.
constexpr Vector3 Cross(Vector3 a, Vector3 b) {
    return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
// Multiplies component by component: (1, 2, 3) and (2, 2, 0.5) give (2, 4, 1.5).
constexpr Vector3 Scale(Vector3 a, Vector3 b) {
    return {a.x * b.x, a.y * b.y, a.z * b.z};
}
inline float Distance(Vector3 a, Vector3 b) {
    return (a - b).Length();
}
constexpr Vector3 LerpUnclamped(Vector3 a, Vector3 b, float t) {
    return a + (b - a) * t;
}
// Limits t to 0..1, so the result stays between a and b: 1.5 gives the same as 1.
constexpr Vector3 Lerp(Vector3 a, Vector3 b, float t) {
    return LerpUnclamped(a, b, t < 0.0f ? 0.0f : t > 1.0f ? 1.0f : t);
}
float AngleBetween(Vector3 a, Vector3 b);  // degrees, 0..180

}  // namespace engine
