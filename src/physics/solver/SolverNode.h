#pragma once

#include <cstddef>

#include "physics/math/Vec2.h"

namespace Kelo::Physics::Solver {

using Kelo::Math::Vec2;

// A joint of the bridge as the solver sees it: a particle. What an impulse needs (velocity and inverse mass)
// lies together.
struct SolverNode {
    Vec2 pos;
    Vec2 vel;              // the way it moves in one integration
    float invMass = 0.0f;  // 0 for what impulses cannot move
    float gravityScale = 0.0f;

    friend bool operator==(const SolverNode&, const SolverNode&) = default;
};
// FourRecords takes place and velocity together, as four numbers.
static_assert(offsetof(Vec2, y) == 4 && offsetof(SolverNode, vel) == offsetof(SolverNode, pos) + 8);

}  // namespace Kelo::Physics::Solver
