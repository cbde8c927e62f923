#pragma once

#include "engine/scene/Component.h"

// A replay shows the bridge in its own colors, whatever the player watches.
class ReplayCamera : public engine::Component {
    FIELDS(ReplayCamera)
    void Created() override;
};
