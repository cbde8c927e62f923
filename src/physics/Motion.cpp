/*
 * Converts points and directions between the world and a frame that lies at the centre of mass and
 * turns with the motion.
 */
#include "physics/Motion.h"

#include "engine/Numbers.h"
#include "physics/math/Rotation2.h"

namespace Kelo::Physics::Solver {

namespace {

Kelo::Math::Rotation2 RotationOf(float radians) {
    return Kelo::Math::Rotation2::Rotation_Slow(radians * engine::RadiansToDegrees);
}

}  // namespace

Vec2 Motion::TransformPoint(Vec2 point) const {
    return com + TransformDirection(point);
}

// The centre has to be subtracted before turning back, since TransformPoint adds it last.
Vec2 Motion::InverseTransformPoint(Vec2 point) const {
    return InverseTransformDirection(point - com);
}

Vec2 Motion::TransformDirection(Vec2 direction) const {
    return RotationOf(angle) * direction;
}

Vec2 Motion::InverseTransformDirection(Vec2 direction) const {
    return RotationOf(angle).InvMul(direction);
}

}  // namespace Kelo::Physics::Solver
