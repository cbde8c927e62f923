#pragma once

#include "physics/bodies/Motion.h"

namespace KeloPhysics {
struct CollisionInfo;
}

// How one contact point acts on two motions, whether these belong to bodies, road pieces or joints. The
// mathematics stands in the .cpp.
namespace Kelo::Physics::Solver {

// `nextInfo` is the second point of the pair, or `info` again if there is none. The friction of a second
// point is solved here together with that of the first.
void SolveOneCollision_AnyShape(KeloPhysics::CollisionInfo& info, KeloPhysics::CollisionInfo& nextInfo,
                                Motion& motion0, Motion& motion1);
void SolveOneCollision_Friction(KeloPhysics::CollisionInfo& info, Motion& motion0, Motion& motion1);
void WarmstartOneCollision_AnyShape(KeloPhysics::CollisionInfo& info, Motion& motion0, Motion& motion1);
void PostProjectOneCollision_AnyShape(const KeloPhysics::CollisionInfo& info, Motion& motion0,
                                      Motion& motion1);

// The velocity with which the surfaces close in on each other, which the contact has to stop: negative while
// they do. Of surfaces that are still apart, only the part that closes more than the gap.
float ClosingError(KeloPhysics::CollisionInfo& info, const Motion& motion0, const Motion& motion1);
bool IsSeparated(const KeloPhysics::CollisionInfo& info);
// How much deeper the shapes overlap than the solver accepts, as a negative number.
float DepthError(const KeloPhysics::CollisionInfo& info);

}  // namespace Kelo::Physics::Solver
