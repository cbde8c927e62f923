/*
 * Edits the properties of the selected custom shape, such as its scale, mass, collisions, flip and
 * color. Created ties each control to a change of the shape, and Refresh copies the shape's values
 * back into the controls, so both have to cover the same properties. ProcessInput does the same
 * work for keys. Changes that don't come from a bound control, like the flip key and
 * SetShapeColor, record their own undo step.
 */
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/PolygonCollider2D.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "level/editor/SandboxUndo.h"
#include "level/shapes/CustomShape.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "ui/sandbox/fields/ScrollWatch.h"
#include "ui/sandbox/shapes/ColorPicker.h"
#include "ui/sandbox/shapes/Panel_ColorPicker.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"

FIELDS_OF_DERIVED(Panel_SandboxEditCustomShape, SandboxEditPanel, m_InputFieldScale, m_InputFieldRot,
                  m_InputFieldMass, m_InputFieldBounciness, m_InputFieldPinMotorStrength,
                  m_InputFieldPinTargetVelocity, m_NoMotorMessage, m_WeakMotorMessage, m_FlipToggle,
                  m_CollideWithRoadToggle, m_CollideWithNodesToggle, m_CollideWithSplitNodesToggle,
                  m_ColorButton, m_EditShape, m_Duplicate, m_Delete, m_ColorImage, m_ColorPicker,
                  m_ScrollWatch)

namespace {

// Shared by the toggle and the flip key, so that neither can forget to update the polygon shapes
// after the flip.
void FlipShape(CustomShape& shape, bool flipped) {
    shape.Flip(flipped);
    shape.UpdatePolygonShapes();
}

}  // namespace

void Panel_SandboxEditCustomShape::Created() {
    OnToggle(*m_FlipToggle, FlipShape);
    OnToggle(*m_CollideWithRoadToggle,
             [](CustomShape& shape, bool isOn) { shape.m_CollidesWithRoad = isOn; });
    OnToggle(*m_CollideWithNodesToggle,
             [](CustomShape& shape, bool isOn) { shape.m_CollidesWithNodes = isOn; });
    OnToggle(*m_CollideWithSplitNodesToggle,
             [](CustomShape& shape, bool isOn) { shape.m_CollidesWithSplitNodes = isOn; });
    // A click while the picker is open is ignored, so the picker isn't opened a second time.
    OnButton(*m_ColorButton, nullptr, [this](CustomShape& shape) {
        if (!m_ColorPicker->IsActiveAndEnabled()) m_ColorPicker->Open(shape.m_Color);
    });
    OnButton(*m_EditShape, "ui_menu_select", [this](CustomShape&) { OnEditShape(); });
    OnDuplicate(*m_Duplicate, GenericPlaceSound, [](CustomShape& shape) {
        // Half the size of the collider's bounds in the world, so it follows the current scale and
        // rotation: bounds of 4 by 2 give (2, 1, 0).
        const engine::Vector2 size = shape.m_PolygonCollider2D->WorldBounds().Size().XY();
        return shape.Duplicate(Prefabs::Instance().m_CustomShape, {size * 0.5f, 0.0f});
    });
    OnClick(*m_Delete, "ui_menu_select",
            [] { PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_DELETE_CUSTOM_SHAPE"), ConfirmOnDelete); });
}

void Panel_SandboxEditCustomShape::Update() {
    SandboxEditPanelOf::Update();
    // This toggle only extends the other two, which have to be on, to split joints.
    m_CollideWithSplitNodesToggle->m_IsInteractable =
        m_CollideWithRoadToggle->IsOn() || m_CollideWithNodesToggle->IsOn();
    const CustomShape* shape = Selected();
    if (!shape) return;
    // Exactly one pin counts. With none or two, the first message is shown and the second is
    // hidden. With one pin, a strength of 0 and a target velocity of 5, only the second is shown.
    const bool hasPin = shape->m_Pins.size() == 1;
    m_NoMotorMessage->SetActive(!hasPin);
    m_WeakMotorMessage->SetActive(hasPin && shape->m_PinMotorStrength == 0.0f &&
                                  shape->m_PinTargetVelocity != 0.0f);
}

void Panel_SandboxEditCustomShape::Disabled() {
    // Uses the shape that was shown last, because another one or none may be selected by the time
    // the panel closes.
    if (m_LastRefreshed && m_LastRefreshed->m_Dirty) m_LastRefreshed->RebuildMesh();
    SandboxEditPanelOf::Disabled();
    SetShown(*m_ColorPicker, false);
}

void Panel_SandboxEditCustomShape::Refresh(CustomShape& shape) {
    RefreshFields(shape, {m_InputFieldScale, m_InputFieldRot, m_InputFieldMass, m_InputFieldBounciness,
                          m_InputFieldPinMotorStrength, m_InputFieldPinTargetVelocity});
    // The sign of the x scale holds the flip: -1.5 is a flipped shape, 1.5 is not.
    m_FlipToggle->SetOn(shape.GetTransform().LocalScale().x < 0.0f);
    m_CollideWithRoadToggle->SetOn(shape.m_CollidesWithRoad);
    m_CollideWithNodesToggle->SetOn(shape.m_CollidesWithNodes);
    m_CollideWithSplitNodesToggle->SetOn(shape.m_CollidesWithSplitNodes);
    RefreshColor(shape.m_Color);
    // An open color picker applies its color at each click. After an undo, that must not be the old color.
    if (m_ColorPicker->IsActiveAndEnabled()) m_ColorPicker->m_ColorPicker->SetColor(shape.m_Color);
}

void Panel_SandboxEditCustomShape::RefreshColor(engine::Color color) {
    // Drops the transparency, so that the button shows the color clearly even if the shape is
    // almost invisible.
    m_ColorImage->m_Color = color.WithAlpha(1.0f);
}

void Panel_SandboxEditCustomShape::ProcessInput(CustomShape& shape) {
    if (FlipKeyPressed()) {
        // The toggle changes first and FlipShape takes its new state, so the control and the shape
        // agree.
        m_FlipToggle->SetOn(!m_FlipToggle->IsOn());
        FlipShape(shape, m_FlipToggle->IsOn());
        SandboxUndo::SnapShotIfChanged();
    }
    ProcessRotationKeys(*m_InputFieldRot);
}

void Panel_SandboxEditCustomShape::SetShapeColor(engine::Color color) {
    CustomShape* shape = Selected();
    // The picker applies its color at each click, so the same color often comes again. That must
    // not add an undo step.
    if (!shape || shape->m_Color == color) return;
    shape->SetColor(color);
    shape->m_OriginalColor = color;
    RefreshColor(color);
    SandboxUndo::SnapShotIfChanged();
}

void Panel_SandboxEditCustomShape::OnEditShape() const {
    const GameUI& ui = *GameUI::m_Instance;
    GameUI::CloseSandboxDropdownPanels();
    SetShown(*ui.m_PointOfView, false);
    // This closes the current panel first, so Disabled has rebuilt a dirty mesh before the tools
    // start.
    SwitchToPanel(*ui.m_SandboxEditCustomShapeTools);
}

void Panel_SandboxEditCustomShape::ConfirmOnDelete() {
    // Checked again, because the player answers the message later and the selection may be gone by
    // then.
    if (Selected()) SandboxSelectionSet::Delete();
}

bool Panel_SandboxEditCustomShape::IsDraggingScrollbar() const {
    return m_ScrollWatch->IsDraggingScrollbar();
}

bool Panel_SandboxEditCustomShape::HasScrollFocus() const {
    return m_ScrollWatch->HasScrollFocus();
}
