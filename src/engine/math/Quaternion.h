#pragma once

#include "engine/math/Vector3.h"

namespace engine {

// A rotation, stored as a quaternion of length 1. The axes are left-handed: a positive rotation about z turns
// x towards y, which is counter-clockwise on the screen. Angles are in degrees.
struct Quaternion {
    float x = 0.0f;
    float y = 0.0f;
    float z = 0.0f;
    float w = 1.0f;

    static Quaternion AngleAxis(float degrees, Vector3 axis);
    static Quaternion AboutZ(float degrees);
    // Rotates about z first, then about x, then about y.
    static Quaternion FromEuler(Vector3 degrees);
    // Turns +z to `forward`, and +y as close to `up` as possible.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = {0.0f, 1.0f, 0.0f});
    // The smallest rotation that turns one direction into the other.
    static Quaternion FromTo(Vector3 from, Vector3 to);
    // Interpolates along the shorter way. t is clamped to 0..1.
    static Quaternion Slerp(Quaternion from, Quaternion to, float t);

    Vector3 ToEuler() const;  // each angle from 0 up to, not including, 360
    void ToAngleAxis(float& degrees, Vector3& axis) const;
    Quaternion Inverse() const { return {-x, -y, -z, w}; }
    Quaternion Normalized() const;
};

constexpr float Dot(Quaternion a, Quaternion b) {
    return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

inline Quaternion Quaternion::Normalized() const {
    const float length = std::sqrt(Dot(*this, *this));
    return length > 0.0f ? Quaternion{x / length, y / length, z / length, w / length} : Quaternion{};
}

// Applies b first, then a.
constexpr Quaternion operator*(Quaternion a, Quaternion b) {
    return {a.w * b.x + a.x * b.w + a.y * b.z - a.z * b.y, a.w * b.y + a.y * b.w + a.z * b.x - a.x * b.z,
            a.w * b.z + a.z * b.w + a.x * b.y - a.y * b.x, a.w * b.w - a.x * b.x - a.y * b.y - a.z * b.z};
}

constexpr Vector3 operator*(Quaternion rotation, Vector3 v) {
    const Vector3 axis(rotation.x, rotation.y, rotation.z);
    const Vector3 t = 2.0f * Cross(axis, v);
    return v + rotation.w * t + Cross(axis, t);
}

// True if the rotations differ by less than 0.16 degrees. A quaternion and its negative count as different,
// although they are the same rotation.
constexpr bool operator==(Quaternion a, Quaternion b) {
    return Dot(a, b) > 0.999999f;
}
float AngleBetween(Quaternion a, Quaternion b);

}  // namespace engine
