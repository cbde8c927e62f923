#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class HydraulicsPhase;

// Edits a moment in which hydraulics move.
class Panel_SandboxEditHydraulicsPhase : public SandboxEditPanelOf<HydraulicsPhase> {
    FIELDS(Panel_SandboxEditHydraulicsPhase)
    engine::Ref<SandboxInputField> m_InputFieldTimeDelay;
    engine::Ref<engine::Button> m_DeleteButton;

    void Created() override;

  private:
    void Refresh(HydraulicsPhase& phase) override;
};
