#pragma once

#include "engine/scene/Component.h"

// Edits a ship or an aircraft. Empty so far.
class Panel_SandboxEditZedAxisVehicle : public engine::Component {
    FIELDS(Panel_SandboxEditZedAxisVehicle)
    bool VehicleTypeDropDownHasScrollFocus() const { return false; }
    void ForceVehicleDropdownRefresh() {}
};
