#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

namespace engine {
class Label;
}
class TerrainIsland;

// Edits a bank or an island. Banks can't be copied or deleted, because a level always has two.
class Panel_SandboxEditTerrain : public SandboxEditPanelOf<TerrainIsland> {
    FIELDS(Panel_SandboxEditTerrain)
    engine::Ref<SandboxInputField> m_InputFieldStretch;
    engine::Ref<engine::Toggle> m_LockPositionToggle;
    engine::Ref<engine::Button> m_CycleVariant, m_Duplicate, m_Delete;
    engine::Ref<engine::Label> m_CycleVariantText;
    // How long the mesh of a new style is shown, before only the outline is left.
    float NUM_SECONDS_TO_DISPLAY_VARIANT = 1.0f;

    void Created() override;
    void RefreshPosition(const engine::Component& object) const override;

  private:
    void Refresh(TerrainIsland& terrain) override;
    void OnCycleVariant(TerrainIsland& terrain);
};
