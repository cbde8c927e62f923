#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

namespace engine {
class DropDown;
}
class Vehicle;
class VehicleTypeList;

// Edits a road vehicle. Its physics and its checkpoints have panels of their own, which take this one's
// place.
class Panel_SandboxEditVehicle : public SandboxEditPanelOf<Vehicle> {
    FIELDS(Panel_SandboxEditVehicle)
    engine::Ref<engine::DropDown> m_VehicleTypeDropdown;
    engine::Ref<SandboxInputField> m_InputFieldRot, m_InputFieldTimeDelay;
    engine::Ref<engine::Toggle> m_FlipToggle;
    engine::Ref<engine::Button> m_ButtonDuplicate, m_ButtonPhysics, m_ButtonCheckpoints, m_ButtonDelete;

    void ForceVehicleDropdownRefresh();  // in a new language
    bool VehicleTypeDropDownHasScrollFocus() const;

    void Created() override;
    void Enabled() override;

  private:
    void Refresh(Vehicle& vehicle) override;
    void ProcessInput(Vehicle& vehicle) override;
    VehicleTypeList TypeList() const;
    void OnVehicleTypeChanged() const;
};
