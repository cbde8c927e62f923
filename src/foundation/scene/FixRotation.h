#pragma once

#include "engine/scene/Component.h"

// Keeps its object upright in the level's plane: only the angle about z stays.
class FixRotation : public engine::Component {
    FIELDS(FixRotation)
    void FixedUpdate() override;
};
