#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class HydraulicsPhase;

// The level editor's panel for the selected hydraulics phase, which is an event in the timelines.
class Panel_SandboxEditHydraulicsPhase : public SandboxEditPanelOf<HydraulicsPhase> {
    FIELDS(Panel_SandboxEditHydraulicsPhase)
    engine::Ref<SandboxInputField> m_InputFieldTimeDelay;
    engine::Ref<engine::Button> m_DeleteButton;

    void Created() override;

  private:
    void Refresh(HydraulicsPhase& phase) override;
};
