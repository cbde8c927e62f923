#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class VehicleStopTrigger;

// Edits a vehicle's flag. The flag is created and deleted together with the vehicle.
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
