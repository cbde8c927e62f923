#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class Pillar;

// Edits a pillar, which is only scenery.
class Panel_SandboxEditPillar : public SandboxEditPanelOf<Pillar> {
    FIELDS(Panel_SandboxEditPillar)
    engine::Ref<SandboxInputField> m_InputFieldHeight;
    engine::Ref<engine::Button> m_Duplicate, m_Delete;

    void Created() override;

  private:
    void Refresh(Pillar& pillar) override;
};
