/*
 * Turns the pointer's presses, moves and releases into selecting, dragging and panning.
 * UpdateManual drives it once per call: it forgets destroyed objects, handles the press and then
 * the release, moves the dragged icon and finally matches the selected icon to the editor's
 * selection. The state is static and shared by the methods, and its references have to pass
 * ClearDestroyedReferences before use. A press on an icon starts a drag at once; OnRelease decides
 * whether it was just a click.
 */
#include "ui/sandbox/events/EventEditor.h"

#include <algorithm>
#include <utility>

#include "engine/platform/Fingers.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Interface.h"
#include "input/GameInput.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/vehicles/Vehicle.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_CollapseBar.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "ui/sandbox/events/Panel_EventObjects.h"
#include "ui/sandbox/events/Panel_EventStages.h"

namespace {

// Null for an empty unit and for one without a source object.
SandboxItem* ItemOfUnit(const EventUnit& unit) {
    return !unit.IsEmpty() && unit.m_SourceObject ? unit.m_SourceObject->Get<SandboxItem>() : nullptr;
}

bool IsSelectedVehicle(const EventUnit& unit) {
    return (unit.GetVehicle() || unit.GetZedAxisVehicle()) &&
           unit.m_SourceObject == SandboxSelectionSet::GetSelectedGameObject();
}

// Looks at the direct parent of each hit, neither at the hit itself nor further up. The first
// match in the order of the hits wins.
template <class Part>
Part* FirstParentAmong(const std::vector<engine::SceneObject*>& hits) {
    for (const engine::SceneObject* hit : hits)
        if (Part* part = hit->Parent() ? hit->Parent()->Get<Part>() : nullptr) return part;
    return nullptr;
}

}  // namespace

Panel_EventEditor& EventEditor::Panel() {
    return *GameUI::m_Instance->m_EventEditor;
}

engine::Vector2 EventEditor::ScreenPositionOf(const engine::Component& widget) {
    return widget.Object().Get<engine::Element>()->LocalToPixels({});
}

void EventEditor::MoveOnScreen(const engine::Component& widget, engine::Vector2 pixels) {
    widget.Object().Get<engine::Element>()->Place();
    // Keeps the depth and changes just x and y.
    widget.GetTransform().SetPosition({pixels, widget.GetTransform().Position().z});
}

void EventEditor::Init() {
    EventTimelines::CreateTimeline();
}

void EventEditor::Clear() {
    // The timelines are cleared even if there is no interface.
    if (GameUI::m_Instance) Panel().m_CollapsePanel->Collapse();
    EventTimelines::Clear();
}

// Cancels a drag, because the player may start the run with a key while dragging.
void EventEditor::ExitSandbox() {
    // Must come first, so that CancelDrag doesn't work on a destroyed icon.
    ClearDestroyedReferences();
    CancelDrag();
}

void EventEditor::UpdateManual() {
    ClearDestroyedReferences();
    if (GameUI::m_Instance->m_LevelInfoLite->IsActiveAndEnabled()) {
        // While the level info is open, panning ends, a dragged icon is dropped, and presses don't
        // reach the event editor.
        m_AllowedToPan = false;
        if (FinalizeDrag()) SandboxUndo::SnapShotIfChanged();
        return;
    }
    Pan();
    // The press is handled before the release, so a click that begins and ends within one frame
    // still works.
    if (GameInput::GetMouseButtonDown(0)) OnPress();
    // GameInput would miss the release while Control is held, because the left button then counts as the
    // right one.
    if (engine::Input::MouseWentUp(0)) OnRelease();
    Panel().UpdateManual();
    if (m_MovingIcon) FollowPointer(*m_MovingIcon);
    UpdatePendingStage();
    HighlightStageUnderPointer();
    DeSelectIconOfUnselectedObject();
}

// Objects that were destroyed in this frame, such as by undo, exist until its end.
void EventEditor::ClearDestroyedReferences() {
    const auto clearIfDestroyed = [](auto& part) {
        if (part && part->Object().IsDestroyed()) part = nullptr;
    };
    // Has to be read before the references are cleared, or the loss of the dragged icon would go
    // unnoticed below.
    const bool wasMoving = IsIconMoving();
    clearIfDestroyed(m_MovingIcon);
    clearIfDestroyed(m_SelectedUnit);
    clearIfDestroyed(m_PendingStage);
    // The pending stage belongs to the drag, so its reference goes with the icon.
    if (wasMoving && !m_MovingIcon) m_PendingStage = nullptr;
}

