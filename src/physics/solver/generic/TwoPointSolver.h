#pragma once

#include "physics/bodies/Motion.h"

namespace KeloPhysics {
struct CollisionInfo;
}

namespace Kelo::Physics::Solver {

// Solves both contact points between two bodies at once, so that a box lands flat instead of rocking. False
// when that has no answer; the points are then to be solved one by one.
bool SolveTwoCollisions_AnyShape(KeloPhysics::CollisionInfo& info0, KeloPhysics::CollisionInfo& info1,
                                 Motion& motion0, Motion& motion1);

}  // namespace Kelo::Physics::Solver
