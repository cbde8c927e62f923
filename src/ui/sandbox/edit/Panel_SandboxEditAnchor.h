#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

class BridgeJoint;

// The level editor's panel for the selected anchor.
class Panel_SandboxEditAnchor : public SandboxEditPanelOf<BridgeJoint> {
    FIELDS(Panel_SandboxEditAnchor)
    engine::Ref<engine::Button> m_ButtonDelete;

    void Created() override;
};
