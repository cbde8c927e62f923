#pragma once

#include "engine/scene/Component.h"

// Edits a vehicle. Empty so far.
class Panel_SandboxEditVehicle : public engine::Component {
    FIELDS(Panel_SandboxEditVehicle)
    bool VehicleTypeDropDownHasScrollFocus() const { return false; }
    void ForceVehicleDropdownRefresh() {}
};
