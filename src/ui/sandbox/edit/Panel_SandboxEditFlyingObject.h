/*
 * Declares the fields and handlers of a panel in which the selected object is not stored here but
 * arrives as a reference in both Refresh and OnCycleVariant.
 */
#pragma once

#include "ui/sandbox/edit/SandboxEditPanel.h"

namespace engine {
class Label;
}
class FlyingObject;

// The level editor's panel for the selected flying object.
class Panel_SandboxEditFlyingObject : public SandboxEditPanelOf<FlyingObject> {
    FIELDS(Panel_SandboxEditFlyingObject)
    engine::Ref<SandboxInputField> m_InputFieldScale;
    engine::Ref<engine::Button> m_CycleVariant, m_Duplicate, m_Delete;
    engine::Ref<engine::Label> m_CycleVariantText;

    void Created() override;

  private:
    void Refresh(FlyingObject& flyingObject) override;
    void OnCycleVariant(FlyingObject& flyingObject);
};
