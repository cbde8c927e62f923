#pragma once

#include "engine/scene/Component.h"

// Removes any rotation about x and y from its object in every physics step; only the angle in the level's
// plane stays.
class FixRotation : public engine::Component {
    FIELDS(FixRotation)
    void FixedUpdate() override;
};
