#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class SupportPillar;

// The level editor's panel for the selected support pillar, a solid column that supports the bridge.
class Panel_SandboxEditSupportPillar : public SandboxEditPanelOf<SupportPillar> {
    FIELDS(Panel_SandboxEditSupportPillar)
    engine::Ref<SandboxInputField> m_InputFieldScaleX, m_InputFieldScaleY;
    engine::Ref<engine::Button> m_Duplicate, m_Delete;

    void Created() override;

  private:
    void Refresh(SupportPillar& pillar) override;
    static void Duplicate(const SupportPillar& source);
};
