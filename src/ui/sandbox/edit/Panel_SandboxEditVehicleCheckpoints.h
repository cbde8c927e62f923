#pragma once

#include "engine/scene/Component.h"

// Lists a vehicle's checkpoints. Empty so far.
class Panel_SandboxEditVehicleCheckpoints : public engine::Component {
    FIELDS(Panel_SandboxEditVehicleCheckpoints)
    bool IsDraggingScrollbar() const { return false; }
    bool HasScrollFocus() const { return false; }
};
