#pragma once

#include "engine/scene/Component.h"

// Edits a vehicle's mass and engine. Empty so far.
class Panel_SandboxEditVehiclePhysics : public engine::Component {
    FIELDS(Panel_SandboxEditVehiclePhysics)
};
