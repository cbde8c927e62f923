#pragma once

#include "engine/scene/Component.h"

// Fills the world with ropes: five of growing length, or twenty long ones.
class RefactorTest : public engine::Component {
    FIELDS(RefactorTest)
    bool createSceneObjects = false;
    bool justStrings = false;

    void Enabled() override;
};
