#pragma once

#include "engine/math/Vector2.h"
#include "engine/scene/Component.h"

// Pulls the rigid body on the same object back to where it started, with a spring and a damper.
class TestVelocityDamping : public engine::Component {
    FIELDS(TestVelocityDamping)
    float springConstant = 9.81f;
    float dampingConstant = 9.81f;
    engine::Vector2 initalPosition;

    void Created() override;
    void FixedUpdate() override;
};
