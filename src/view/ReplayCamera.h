#pragma once

#include "engine/scene/Component.h"

// Makes a replay show the bridge in its own colors, even while the player sees the stress colors.
class ReplayCamera : public engine::Component {
    FIELDS(ReplayCamera)
    void Created() override;
};
