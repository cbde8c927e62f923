// The part of Panel_SandboxEditCustomShapeTools that selects, drags, adds and deletes handles.
#include <algorithm>

#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/EnumMemberCount.h"
#include "engine/picking/Collider.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/editor/CoincidentJoints.h"
#include "level/editor/SandboxUndo.h"
#include "level/shapes/CustomShape.h"
#include "physics/math/shapes/PolygonUtil.h"
#include "ui/GameUI.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "view/UtilsPicking.h"
#include "view/audio/InterfaceAudio.h"

using engine::Vector3;

namespace {

// With a second pin, Panel_SandboxEditCustomShape shows its message m_NoMotorMessage.
constexpr size_t MaxShapePins = 2;
constexpr size_t MinShapeVerts = 3;
// Shorter edges can't be split: with both corners in the same position, the outline would be invalid.
constexpr float MinSplitEdgeLength = 0.05f;
// The layers of the handles that can be picked, indexed by CustomShapeEditMode.
constexpr uint32_t HandleMasksByMode[] = {0, Utils::CUSTOM_SHAPE_VERT_LAYER_MASK,
                                          Utils::CUSTOM_SHAPE_PIN_LAYER_MASK,
                                          Utils::CUSTOM_SHAPE_ANCHOR_LAYER_MASK};
// A new edit mode without a mask fails to compile here, instead of reading past the end of the
// table.
static_assert(std::size(HandleMasksByMode) == engine::EnumMemberCount<CustomShapeEditMode>);

// Must follow each change of the corners. m_Dirty makes FinishShape rebuild the mesh and record an
// undo step when the tools close; without it, the old mesh would stay.
void OnOutlineChanged(CustomShape& shape) {
    shape.RecalculatePivot();
    shape.RebuildCollider();
    shape.m_Dirty = true;
}

// Returns null if the shape is full or the edge could not be split. The outline then counts as
// unchanged, and callers must not record an undo step.
CustomShapeVert* InsertVertUnlessFull(CustomShape& shape, const CustomShapeEdge& edge, Vector3 position) {
    if (std::ssize(shape.m_Verts) >= CustomShape::MAX_VERTS) {
        PopUpWarning::Display(Localize::Get("WARN_SHAPE_MAX_VERTS", std::to_string(CustomShape::MAX_VERTS)));
        return nullptr;
    }
    CustomShapeVert* vert = shape.InsertVertOnEdge(edge, position.XY());
    if (vert) OnOutlineChanged(shape);
    return vert;
}

// Adds a corner in the middle of one of the edges at `vert`, if possible the one to the right or down.
CustomShapeVert* DuplicateVert(CustomShape& shape, const CustomShapeHandle& vert) {
    // At the corner itself, both of its edges would be equally near. The point beside it decides:
    // for a corner at (2, 2) it is (2.1, 1.9).
    const CustomShapeEdge* edge = shape.GetNearestEdge(vert.Position() + Vector3(0.1f, -0.1f));
    if (!edge) return nullptr;
    const Vector3 a = edge->m_VertA->Position(), b = edge->m_VertB->Position();
    // An edge from (0, 0) to (4, 0) gets its new corner at (2, 0). An edge of length 0.04 only
    // causes the beep.
    if (Distance(a, b) >= MinSplitEdgeLength) return InsertVertUnlessFull(shape, *edge, (a + b) * 0.5f);
    InterfaceAudio::PlayErrorBeep();
    return nullptr;
}

Vector3 Snap(Vector3 position) {
    return GameInput::IsDown(BindingType::MOVE_OFF_GRID) ? position : GameUI::SnapPosToGrid(position);
}

// Snaps the position of a pin or anchor to the grid, unless that would move it out of the shape.
Vector3 SnapInside(const CustomShape& shape, Vector3 position) {
    const Vector3 snapped = Snap(position);
    // Only a snap that itself leaves the shape is dropped. With an edge at x = 1.9 and a grid of
    // 1, a pin at 1.7 would snap to 2, so it stays at 1.7. A position that is already outside
    // snaps as usual, so handles can be dragged across the outline.
    return shape.OverlapsPoint(position) && !shape.OverlapsPoint(snapped) ? position : snapped;
}

// Whether the outline would cross itself without this corner.
bool OutlineNeedsVert(const CustomShape& shape, const CustomShapeVert* vert) {
    using Kelo::Geometry::PolygonUtil::AreVertsFormingAValidPolygon;
    std::vector<engine::Vector2> outline = shape.GetVerticesInWorldSpace();
    // A level's file may have an invalid outline. Then any corner can be deleted, which may repair it.
    if (!AreVertsFormingAValidPolygon(outline)) return false;
    // The outline has the same order as m_Verts, so the index of the corner there is also its
    // index here. The corner must belong to the shape: if it isn't found, erase would get the end
    // iterator, which is undefined behavior.
    outline.erase(outline.begin() +
                  (std::find(shape.m_Verts.begin(), shape.m_Verts.end(), vert) - shape.m_Verts.begin()));
    return !AreVertsFormingAValidPolygon(outline);
}

}  // namespace

