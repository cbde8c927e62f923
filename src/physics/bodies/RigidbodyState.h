#pragma once

#include "physics/bodies/Motion.h"
#include "physics/math/Transform2.h"

namespace KeloPhysics {

// A rigid body while it is in the world. What stays the same from run to run is in its component.
struct RigidbodyState {
    Kelo::Physics::Solver::Motion motion;
    Kelo::Math::Vec2 oldCom;  // before the last step, to draw the way between
    float oldAngle = 0.0f;
    Kelo::Math::Vec2 comTbody;  // from the centre of mass to the origin of the body's object, unturned
    Kelo::Math::Transform2 t2;  // where that origin stands; what collision works with

    void CacheTransform2() { t2 = CalcTransform2(motion, comTbody); }
    static Kelo::Math::Transform2 CalcTransform2(const Kelo::Physics::Solver::Motion& motion,
                                                 Kelo::Math::Vec2 comTbody);
};

}  // namespace KeloPhysics
