#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class Pillar;

// The level editor's panel for the selected pillar, a column that is only scenery.
class Panel_SandboxEditPillar : public SandboxEditPanelOf<Pillar> {
    FIELDS(Panel_SandboxEditPillar)
    engine::Ref<SandboxInputField> m_InputFieldHeight;
    engine::Ref<engine::Button> m_Duplicate, m_Delete;

    void Created() override;

  private:
    void Refresh(Pillar& pillar) override;
};