bool Panel_SandboxEditCustomShapeTools::BelongsToEditedShape(const CustomShapeHandle* handle) const {
    const CustomShape* shape = EditedShape();
    // The stored references can outlive an undo or a change of shape, so a handle only counts if
    // it still exists and lies below the shape's object in the scene.
    return shape && handle && !handle->Object().IsDestroyed() && handle->Object().IsBelow(shape->Object());
}

CustomShapeHandle* Panel_SandboxEditCustomShapeTools::GetSelectedHandle(CustomShapeEditMode mode) const {
    CustomShapeHandle* handle = m_SelectedHandles[static_cast<size_t>(mode)];
    return BelongsToEditedShape(handle) ? handle : nullptr;
}

void Panel_SandboxEditCustomShapeTools::SelectHandle(CustomShapeHandle* handle) {
    engine::Ref<CustomShapeHandle>& selected = m_SelectedHandles[static_cast<size_t>(m_EditMode)];
    if (selected) selected->DeSelect();
    selected = handle;
    // Without this, the tracker could bring the old selection back in the next
    // UpdateSelectedHandles. A new handle needs no such step, because FindSelected receives it
    // there.
    if (!handle) m_SelectionTrackers[static_cast<size_t>(m_EditMode)] = {};
}

// Undo may have created new handles.
void Panel_SandboxEditCustomShapeTools::UpdateSelectedHandles(const CustomShape& shape) {
    // Updates all three modes and not just the current one, since each keeps its selection while
    // another is edited.
    const auto update = [this](CustomShapeEditMode mode, const auto& handles) {
        const auto index = static_cast<size_t>(mode);
        m_SelectedHandles[index] =
            m_SelectionTrackers[index].FindSelected(handles, m_SelectedHandles[index].Get());
    };
    update(CustomShapeEditMode::VERTS, shape.m_Verts);
    update(CustomShapeEditMode::PINS, shape.m_Pins);
    update(CustomShapeEditMode::ANCHORS, shape.m_Anchors);
}

CustomShapeHandle* Panel_SandboxEditCustomShapeTools::GetHandleUnderPos(CustomShapeEditMode mode,
                                                                        engine::Vector2 screenPos) const {
    const auto handleOf = [](const engine::Collider& collider) {
        return collider.Object().GetInParents<CustomShapeHandle>();
    };
    // Foreign handles are refused during the search, not afterwards, so that a handle of another
    // shape in front can't block one of this shape.
    const engine::Collider* hit = Utils::GetClosestRaycastHit(
        screenPos, HandleMasksByMode[static_cast<size_t>(mode)],
        [&](const engine::Collider& collider) { return BelongsToEditedShape(handleOf(collider)); });
    return hit ? handleOf(*hit) : nullptr;
}

// Nothing calls this at present.
bool Panel_SandboxEditCustomShapeTools::IsMouseOverShape(const CustomShape& shape,
                                                         engine::Vector2 screenPos) {
    return shape.OverlapsPoint(Utils::GetWorldPointFromScreenPos(screenPos));
}

void Panel_SandboxEditCustomShapeTools::ProcessPointer(CustomShape& shape) {
    if (HandleDrag::HasPressBegun()) {
        CustomShapeHandle* picked = GetHandleUnderPos(m_EditMode, GameInput::GetMousePosition());
        // A press beside all handles passes null, which clears the selection of the current mode
        // and starts no drag.
        SelectHandle(picked);
        if (picked) {
            InterfaceAudio::Play("ui_build_select");
            m_Drag.Start(picked->Position());
        }
    }
    if (!m_Drag.IsActive()) return;
    CustomShapeHandle* handle = GetSelectedHandle(m_EditMode);
    if (!handle) return m_Drag.Stop();  // undo has removed the handle
    if (m_Drag.PointerHasMoved()) {
        const Vector3 before = handle->Position();
        // A corner may go anywhere on the grid, as it shapes the outline itself, and MoveVert
        // checks the result. Pins and anchors should rather stay inside.
        const Vector3 target = IsMovingVert() ? Snap(m_Drag.Target()) : SnapInside(shape, m_Drag.Target());
        IsMovingVert() ? MoveVert(shape, *handle, target) : handle->GetTransform().SetPosition(target);
        // SetPosition has also replaced the pin's depth, so it has to be brought to the front
        // again.
        if (IsMovingPin()) shape.MovePinsToFrontOfMesh();
        // CanResolve takes no position and judges the joints as they are now, so the anchor moves
        // first and goes back if the test fails. The edges are updated after that, from the final
        // position.
        if (IsMovingAnchor() && !CoincidentJoints::CanResolve()) handle->GetTransform().SetPosition(before);
        if (IsMovingAnchor()) BridgeEdges::UpdateTransforms();
    }
    if (HandleDrag::HasPressEnded()) FinalizeDrag();
}

