#pragma once

#include "engine/scene/Component.h"

// Edits a vehicle's flag. Empty so far.
class Panel_SandboxEditVehicleStopTrigger : public engine::Component {
    FIELDS(Panel_SandboxEditVehicleStopTrigger)
};
