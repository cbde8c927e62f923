#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class VehicleRestartPhase;

// The level editor's panel for the selected VehicleRestartPhase, the event at which a vehicle drives on after
// it has stopped at a checkpoint. Such events are created and deleted in the checkpoint's panel.
class Panel_SandboxEditVehicleRestartPhase : public SandboxEditPanelOf<VehicleRestartPhase> {
    FIELDS(Panel_SandboxEditVehicleRestartPhase)
    engine::Ref<SandboxInputField> m_InputFieldTimeDelay;

  private:
    void Refresh(VehicleRestartPhase& phase) override;
};
