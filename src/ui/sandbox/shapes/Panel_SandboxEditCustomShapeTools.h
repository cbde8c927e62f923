#pragma once

#include <array>

#include "ui/sandbox/edit/SandboxEditPanel.h"
#include "ui/sandbox/shapes/HandleDrag.h"

namespace engine {
class Label;
}
class CustomShape;
class CustomShapeHandle;
class CustomShapeVert;

enum class CustomShapeEditMode { NONE, VERTS, PINS, ANCHORS };

// Replaces Panel_SandboxEditCustomShape while the player drags the corners, pins or anchors of the shape in
// the level. Each move updates the collider, but the mesh is only rebuilt when the tools close.
class Panel_SandboxEditCustomShapeTools : public SandboxEditPanelOf<CustomShape> {
    FIELDS(Panel_SandboxEditCustomShapeTools)
    static constexpr float VERT_MIN_DISTANCE = 0.25f;

    engine::Ref<engine::Button> m_EditShape, m_EditStaticPins, m_EditDynamicAnchors;
    engine::Ref<engine::SceneObject> m_EditShapeHighlight, m_EditStaticPinsHighlight,
        m_EditDynamicAnchorsHighlight;
    engine::Ref<engine::Button> m_ResetShape, m_ButtonBack, m_DuplicateButton, m_DeleteButton;
    engine::Ref<engine::Label> m_DuplicateButtonText, m_DeleteButtonText, m_Hint;

    void SetEditMode(CustomShapeEditMode mode);
    void ExitCustomShapeEditToolsMode();
    bool IsMovingVert() const { return IsMoving(CustomShapeEditMode::VERTS); }
    bool IsMovingPin() const { return IsMoving(CustomShapeEditMode::PINS); }
    bool IsMovingAnchor() const { return IsMoving(CustomShapeEditMode::ANCHORS); }

    // Each mode has its own selected handle. GetSelectedHandle and GetHandleUnderPos only return handles of
    // the edited shape.
    CustomShapeHandle* GetSelectedHandle(CustomShapeEditMode mode) const;
    CustomShapeHandle* GetHandleUnderPos(CustomShapeEditMode mode, engine::Vector2 screenPos) const;
    static bool IsMouseOverShape(const CustomShape& shape, engine::Vector2 screenPos);
    void TryAddVert(engine::Vector3 position);  // splits the nearest edge
    static CustomShapeVert* CreateVert();       // the new corner doesn't belong to a shape yet
    static void HidePins();
    static void HideAnchors();
    void OnEnablePins() {
        if (IsMovingPin()) m_Drag.Stop();
    }
    void OnEnableAnchors() {
        if (IsMovingAnchor()) m_Drag.Stop();
    }
    void OnDisableAnchors() const;

    void Created() override;
    void Enabled() override;
    void Update() override;
    void Disabled() override;

  private:
    bool IsMoving(CustomShapeEditMode mode) const { return m_Drag.IsActive() && m_EditMode == mode; }
    CustomShape* EditedShape() const;
    bool BelongsToEditedShape(const CustomShapeHandle* handle) const;
    void ShowHandles(CustomShape& shape) const;
    void ColorHandles(const CustomShape& shape) const;
    void HighlightMode() const;
    void SetButtonTextForMode(const CustomShape* shape) const;
    void OnResetShape(CustomShape& shape);
    static void FinishShape(CustomShape& shape);

    // Selecting and editing handles. Implemented in Panel_SandboxEditCustomShapeToolsHandles.cpp.
    void ProcessPointer(CustomShape& shape);
    void SelectHandle(CustomShapeHandle* handle);
    void UpdateSelectedHandles(const CustomShape& shape);
    void FinalizeDrag();
    void MoveVert(CustomShape& shape, CustomShapeHandle& vert, engine::Vector3 target);
    void OnDuplicateButton(CustomShape& shape);
    void OnDeleteButton(CustomShape& shape);
    CustomShapeHandle* AddHandle(CustomShape& shape) const;

    CustomShapeEditMode m_EditMode = CustomShapeEditMode::NONE;
    // Both are indexed by CustomShapeEditMode.
    std::array<engine::Ref<CustomShapeHandle>, 4> m_SelectedHandles;
    std::array<SelectedHandleTracker, 4> m_SelectionTrackers;
    HandleDrag m_Drag;
};
