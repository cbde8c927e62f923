#pragma once

#include "physics/bodies/Motion.h"

namespace KeloPhysics {
struct CollisionInfo;
}

// One contact point between two motions, whatever these belong to.
namespace Kelo::Physics::Solver {

// The friction of a pair's second point is solved here, too, and then no more in this step. Without a second
// point, `nextInfo` is the point itself.
void SolveOneCollision_AnyShape(KeloPhysics::CollisionInfo& info, KeloPhysics::CollisionInfo& nextInfo,
                                Motion& motion0, Motion& motion1);
void SolveOneCollision_Friction(KeloPhysics::CollisionInfo& info, Motion& motion0, Motion& motion1);
void WarmstartOneCollision_AnyShape(KeloPhysics::CollisionInfo& info, Motion& motion0, Motion& motion1);
void PostProjectOneCollision_AnyShape(const KeloPhysics::CollisionInfo& info, Motion& motion0,
                                      Motion& motion1);

// How fast the shapes close in, as a negative number. Shapes that are still apart may close the gap, but not
// more, within this integration.
float ClosingError(KeloPhysics::CollisionInfo& info, const Motion& motion0, const Motion& motion1);
bool IsSeparated(const KeloPhysics::CollisionInfo& info);
// How much deeper than accepted the shapes overlap, as a negative number.
float DepthError(const KeloPhysics::CollisionInfo& info);

}  // namespace Kelo::Physics::Solver
