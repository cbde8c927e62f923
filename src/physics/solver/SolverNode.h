#pragma once

#include <cstddef>

#include "physics/math/Vec2.h"

namespace Kelo::Physics::Solver {

using Kelo::Math::Vec2;

// A joint of the bridge as the solver sees it: a point with a mass.
//
// Lengths are in metres, times in seconds. Velocities in the solver are displacements: how far something
// moves (in metres) or turns (in radians) during one integration of length dt. So an impulse is a mass times
// a displacement, and a force that acts through one integration gives the impulse
//
//     impulse = force * dt^2
struct SolverNode {
    Vec2 pos;
    Vec2 vel;
    float invMass = 0.0f;       // 0 for a fixed node, which impulses cannot move
    float gravityScale = 0.0f;  // 0 for a fixed node, otherwise 1

    friend bool operator==(const SolverNode&, const SolverNode&) = default;
};
// SimdEdgeSolver reads and writes position and velocity together, as four numbers in a row.
static_assert(offsetof(Vec2, y) == 4 && offsetof(SolverNode, vel) == offsetof(SolverNode, pos) + 8);

}  // namespace Kelo::Physics::Solver
