/*
 * Declares a panel whose flip has two ways in, the toggle and ProcessInput, so both must leave the
 * platform and the toggle in the same state.
 */
#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class Platform;

// The level editor's panel for the selected platform.
class Panel_SandboxEditPlatform : public SandboxEditPanelOf<Platform> {
    FIELDS(Panel_SandboxEditPlatform)
    engine::Ref<SandboxInputField> m_InputFieldWidth, m_InputFieldHeight;
    engine::Ref<engine::Toggle> m_SolidToggle, m_FlipToggle;
    engine::Ref<engine::Button> m_DuplicateButton, m_DeleteButton;

    void Created() override;

  private:
    void Refresh(Platform& platform) override;
    void ProcessInput(Platform& platform) override;
};
