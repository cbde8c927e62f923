#pragma once

#include "physics/math/shapes/Shape.h"

namespace KeloPhysics {

// The shape of an edge of the bridge: a line, rounded by its radius. The line is on the x axis of the shape's
// frame, with the origin in its middle.
struct Segment : Shape {
    float halfLengthX = 0.5f;

    Segment(float lengthX, float radius) : Shape(Type::Segment), halfLengthX(lengthX * 0.5f) {
        this->radius = radius;
    }
};

}  // namespace KeloPhysics
