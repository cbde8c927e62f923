#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class VehicleStopTrigger;

// The level editor's panel for the selected flag. Flags are created and deleted with their vehicle.
class Panel_SandboxEditVehicleStopTrigger : public SandboxEditPanelOf<VehicleStopTrigger> {
    FIELDS(Panel_SandboxEditVehicleStopTrigger)
    engine::Ref<SandboxInputField> m_InputFieldRot, m_InputFieldHeight;
    engine::Ref<engine::Toggle> m_FlipToggle;

    static void OnStopVehicleChanged();

    void Created() override;

  private:
    void Refresh(VehicleStopTrigger& trigger) override;
    void ProcessInput(VehicleStopTrigger& trigger) override;
};