void Panel_SandboxEditCustomShapeTools::FinalizeDrag() {
    // A click without movement only selects, so it records nothing. The bridge is updated before
    // the snapshot, so that one undo step covers both. Stop comes last, because IsMovingAnchor is
    // false once the drag has ended.
    if (m_Drag.IsActive() && m_Drag.PointerHasMoved() && EditedShape()) {
        if (IsMovingAnchor()) EditedShape()->m_SandboxItem->FinalizeMovement();  // updates the bridge
        SandboxUndo::SnapShotIfChanged();
    }
    m_Drag.Stop();
}

// If the new outline would be invalid, the corner stays at its last valid position.
void Panel_SandboxEditCustomShapeTools::MoveVert(CustomShape& shape, CustomShapeHandle& vert,
                                                 Vector3 target) {
    // With the pointer moving inside one grid cell, the target often stays the same. This saves
    // the checks and a rebuild of the collider.
    if (target == vert.Position()) return;
    // All checks run on a copy of the outline, so a refused move leaves the shape untouched. The
    // other corners must be at least 0.25 away: with one at (1, 1), a target of (1.2, 1) is
    // refused, while (1.5, 1) goes on to the test of the whole outline.
    std::vector<engine::Vector2> outline = shape.GetVerticesInWorldSpace();
    for (size_t i = 0; i < outline.size(); i++) {
        if (shape.m_Verts[i].Get() == &vert)
            outline[i] = target.XY();
        else if (Distance(outline[i], target.XY()) < VERT_MIN_DISTANCE)
            return;
    }
    if (!Kelo::Geometry::PolygonUtil::AreVertsFormingAValidPolygon(outline)) return;
    vert.GetTransform().SetPosition(target);
    OnOutlineChanged(shape);
}

void Panel_SandboxEditCustomShapeTools::OnDuplicateButton(CustomShape& shape) {
    CustomShapeHandle* added = AddHandle(shape);
    // A failed attempt keeps the old selection and records no undo step.
    if (!added) return;
    shape.MovePinsToFrontOfMesh();  // sets a new pin's depth before undo records it
    SandboxUndo::SnapShotIfChanged();
    SelectHandle(added);
}

CustomShapeHandle* Panel_SandboxEditCustomShapeTools::AddHandle(CustomShape& shape) const {
    const CustomShapeHandle* selected = GetSelectedHandle(m_EditMode);
    // Half a unit to the right of the selected handle, so that the new one doesn't cover it.
    // Corners don't use this position, since DuplicateVert finds its own.
    Vector3 pos = selected ? selected->Position() + Vector3(0.5f, 0.0f) : shape.GetTransform().Position();
    switch (m_EditMode) {
        case CustomShapeEditMode::VERTS:
            return selected ? DuplicateVert(shape, *selected) : nullptr;
        case CustomShapeEditMode::PINS:
            if (shape.m_Pins.size() < MaxShapePins) return shape.AddPin(pos);
            PopUpWarning::Display(Localize::Get("WARN_STATIC_PINS_MAX"));
            return nullptr;
        case CustomShapeEditMode::ANCHORS:
            // Anchors must not coincide with existing ones, so this steps to the right until a
            // place is free: from x = 3, with anchors at 3 and 3.5, the new one lands at 4.
            while (BridgeJoints::AnchorOverlapsPosition(pos, nullptr, BridgeJoints::COINCIDENT_DISTANCE))
                pos.x += 0.5f;
            return shape.AddAnchor(pos);
        default:
            return nullptr;
    }
}

// Nothing calls this at present.
CustomShapeVert* Panel_SandboxEditCustomShapeTools::CreateVert() {
    return engine::SceneObject::Copy(*Prefabs::Instance().m_CustomShapeVert).Get<CustomShapeVert>();
}

// Nothing calls this at present. Players add corners with the button, see OnDuplicateButton.
void Panel_SandboxEditCustomShapeTools::TryAddVert(Vector3 position) {
    CustomShape* shape = Selected();
    const CustomShapeEdge* edge = shape ? shape->GetNearestEdge(position) : nullptr;
    // A position without a nearest edge, or a full shape, leaves the undo history as it is.
    if (edge && InsertVertUnlessFull(*shape, *edge, position)) SandboxUndo::SnapShotIfChanged();
}

void Panel_SandboxEditCustomShapeTools::OnDeleteButton(CustomShape& shape) {
    CustomShapeHandle* handle = GetSelectedHandle(m_EditMode);
    if (!handle) return;
    if (auto* vert = dynamic_cast<CustomShapeVert*>(handle)) {
        // A triangle silently keeps its corners. The beep is for larger outlines that would cross
        // themselves without this corner.
        if (shape.m_Verts.size() <= MinShapeVerts) return;
        if (OutlineNeedsVert(shape, vert)) return InterfaceAudio::PlayErrorBeep();
        shape.DestroyVert(vert);
        OnOutlineChanged(shape);
    }
    m_SelectionTrackers[static_cast<size_t>(m_EditMode)].OnDelete();
    // For an anchor the first cast gives null, and for a pin the second does, so both functions
    // have to accept null.
    shape.DestroyPin(dynamic_cast<CustomShapePin*>(handle));
    shape.DestroyAnchor(dynamic_cast<CustomShapeAnchor*>(handle));
    SandboxUndo::SnapShotIfChanged();
}
