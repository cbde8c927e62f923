#pragma once

#include <algorithm>
#include <cmath>

#include "engine/math/Quaternion.h"
#include "foundation/Mathf.h"

// Small additions to the engine's vectors and rotations.
namespace Common::Extension {

// `precision` is the largest difference that counts as equal. The functions of UtilsNumbers.h round instead.
inline bool IsEqual(float v0, float v1, float precision) {
    return std::fabs(v1 - v0) <= precision;
}
inline bool IsEqual(engine::Vector2 v0, engine::Vector2 v1, float precision) {
    return IsEqual(v0.x, v1.x, precision) && IsEqual(v0.y, v1.y, precision);
}

// Rotated90 and Rotated90XY turn a vector counter-clockwise by 90 degrees in the level's plane.
constexpr engine::Vector2 Rotated90(engine::Vector2 v) {
    return {-v.y, v.x};
}
constexpr engine::Vector3 Rotated90XY(engine::Vector3 v) {
    return {-v.y, v.x, v.z};
}
inline float CrossAbs(engine::Vector2 a, engine::Vector2 b) {
    return std::fabs(Cross(a, b));
}
constexpr float MaxCoordValue(engine::Vector3 v) {
    return std::max({v.x, v.y, v.z});
}
// Returns -1, 0 or 1: orders by y, then by x.
inline int CompareTo(engine::Vector2 a, engine::Vector2 b) {
    const int byY = Zv::Mathf::Compare(a.y, b.y);
    return byY != 0 ? byY : Zv::Mathf::Compare(a.x, b.x);
}

// Maps an angle to the range above -180 and up to 180 degrees. The angle must lie within one turn of that
// range.
constexpr float AngleToSigned180(float degrees) {
    if (degrees > 180.0f) return degrees - 360.0f;
    return degrees <= -180.0f ? degrees + 360.0f : degrees;
}
// Euler angles in degrees, each from -180 to 180.
engine::Vector3 GetSafeSignedEuler(engine::Quaternion rotation);
// Like Quaternion::ToAngleAxis, but the angle is 0 to 180 degrees; the axis is flipped where needed.
void ToAngleAxisSafe(engine::Quaternion rotation, float& degrees, engine::Vector3& axis);

}  // namespace Common::Extension
