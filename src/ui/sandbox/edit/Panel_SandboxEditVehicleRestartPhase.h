#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class VehicleRestartPhase;

// Edits the moment at which a stopped vehicle drives on. The phase exists as long as its checkpoint stops the
// vehicle.
class Panel_SandboxEditVehicleRestartPhase : public SandboxEditPanelOf<VehicleRestartPhase> {
    FIELDS(Panel_SandboxEditVehicleRestartPhase)
    engine::Ref<SandboxInputField> m_InputFieldTimeDelay;

  private:
    void Refresh(VehicleRestartPhase& phase) override;
};
