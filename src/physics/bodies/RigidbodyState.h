#pragma once

#include "physics/bodies/Motion.h"
#include "physics/math/Transform2.h"

namespace KeloPhysics {

// What changes about a rigid body during a run.
struct RigidbodyState {
    Kelo::Physics::Solver::Motion motion;
    // Where the body was before the last step, to draw it on its way from there.
    Kelo::Math::Vec2 oldCom;
    float oldAngle = 0.0f;
    // From the centre of mass to the origin of the body's object, in the body's own frame.
    Kelo::Math::Vec2 comTbody;
    Kelo::Math::Transform2 t2;  // the pose of that origin in the world; the shapes are in its frame

    void CacheTransform2() { t2 = CalcTransform2(motion, comTbody); }
    static Kelo::Math::Transform2 CalcTransform2(const Kelo::Physics::Solver::Motion& motion,
                                                 Kelo::Math::Vec2 comTbody);
};

}  // namespace KeloPhysics
