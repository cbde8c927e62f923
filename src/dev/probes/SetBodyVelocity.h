#pragma once

#include "engine/scene/Component.h"
#include "physics/math/Vec2.h"

namespace KeloPhysics {
class Rigidbody;
}

namespace Kelo::Tests {

// Sets the velocity of the rigid body on the same object once that is in the world, and then removes itself.
class SetBodyVelocity : public engine::Component {
    FIELDS(SetBodyVelocity)
    Math::Vec2 velocity;
    float angularVelocity = 0.0f;  // degrees per second
    engine::Ref<KeloPhysics::Rigidbody> body;

    void Created() override;
    void FixedUpdate() override;
};

}  // namespace Kelo::Tests
