#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class HydraulicsPhase;

// Edits a hydraulics phase: a moment of the run in which pistons move.
class Panel_SandboxEditHydraulicsPhase : public SandboxEditPanelOf<HydraulicsPhase> {
    FIELDS(Panel_SandboxEditHydraulicsPhase)
    engine::Ref<SandboxInputField> m_InputFieldTimeDelay;
    engine::Ref<engine::Button> m_DeleteButton;

    void Created() override;

  private:
    void Refresh(HydraulicsPhase& phase) override;
};
