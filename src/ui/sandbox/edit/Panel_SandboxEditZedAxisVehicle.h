#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

namespace engine {
class DropDown;
}
class VehicleTypeList;
class ZedAxisVehicle;

// The level editor's panel for the selected ship or aircraft.
class Panel_SandboxEditZedAxisVehicle : public SandboxEditPanelOf<ZedAxisVehicle> {
    FIELDS(Panel_SandboxEditZedAxisVehicle)
    engine::Ref<engine::DropDown> m_VehicleTypeDropdown;
    engine::Ref<SandboxInputField> m_InputRotation, m_InputFieldSpeed, m_InputFieldTimeDelay;
    engine::Ref<engine::Button> m_ButtonDuplicate, m_ButtonDelete;

    void ForceVehicleDropdownRefresh();  // to be called after the language has changed
    bool VehicleTypeDropDownHasScrollFocus() const;

    void Created() override;
    void Enabled() override;

  private:
    void Refresh(ZedAxisVehicle& vehicle) override;
    VehicleTypeList TypeList() const;
    void OnVehicleTypeChanged() const;
};