void EventEditor::CreatePendingStage(engine::SceneObject& source, EventUnitType type) {
    // Without a timeline there is nowhere to put a stage, and no icon is created.
    if (EventTimelines::m_Timelines.empty()) return;
    m_PendingStage = EventTimelines::m_Timelines.front()->AddStage();
    if (!m_PendingStage) return;
    m_PendingStage->AddUnit(source, type);
    m_PendingStage->UpdateManual();
}

void EventEditor::DestroyPendingStage() {
    if (!m_PendingStage) return;
    // The units go first, then the timeline's entry, then the object itself. Both references are
    // reset at the end, so IsIconMoving returns false afterwards.
    m_PendingStage->Clear();
    EventTimelines::RemoveStage(*m_PendingStage);
    m_PendingStage->Object().Destroy();
    m_PendingStage = nullptr;
    m_MovingIcon = nullptr;
}

// An object may have several icons. The loop ends because a destroyed unit is no longer found,
// which DestroyUnit has to ensure.
void EventEditor::RemoveUnit(engine::SceneObject& source) {
    while (EventUnit* unit = EventTimelines::GetUnitMatchingGameObject(source))
        unit->m_ParentStage->DestroyUnit(*unit);
    // One of the destroyed units may have been the selected or the dragged one.
    ClearDestroyedReferences();
}

void EventEditor::Pan() {
    // A press on an icon above the canvas also allows panning, so a drag has to be ruled out here.
    if (m_MovingIcon || !m_AllowedToPan) return;
    if (GameInput::IsDownRaw(BindingType::DRAW_BUILD_PAN) ||
        GameInput::IsDownRaw(BindingType::PAN_WITH_MOUSE))
        MoveOnScreen(*Panel().m_RootCanvasRectTransform, GameInput::GetMousePosition() - m_PanOffset);
}

void EventEditor::OnPress() {
    const engine::Vector2 pointer = GameInput::GetMousePosition();
    if (PointerOverEventCanvas()) {
        // The distance from the canvas to the pointer, which Pan subtracts again. With the canvas
        // at (420, 260) and a press at (500, 300) it is (80, 40); moving the pointer to (530, 300)
        // puts the canvas at (450, 260).
        m_PanOffset = pointer - ScreenPositionOf(*Panel().m_RootCanvasRectTransform);
        m_AllowedToPan = true;
    }
    // An icon that is already being dragged isn't replaced. The offset points from the pointer to
    // the icon, the reverse of m_PanOffset.
    if (EventUnit* icon = GetIconUnderPointer(); icon && !m_MovingIcon)
        StartMovingIcon(*icon, ScreenPositionOf(*icon) - pointer);
}

void EventEditor::OnRelease() {
    // Cleared ahead of the returns below, so that every release ends panning.
    const bool wasPressedOnCanvas = std::exchange(m_AllowedToPan, false);
    if (engine::Input::IsPinch()) {  // a pinch only zooms
        if (m_MovingIcon) ClearMovingIcon();
        return;
    }
    if (!m_MovingIcon) {
        // Only a click beside the icons cancels the selection, not one on the editor's bar or zoom buttons.
        if (wasPressedOnCanvas && PointerOverEventEditor() && !GetIconUnderPointer()) SelectIcon(nullptr);
        return;
    }
    // An icon that hasn't moved and is still under the pointer was clicked. The drag that OnPress
    // began must be ended all the same, which FinalizeDrag does; it returns false if the stage is
    // unchanged, so a click adds no undo step.
    if (!IconMovedFromStartPos(*m_MovingIcon) && GetIconUnderPointer() == m_MovingIcon)
        SelectIconAndItsObject(*m_MovingIcon);
    if (FinalizeDrag()) SandboxUndo::SnapShotIfChanged();
}

// Null just removes the selection.
void EventEditor::SelectIcon(EventUnit* unit) {
    if (m_SelectedUnit && m_SelectedUnit != unit) {
        m_SelectedUnit->DeSelect();
        // Leaving a vehicle's icon also deselects the vehicle in the level. Other kinds of objects
        // stay selected.
        if (IsSelectedVehicle(*m_SelectedUnit)) SandboxSelectionSet::CancelSelection();
    }
    m_SelectedUnit = unit;
    if (unit) unit->Select();
}

