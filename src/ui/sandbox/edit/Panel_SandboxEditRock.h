/*
 * Declares a panel with one field for each scale axis. Refresh and ProcessInput override the base
 * class's steps, while OnCycleVariant is the panel's own and ends with a different rock selected.
 */
#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

namespace engine {
class Label;
}
class Rock;

// The level editor's panel for the selected rock.
class Panel_SandboxEditRock : public SandboxEditPanelOf<Rock> {
    FIELDS(Panel_SandboxEditRock)
    engine::Ref<SandboxInputField> m_InputFieldScaleX, m_InputFieldScaleY, m_InputFieldScaleZ;
    engine::Ref<engine::Toggle> m_FlipToggle;
    engine::Ref<engine::Button> m_CycleVariant, m_Duplicate, m_Delete;
    engine::Ref<engine::Label> m_CycleVariantText;

    void Created() override;

  private:
    void Refresh(Rock& rock) override;
    void ProcessInput(Rock& rock) override;
    void OnCycleVariant(Rock& rock);
};
