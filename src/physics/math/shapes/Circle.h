/*
 * A shape described by nothing but the radius it inherits.
 */
#pragma once

#include "physics/math/shapes/Shape.h"

namespace KeloPhysics {

struct Circle : Shape {
    explicit Circle(float radius) : Shape(Type::Circle) { this->radius = radius; }
};

}  // namespace KeloPhysics
