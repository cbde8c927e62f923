/*
 * Holds three corner points by value; it isn't derived from Shape.
 */
#pragma once

#include "physics/math/Vec2.h"

namespace KeloPhysics {

struct TriangleShape {
    Kelo::Math::Vec2 v0;
    Kelo::Math::Vec2 v1;
    Kelo::Math::Vec2 v2;
};

}  // namespace KeloPhysics
