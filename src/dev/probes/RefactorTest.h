#pragma once

#include "engine/scene/Component.h"

// Fills the physics world with ropes for load tests: five of growing length, or with `justStrings` twenty
// long ones.
class RefactorTest : public engine::Component {
    FIELDS(RefactorTest)
    bool createSceneObjects = false;
    bool justStrings = false;

    void Enabled() override;
};
