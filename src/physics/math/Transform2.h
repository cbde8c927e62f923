#pragma once

#include "physics/math/Rotation2.h"

namespace Kelo::Math {

// A pose: a position and a rotation.
struct Transform2 {
    Vec2 position;
    Rotation2 rotation;

    static const Transform2 identity;

    constexpr Transform2() = default;
    constexpr Transform2(Vec2 position, Rotation2 rotation) : position(position), rotation(rotation) {}
    Transform2(Vec2 position, float degrees)
        : position(position), rotation(Rotation2::Rotation_Slow(degrees)) {}

    constexpr Vec2 right() const { return rotation.right(); }
    constexpr Vec2 up() const { return rotation.up(); }
    float angle_slow() const { return rotation.angle_slow(); }
    void SetRotation_Slow(float degrees) { rotation.SetRotation_Slow(degrees); }

    constexpr Vec2 operator*(Vec2 v) const { return position + rotation * v; }
    constexpr Transform2 operator*(const Transform2& t) const {
        return {position + rotation * t.position, rotation * t.rotation};
    }
    // The inverse of operator*: from the world into the frame of this pose.
    constexpr Vec2 InvMul(Vec2 v) const { return rotation.InvMul(v - position); }
    constexpr Transform2 InvMul(const Transform2& t) const {
        return {rotation.InvMul(t.position - position), rotation.InvMul(t.rotation)};
    }
    constexpr Transform2 inverse_unoptimized() const { return InvMul(Transform2()); }
    friend constexpr bool operator==(const Transform2&, const Transform2&) = default;

    // The remainder of value / range, with the sign of the value.
    static float CircularClipPlusMinusRange_Slow(float value, float range);
};

inline constexpr Transform2 Transform2::identity{};

}  // namespace Kelo::Math
