#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class VehicleRestartPhase;

// Edits the moment at which a halted vehicle drives on. It comes and goes with its checkpoint's stop.
class Panel_SandboxEditVehicleRestartPhase : public SandboxEditPanelOf<VehicleRestartPhase> {
    FIELDS(Panel_SandboxEditVehicleRestartPhase)
    engine::Ref<SandboxInputField> m_InputFieldTimeDelay;

  private:
    void Refresh(VehicleRestartPhase& phase) override;
};
