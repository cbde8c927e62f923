/*
 * Finds the pose of a body's object from its centre of mass and angle.
 */
#include "physics/bodies/RigidbodyState.h"

#include "engine/math/Numbers.h"

namespace KeloPhysics {

using Kelo::Math::Rotation2;
using Kelo::Math::Transform2;

Transform2 RigidbodyState::CalcTransform2(const Kelo::Physics::Solver::Motion& motion,
                                          Kelo::Math::Vec2 comTbody) {
    const Rotation2 rotation = Rotation2::Rotation_Slow(motion.angle * engine::RadiansToDegrees);
    // At 90 degrees, an offset of (-1, 0) becomes (0, -1).
    return {motion.com + rotation * comTbody, rotation};
}

}  // namespace KeloPhysics
