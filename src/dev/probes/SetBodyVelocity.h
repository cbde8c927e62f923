#pragma once

#include "engine/scene/Component.h"
#include "physics/math/Vec2.h"

namespace KeloPhysics {
class Rigidbody;
}

namespace Kelo::Tests {

// Throws the rigid body on its object once it is in the world, and is gone then.
class SetBodyVelocity : public engine::Component {
    FIELDS(SetBodyVelocity)
    Math::Vec2 velocity;
    float angularVelocity = 0.0f;  // degrees a second
    engine::Ref<KeloPhysics::Rigidbody> body;

    void Created() override;
    void FixedUpdate() override;
};

}  // namespace Kelo::Tests
