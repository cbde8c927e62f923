#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class Ramp;

// The level editor's panel for the selected ramp. The curve has a panel of its own,
// Panel_SandboxEditRampSpline.
class Panel_SandboxEditRamp : public SandboxEditPanelOf<Ramp> {
    FIELDS(Panel_SandboxEditRamp)
    engine::Ref<SandboxInputField> m_InputFieldHeight;
    engine::Ref<engine::Button> m_ButtonEditSpline, m_ButtonDuplicate, m_ButtonDelete;
    engine::Ref<engine::Toggle> m_SolidToggle, m_FlipVerticalToggle, m_FlipHorizontalToggle, m_HideLegsToggle;

    void Created() override;

  private:
    void Refresh(Ramp& ramp) override;
    void ProcessInput(Ramp& ramp) override;
};
