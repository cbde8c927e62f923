#pragma once

#include "engine/scene/Transform.h"
#include "physics/math/Transform2.h"

namespace Kelo::Math {

// The full pose of a scene object, of which the simulation moves only a part.
struct Transform3 {
    engine::Vector3 position;
    engine::Quaternion rotation;

    static Transform3 Of(const engine::Transform& transform) {
        return {transform.Position(), transform.Rotation()};
    }
    Transform3 inverse() const {
        const engine::Quaternion back = rotation.Inverse();
        return {-(back * position), back};
    }
    Transform2 ToTransform2() const { return {Vec2(position), rotation.ToEuler().z}; }
};

}  // namespace Kelo::Math
