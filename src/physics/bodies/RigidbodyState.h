#pragma once

#include "physics/bodies/Motion.h"
#include "physics/math/Transform2.h"

namespace KeloPhysics {

// What changes about a rigid body during a run.
struct RigidbodyState {
    Kelo::Physics::Solver::Motion motion;
    // Where it was before the last step; pictures show it on its way from there.
    Kelo::Math::Vec2 oldCom;
    float oldAngle = 0.0f;
    // From the centre of mass to the origin of the body's object, as long as the angle is 0.
    Kelo::Math::Vec2 comTbody;
    Kelo::Math::Transform2 t2;  // the pose of that origin, in whose frame the shapes are

    void CacheTransform2() { t2 = CalcTransform2(motion, comTbody); }
    static Kelo::Math::Transform2 CalcTransform2(const Kelo::Physics::Solver::Motion& motion,
                                                 Kelo::Math::Vec2 comTbody);
};

}  // namespace KeloPhysics
