/*
 * Runs the tools for a custom shape's corners, pins and anchors: the edit modes, the look of the
 * handles and buttons, and the work at the end. Each Update first decides whether to leave, then
 * finds the selected handles again, handles the pointer, and colors the handles last, so that they
 * show the result of this frame's edits. Leaving only switches panels. The drag and the shape are
 * finished in Disabled, so this also happens when something else closes the tools.
 */
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/platform/Input.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Label.h"
#include "game/input/GameStateCommonInput.h"
#include "level/editor/SandboxUndo.h"
#include "level/shapes/CustomShape.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/sandbox/shapes/Panel_CustomShapeReset.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShape.h"

FIELDS_OF_DERIVED(Panel_SandboxEditCustomShapeTools, SandboxEditPanel, m_EditShape, m_EditStaticPins,
                  m_EditDynamicAnchors, m_EditShapeHighlight, m_EditStaticPinsHighlight,
                  m_EditDynamicAnchorsHighlight, m_ResetShape, m_ButtonBack, m_DuplicateButton,
                  m_DeleteButton, m_DuplicateButtonText, m_DeleteButtonText, m_Hint)

namespace {

struct EditModeTexts {
    const char *addFirst, *duplicate, *remove, *hint;
};

// For VERTS, PINS and ANCHORS. `addFirst` is shown while the shape has none; there are always corners.
constexpr EditModeTexts TextsByMode[] = {
    {nullptr, "UI_SANDBOX_DUPLICATE_POINT", "UI_SANDBOX_DELETE_POINT", "UI_SHAPE_HINT_POINTS"},
    {"UI_SANDBOX_ADD_PIN", "UI_SANDBOX_DUPLICATE_PIN", "UI_SANDBOX_DELETE_PIN", "UI_SHAPE_HINT_PINS"},
    {"UI_SANDBOX_ADD_ANCHOR", "UI_SANDBOX_DUPLICATE_ANCHOR", "UI_SANDBOX_DELETE_ANCHOR",
     "UI_SHAPE_HINT_ANCHORS"},
};

}  // namespace

void Panel_SandboxEditCustomShapeTools::Created() {
    using enum CustomShapeEditMode;
    OnClick(*m_EditShape, "ui_menu_select", [this] { SetEditMode(VERTS); });
    OnClick(*m_EditStaticPins, "ui_menu_select", [this] { SetEditMode(PINS); });
    OnClick(*m_EditDynamicAnchors, "ui_menu_select", [this] { SetEditMode(ANCHORS); });
    OnClick(*m_ButtonBack, nullptr, [this] { ExitCustomShapeEditToolsMode(); });
    OnButton(*m_ResetShape, "ui_settings_reset", [this](CustomShape& shape) { OnResetShape(shape); });
    OnButton(*m_DuplicateButton, nullptr, [this](CustomShape& shape) { OnDuplicateButton(shape); });
    OnButton(*m_DeleteButton, nullptr, [this](CustomShape& shape) { OnDeleteButton(shape); });
}

void Panel_SandboxEditCustomShapeTools::Enabled() {
    SandboxEditPanelOf::Enabled();
    SetEditMode(CustomShapeEditMode::VERTS);
    GameUI::CloseSandboxDropdownPanels();
}

void Panel_SandboxEditCustomShapeTools::Disabled() {
    // Comes first, because finishing a drag depends on m_EditMode. The mode is NONE before
    // OnDisableAnchors, so that ColorHandles deselects the handles inside the outline instead of
    // graying those of other modes.
    FinalizeDrag();
    m_SelectedHandles = {};  // so that ColorHandles highlights none
    m_SelectionTrackers = {};
    m_EditMode = CustomShapeEditMode::NONE;
    if (CustomShape* shape = EditedShape()) FinishShape(*shape);
    OnDisableAnchors();
    SandboxEditPanelOf::Disabled();
}

void Panel_SandboxEditCustomShapeTools::FinishShape(CustomShape& shape) {
    // Opening and closing the tools without a change returns false here and leaves m_Dirty unset,
    // so no undo step is recorded.
    const bool hasRemovedHandles = shape.RemoveHandlesOutsideShape();
    shape.RebuildCollider();
    shape.HideVerts();
    // Read before the rebuild, since the undo condition below needs the earlier state.
    const bool isDirty = shape.m_Dirty;
    if (isDirty) shape.RebuildMesh();  // also moves the pins to the front
    if (hasRemovedHandles || isDirty) SandboxUndo::SnapShotAfterShapeTools(shape.m_SandboxItem->m_UndoGuid);
}

// SwitchToPanel closes the tools before it opens the shape's panel, so the panel shows the finished shape.
void Panel_SandboxEditCustomShapeTools::ExitCustomShapeEditToolsMode() {
    SwitchToPanel(*GameUI::m_Instance->m_SandboxEditCustomShape);
}

void Panel_SandboxEditCustomShapeTools::Update() {
    const bool isCancelled = !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object()) &&
                             engine::Input::WentDown(engine::KeyCode::Escape);
    // Has to come before the exit. Otherwise FinalizeDrag, called by Disabled, would finish the
    // drag like a normal one and record it.
    if (isCancelled) m_Drag.Cancel();
    if (isCancelled || AnotherIsSelected()) return ExitCustomShapeEditToolsMode();
    // OnResetShape leaves the mode at NONE. The code below needs a real mode, above all the table
    // lookup in SetButtonTextForMode.
    if (m_EditMode == CustomShapeEditMode::NONE) m_EditMode = CustomShapeEditMode::VERTS;
    CustomShape* shape = Selected();
    if (shape) {
        UpdateSelectedHandles(*shape);
        ShowHandles(*shape);
        ProcessPointer(*shape);
        ColorHandles(*shape);
    }
    HighlightMode();
    SetButtonTextForMode(shape);
}

