#pragma once

#include "engine/math/Vector3.h"

namespace engine {

// A rotation. Left-handed axes: a positive turn about z carries x towards y, which looks
// counter-clockwise on the screen. Angles are in degrees.
struct Quaternion {
    float x = 0.0f;
    float y = 0.0f;
    float z = 0.0f;
    float w = 1.0f;

    static Quaternion AngleAxis(float degrees, Vector3 axis);
    static Quaternion AboutZ(float degrees);
    // About z first, then x, then y.
    static Quaternion FromEuler(Vector3 degrees);
    // +z along forward, +y as near to up as that allows.
    static Quaternion LookRotation(Vector3 forward, Vector3 up = {0.0f, 1.0f, 0.0f});
    // The shortest turn that carries one direction onto the other.
    static Quaternion FromTo(Vector3 from, Vector3 to);
    // Along the shorter way, t from 0 to 1.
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

constexpr bool operator==(Quaternion a, Quaternion b) {
    return Dot(a, b) > 0.999999f;
}
float AngleBetween(Quaternion a, Quaternion b);

}  // namespace engine
