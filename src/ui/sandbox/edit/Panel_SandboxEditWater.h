#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class WaterBlock;

// The level editor's panel for the selected water, which fills one gap in the terrain.
class Panel_SandboxEditWater : public SandboxEditPanelOf<WaterBlock> {
    FIELDS(Panel_SandboxEditWater)
    engine::Ref<SandboxInputField> m_InputFieldHeight;
    engine::Ref<engine::Toggle> m_LockPositionToggle;

    void Created() override;
    void RefreshPosition(const engine::Component& object) const override;

  private:
    void Refresh(WaterBlock& water) override;
};
