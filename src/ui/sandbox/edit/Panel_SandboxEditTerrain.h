#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

namespace engine {
class Label;
}
class TerrainIsland;

// The level editor's panel for the selected bank or island. Banks can't be duplicated or deleted.
class Panel_SandboxEditTerrain : public SandboxEditPanelOf<TerrainIsland> {
    FIELDS(Panel_SandboxEditTerrain)
    engine::Ref<SandboxInputField> m_InputFieldStretch;
    engine::Ref<engine::Toggle> m_LockPositionToggle;
    engine::Ref<engine::Button> m_CycleVariant, m_Duplicate, m_Delete;
    engine::Ref<engine::Label> m_CycleVariantText;
    // How long the mesh of a newly chosen variant is shown. Otherwise the editor only draws its outline.
    float NUM_SECONDS_TO_DISPLAY_VARIANT = 1.0f;

    void Created() override;
    void RefreshPosition(const engine::Component& object) const override;

  private:
    void Refresh(TerrainIsland& terrain) override;
    void OnCycleVariant(TerrainIsland& terrain);
};
