/*
 * Holds three floats that convert implicitly from and to engine::Vector3, and gives them an order
 * in which z weighs most.
 */
#pragma once

#include "engine/math/Vector3.h"
#include "foundation/Mathf.h"

namespace Kelo::Math {

struct Vec3 {
    float x = 0.0f;
    float y = 0.0f;
    float z = 0.0f;

    constexpr Vec3() = default;
    constexpr Vec3(float x, float y, float z) : x(x), y(y), z(z) {}
    constexpr Vec3(engine::Vector3 v) : x(v.x), y(v.y), z(v.z) {}
    constexpr operator engine::Vector3() const { return {x, y, z}; }

    // Orders by z, then by y, then by x. Returns -1, 0 or 1.
    int CompareTo(const Vec3& other) const {
        // A result other than zero decides at once, so (9, 9, 1) comes before (0, 0, 2) whatever x
        // and y are.
        if (const int byZ = Zv::Mathf::Compare(z, other.z)) return byZ;
        if (const int byY = Zv::Mathf::Compare(y, other.y)) return byY;
        return Zv::Mathf::Compare(x, other.x);
    }
};

}  // namespace Kelo::Math
