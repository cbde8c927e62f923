#pragma once

#include "physics/math/shapes/Shape.h"

namespace KeloPhysics {

// A trigger's box. It stands in the world and moves with nothing.
struct AabbShape : Shape {
    Aabb aabb;

    explicit AabbShape(const Kelo::Math::Bounds2& bounds) : Shape(Type::AabbShape), aabb(bounds) {
        radius = 0.0f;
    }
};

}  // namespace KeloPhysics