void EventEditor::SelectIconAndItsObject(EventUnit& unit) {
    SelectIcon(&unit);
    SandboxItem* item = ItemOfUnit(unit);
    if (!item) return;
    // Clears the selection first, so that the icon's object is the only one selected.
    SandboxSelectionSet::CancelSelection();
    SandboxSelectionSet::SelectItem(item);
    GameUI::m_Instance->m_SandboxMenu->MaybeActivateEditSubmenu();
}

void EventEditor::SelectIconMatchingGameObject(const engine::SceneObject& source) {
    // Needed here because callers such as VehicleTypeList::Replace come right after discarding an
    // object, outside UpdateManual.
    ClearDestroyedReferences();
    if (m_SelectedUnit && m_SelectedUnit->m_SourceObject == &source) return;
    if (m_SelectedUnit) m_SelectedUnit->DeSelect();
    if (EventUnit* unit = EventTimelines::GetUnitMatchingGameObject(source)) SelectIcon(unit);
}

// Follows changes of selection made elsewhere, such as in the level. Icons without a source object
// are left alone.
void EventEditor::DeSelectIconOfUnselectedObject() {
    if (!m_SelectedUnit || !m_SelectedUnit->m_SourceObject) return;
    if (!SandboxSelectionSet::IsSelected(ItemOfUnit(*m_SelectedUnit))) SelectIcon(nullptr);
}

bool EventEditor::SelectedUnitIsVehicleWithCheckpoint(const Checkpoint* checkpoint) {
    const Vehicle* vehicle = m_SelectedUnit ? m_SelectedUnit->GetVehicle() : nullptr;
    return vehicle &&
           std::count(vehicle->m_Checkpoints.begin(), vehicle->m_Checkpoints.end(), checkpoint) > 0;
}

bool EventEditor::CanPlaceUnitOnTimeline(const EventUnit* unit, const EventTimeline* timeline) {
    if (!unit || !timeline || unit->IsEmpty()) return false;
    const Vehicle* vehicle = unit->GetVehicle();
    // The vehicle would have to run before it could reach the checkpoint that starts it. If its
    // checkpoint starts timeline B, both B and the children of B are refused. Units other than
    // land vehicles pass.
    return !vehicle || std::ranges::none_of(vehicle->m_Checkpoints, [&](const Checkpoint* checkpoint) {
        const EventTimeline* started =
            checkpoint && checkpoint->m_TriggerTimeline ? checkpoint->m_Timeline.Get() : nullptr;
        return started && (started == timeline || started->HasChild(*timeline));
    });
}

bool EventEditor::CanPlaceUnitOnStage(const EventUnit* unit, const EventStage* stage) {
    if (!unit || !stage) return false;
    // The phase's own stage is allowed, since the phase found there is the unit itself. Otherwise
    // it couldn't be dropped back where it came from.
    return !unit->GetHydraulicsPhase() || unit->m_ParentStage == stage || !stage->ContainsHydraulicsPhase();
}

bool EventEditor::IsMovingCollapseBar() {
    return Panel().m_CollapseBar->IsMoving();
}

bool EventEditor::PointerOverEventStages() {
    return PointerOverEventCanvas();
}

bool EventEditor::PointerOverEventObjects() {
    return GameUI::PointerOver(Panel_EventObjects::StaticType());
}

bool EventEditor::PointerOverEventEditor() {
    return !HitsAtPointer().empty();
}

// Accepts a hit at any depth, so the canvas also counts while an icon lies on top of it.
bool EventEditor::PointerOverEventCanvas() {
    return std::ranges::any_of(HitsAtPointer(), [](const engine::SceneObject* hit) {
        return hit->Get<Panel_EventStages>() != nullptr;
    });
}

// Returns nothing if a window covers the event editor at the pointer. Otherwise a press on that window would
// drag the icon behind it.
const std::vector<engine::SceneObject*>& EventEditor::HitsAtPointer() {
    // Each call refills the same vector, so the returned reference shows the latest hits and must
    // not be kept across another call.
    engine::HitTest(GameInput::GetMousePosition(), nullptr, m_RaycastResults);
    // The front hit is the topmost one, and it alone decides whether the editor is covered.
    if (!m_RaycastResults.empty() && !m_RaycastResults.front()->GetInParents<Panel_EventEditor>())
        m_RaycastResults.clear();
    return m_RaycastResults;
}

EventUnit* EventEditor::GetIconUnderPointer() {
    return FirstParentAmong<EventUnit>(HitsAtPointer());
}

EventStage* EventEditor::GetStageUnderPointer() {
    return FirstParentAmong<EventStage>(HitsAtPointer());
}
