#pragma once

#include "engine/scene/Component.h"

// Edits the moment at which a vehicle drives on. Empty so far.
class Panel_SandboxEditVehicleRestartPhase : public engine::Component {
    FIELDS(Panel_SandboxEditVehicleRestartPhase)
};
