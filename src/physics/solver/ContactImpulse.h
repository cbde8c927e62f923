#pragma once

#include "physics/bodies/Motion.h"

namespace KeloPhysics {
struct CollisionInfo;
}

// How one contact point acts on two motions, whether these belong to bodies, road pieces or joints.
// ContactImpulse.cpp derives the formulas.
namespace Kelo::Physics::Solver {

// `nextInfo` is the second point of the pair, or `info` again if there is none. The friction of a second
// point is solved here together with that of the first.
void SolveOneCollision_AnyShape(KeloPhysics::CollisionInfo& info, KeloPhysics::CollisionInfo& nextInfo,
                                Motion& motion0, Motion& motion1);
void SolveOneCollision_Friction(KeloPhysics::CollisionInfo& info, Motion& motion0, Motion& motion1);
void WarmstartOneCollision_AnyShape(KeloPhysics::CollisionInfo& info, Motion& motion0, Motion& motion1);
void PostProjectOneCollision_AnyShape(const KeloPhysics::CollisionInfo& info, Motion& motion0,
                                      Motion& motion1);

// The velocity that the contact has to stop, in metres per integration: negative while the surfaces close in.
// For surfaces that are still apart, the gap is added, so only closing more than the gap gives a negative
// result. Also stores velocity and gap in `info`, from which PersistentCollisionCache estimates how hard an
// impact is.
float ComputeVelError(KeloPhysics::CollisionInfo& info, const Motion& motion0, const Motion& motion1);
bool IsSeparated(const KeloPhysics::CollisionInfo& info);
// How much deeper the shapes overlap than the solver accepts, as a negative number; 0 if they don't.
float ComputePosError(const KeloPhysics::CollisionInfo& info);

}  // namespace Kelo::Physics::Solver
