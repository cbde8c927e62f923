#pragma once

#include "engine/math/Color.h"
#include "ui/sandbox/edit/SandboxEditPanel.h"

namespace engine {
class Image;
}
class CustomShape;
class Panel_ColorPicker;
class ScrollWatch;

// The level editor's panel for the selected custom shape. Its button m_EditShape opens the tools for the
// outline, pins and anchors.
class Panel_SandboxEditCustomShape : public SandboxEditPanelOf<CustomShape> {
    FIELDS(Panel_SandboxEditCustomShape)
    engine::Ref<SandboxInputField> m_InputFieldScale, m_InputFieldRot, m_InputFieldMass,
        m_InputFieldBounciness, m_InputFieldPinMotorStrength, m_InputFieldPinTargetVelocity;
    engine::Ref<engine::SceneObject> m_NoMotorMessage, m_WeakMotorMessage;
    engine::Ref<engine::Toggle> m_FlipToggle, m_CollideWithRoadToggle, m_CollideWithNodesToggle,
        m_CollideWithSplitNodesToggle;
    engine::Ref<engine::Button> m_ColorButton, m_EditShape, m_Duplicate, m_Delete;
    engine::Ref<engine::Image> m_ColorImage;
    engine::Ref<Panel_ColorPicker> m_ColorPicker;
    engine::Ref<ScrollWatch> m_ScrollWatch;

    void SetShapeColor(engine::Color color);  // records an undo step if the color is new
    void RefreshColor(engine::Color color);
    bool IsDraggingScrollbar() const;
    bool HasScrollFocus() const;

    void Created() override;
    void Update() override;
    void Disabled() override;

  private:
    void Refresh(CustomShape& shape) override;
    void ProcessInput(CustomShape& shape) override;
    void OnEditShape() const;
    static void ConfirmOnDelete();
};
