#pragma once

#include "physics/math/shapes/Shape.h"

namespace KeloPhysics {

// Lies on the x axis of its frame, around the origin.
struct Segment : Shape {
    float halfLengthX = 0.5f;

    Segment(float lengthX, float radius) : Shape(Type::Segment), halfLengthX(lengthX * 0.5f) {
        this->radius = radius;
    }
};

}  // namespace KeloPhysics
