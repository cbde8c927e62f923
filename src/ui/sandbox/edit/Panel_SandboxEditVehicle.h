#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

namespace engine {
class DropDown;
}
class Vehicle;
class VehicleTypeList;

// The level editor's panel for the selected road vehicle. Two of its buttons switch to the panels for its
// physics and its checkpoints.
class Panel_SandboxEditVehicle : public SandboxEditPanelOf<Vehicle> {
    FIELDS(Panel_SandboxEditVehicle)
    engine::Ref<engine::DropDown> m_VehicleTypeDropdown;
    engine::Ref<SandboxInputField> m_InputFieldRot, m_InputFieldTimeDelay;
    engine::Ref<engine::Toggle> m_FlipToggle;
    engine::Ref<engine::Button> m_ButtonDuplicate, m_ButtonPhysics, m_ButtonCheckpoints, m_ButtonDelete;

    void ForceVehicleDropdownRefresh();  // to be called after the language has changed
    bool VehicleTypeDropDownHasScrollFocus() const;

    void Created() override;
    void Enabled() override;

  private:
    void Refresh(Vehicle& vehicle) override;
    void ProcessInput(Vehicle& vehicle) override;
    VehicleTypeList TypeList() const;
    void OnVehicleTypeChanged() const;
};
