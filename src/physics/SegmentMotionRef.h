#pragma once

#include <cstdint>

#include "physics/math/Vec2.h"

namespace Kelo::Physics::Solver {

// What ties the motion of a colliding edge to its two nodes.
struct SegmentMotionRef {
    // How far each node moves per radian that the edge turns about its centre of mass.
    Kelo::Math::Vec2 angleToNode0;
    Kelo::Math::Vec2 angleToNode1;
    float comT = 0.5f;  // where the centre of mass lies: 0 at node 0, 1 at node 1
    int16_t worldIdx0 = -1;
    int16_t worldIdx1 = -1;
};

}  // namespace Kelo::Physics::Solver
