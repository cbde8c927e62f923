#pragma once

#include "engine/scene/Component.h"

// The vehicles that the editor can place. Empty so far.
class Panel_SandboxCreateVehicles : public engine::Component {
    FIELDS(Panel_SandboxCreateVehicles)
};
