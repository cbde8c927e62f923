#pragma once

#include "physics/math/shapes/Shape.h"

namespace KeloPhysics {

// The box of a trigger, in world coordinates. It never moves.
struct AabbShape : Shape {
    Aabb aabb;

    explicit AabbShape(const Kelo::Math::Bounds2& bounds) : Shape(Type::AabbShape), aabb(bounds) {
        radius = 0.0f;
    }
};

}  // namespace KeloPhysics