void Panel_SandboxEditCustomShapeTools::SetEditMode(CustomShapeEditMode mode) {
    // Relies on NONE being the first enumerator and ANCHORS the last. A mode added after ANCHORS
    // would be refused here.
    if (mode < CustomShapeEditMode::NONE || mode > CustomShapeEditMode::ANCHORS)
        return engine::LogWarning("Unrecognized custom shape edit mode " +
                                  std::to_string(static_cast<int>(mode)));
    // Must precede the change of mode: IsMovingAnchor compares with m_EditMode, so an anchor's
    // drag that ended after the switch would skip the update of the bridge.
    FinalizeDrag();
    m_EditMode = mode;
    if (CustomShape* shape = Selected()) ShowHandles(*shape);
}

// Returns the shape shown last rather than the selected one, since the selection may already have
// changed when the tools close and that shape still has to be finished. Null if it has been
// destroyed.
CustomShape* Panel_SandboxEditCustomShapeTools::EditedShape() const {
    return m_LastRefreshed && !m_LastRefreshed->Object().IsDestroyed() ? m_LastRefreshed.Get() : nullptr;
}

void Panel_SandboxEditCustomShapeTools::ShowHandles(CustomShape& shape) const {
    // Corners are visible only in their own mode. Pins and anchors stay visible in all modes, and
    // ColorHandles grays those that can't be edited.
    m_EditMode == CustomShapeEditMode::VERTS ? shape.ShowVerts() : shape.HideVerts();
    shape.ShowPins();
    shape.ShowAnchors();
}

// Nothing calls this function and the next one at present.
void Panel_SandboxEditCustomShapeTools::HidePins() {
    if (CustomShape* shape = Selected()) shape->HidePins();
}

void Panel_SandboxEditCustomShapeTools::HideAnchors() {
    if (CustomShape* shape = Selected()) shape->HideAnchors();
}

void Panel_SandboxEditCustomShapeTools::OnDisableAnchors() const {
    if (const CustomShape* shape = EditedShape()) ColorHandles(*shape);
}

// Pins and anchors outside the outline are red, because closing the tools removes them.
void Panel_SandboxEditCustomShapeTools::ColorHandles(const CustomShape& shape) const {
    using enum CustomShapeEditMode;
    const GameUI& ui = *GameUI::m_Instance;
    const auto color = [&](const auto& handles, CustomShapeEditMode mode) {
        for (CustomShapeHandle* handle : handles) {
            // The order of the cases matters: red wins over the selection, so a selected pin
            // dragged out of the shape still warns the player. Corners skip this test because they
            // define the outline. In mode NONE nothing is grayed.
            if (mode != VERTS && !shape.OverlapsPoint(handle->Position()))
                handle->m_SpriteRenderer->m_Color = ui.m_RedTextColor;
            else if (m_EditMode != mode && m_EditMode != NONE)
                handle->m_SpriteRenderer->m_Color = ui.m_CustomShapeDisabledColor;
            else
                handle == GetSelectedHandle(mode) ? handle->Select() : handle->DeSelect();
        }
    };
    color(shape.m_Verts, VERTS);
    color(shape.m_Pins, PINS);
    color(shape.m_Anchors, ANCHORS);
}

void Panel_SandboxEditCustomShapeTools::HighlightMode() const {
    m_EditShapeHighlight->SetActive(m_EditMode == CustomShapeEditMode::VERTS);
    m_EditStaticPinsHighlight->SetActive(m_EditMode == CustomShapeEditMode::PINS);
    m_EditDynamicAnchorsHighlight->SetActive(m_EditMode == CustomShapeEditMode::ANCHORS);
}

void Panel_SandboxEditCustomShapeTools::SetButtonTextForMode(const CustomShape* shape) const {
    using enum CustomShapeEditMode;
    SetShown(*m_DuplicateButtonText, shape);
    SetShown(*m_DeleteButtonText, shape);
    if (!shape) return;
    // The table has no row for NONE, hence the subtraction: PINS is 2 and VERTS is 1, so pins use
    // row 1. NONE would give -1, which Update prevents.
    const EditModeTexts& texts = TextsByMode[static_cast<int>(m_EditMode) - static_cast<int>(VERTS)];
    const bool hasNone =
        (m_EditMode == PINS && shape->m_Pins.empty()) || (m_EditMode == ANCHORS && shape->m_Anchors.empty());
    const bool hasSelection = GetSelectedHandle(m_EditMode);
    m_DuplicateButtonText->SetKey(hasNone ? texts.addFirst : texts.duplicate);
    // The first pin or anchor needs no selected handle, because AddHandle then uses the shape's
    // own position. Deleting always needs one.
    m_DuplicateButton->m_IsInteractable = hasNone || hasSelection;
    m_DeleteButtonText->SetKey(texts.remove);
    m_DeleteButton->m_IsInteractable = hasSelection;
    m_Hint->SetKey(texts.hint);
}

void Panel_SandboxEditCustomShapeTools::OnResetShape(CustomShape& shape) {
    // Ends a drag and hides the corners before the window opens. The next Update returns to VERTS.
    SetEditMode(CustomShapeEditMode::NONE);
    GameUI::m_Instance->m_CustomShapeReset->Open(shape);
}
