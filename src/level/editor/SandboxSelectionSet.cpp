/*
 * Maintains the list of selected items, gives typed access to a single selected object, and
 * deletes the selection. Clicks and rectangles go through SelectItem or SelectItemInverted, so an
 * item can't get into m_Items twice. The typed getters build on GetSelectedItem and therefore
 * yield null for an empty or multiple selection. Delete hands each object to the manager of its
 * kind, then clears the selection and asks SandboxUndo for a step.
 */
#include "level/editor/SandboxSelectionSet.h"

#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxUndo.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlock.h"
#include "ui/GameUI.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "view/GameUIBase.h"

namespace {

// Demands both the given item type and the component Kind. GetSelected, in contrast, looks at the
// component alone, whatever the type of the item.
template <class Kind>
Kind* SelectedOfType(SandboxItemType type) {
    const SandboxItem* item = SandboxSelectionSet::GetSelectedItem();
    return item && item->m_Type == type ? item->Object().Get<Kind>() : nullptr;
}

// Destroys an object of any kind except anchors. Delete destroys all anchors in a single call.
void DestroyThroughManager(const SandboxItem& item) {
    const engine::SceneObject& object = item.Object();
    // The terrain at the two ends, the bookends, is skipped here and so stays in the level.
    if (auto* terrain = object.Get<TerrainIsland>(); terrain && !terrain->IsBookend())
        TerrainIslands::DestroyTerrain(*terrain);
    if (auto* vehicle = object.Get<Vehicle>()) Vehicles::DestroyVehicle(*vehicle);
    if (auto* vehicle = object.Get<ZedAxisVehicle>()) ZedAxisVehicles::DestroyVehicle(*vehicle);
    if (auto* checkpoint = object.Get<Checkpoint>()) Checkpoints::DestroyCheckpoint(*checkpoint);
    if (auto* phase = object.Get<HydraulicsPhase>()) HydraulicsPhases::DestroyPhase(*phase);
    if (auto* shape = object.Get<CustomShape>()) CustomShapes::DestroyCustomShape(shape);
    // From here on the managers are called without a test, so they receive null for objects of
    // another kind.
    Platforms::DestroyPlatform(object.Get<Platform>());
    Ramps::DestroyRamp(object.Get<Ramp>());
    FlyingObjects::DestroyFlyingObject(object.Get<FlyingObject>());
    Rocks::DestroyRock(object.Get<Rock>());
    SupportPillars::DestroySupportPillar(object.Get<SupportPillar>());
    Pillars::DestroyPillar(object.Get<Pillar>());
}

}  // namespace

bool SandboxSelectionSet::IsSelected(const SandboxItem* item) {
    // Compares pointers, so it asks for this very item, not for an equal one. Null never counts as
    // selected.
    return item && std::find(m_Items.begin(), m_Items.end(), item) != m_Items.end();
}

void SandboxSelectionSet::SelectItem(SandboxItem* item) {
    // Appending keeps the order of selection. Null and items that are already selected change
    // nothing.
    if (item && !IsSelected(item)) m_Items.emplace_back(item);
}

void SandboxSelectionSet::SelectItem(SandboxItem* item, bool invert) {
    invert ? SelectItemInverted(item) : SelectItem(item);
}

// Toggles the item. Null counts as unselected and ends up in SelectItem, which ignores it.
void SandboxSelectionSet::SelectItemInverted(SandboxItem* item) {
    IsSelected(item) ? DeSelectItem(item) : SelectItem(item);
}

// Items outside the rectangle keep their state. For example, with A selected and A and B inside,
// the result is A and B without `invert`, but B alone with it.
void SandboxSelectionSet::SelectAllInRect(const engine::Rect& rect, bool invert) {
    for (SandboxItem* item : SandboxItems::m_Items)
        if (item->OverlapsRect(rect)) SelectItem(item, invert);
    // Runs once after the loop, when the selection is complete, and also if the rectangle was
    // empty.
    GameUI::m_Instance->m_SandboxMenu->MaybeActivateEditSubmenu();
}

void SandboxSelectionSet::DeSelectItem(const SandboxItem* item) {
    // Does nothing if the item isn't selected.
    std::erase(m_Items, item);
}

void SandboxSelectionSet::ForceSelection(SandboxItem* pendingSelection) {
    // Null leaves the present selection alone instead of clearing it.
    if (!pendingSelection) return;
    CancelSelection();
    SelectItem(pendingSelection);
}

void SandboxSelectionSet::CancelSelection() {
    m_Items.clear();
    // Without items there is nothing to drag, so the selection stops following the pointer, too.
    m_SelectionFollowsMouse = false;
}

engine::SceneObject* SandboxSelectionSet::GetSelectedGameObject() {
    const SandboxItem* item = GetSelectedItem();
    return item ? &item->Object() : nullptr;
}

BridgeJoint* SandboxSelectionSet::GetSelectedAnchor() {
    return SelectedOfType<BridgeJoint>(SandboxItemType::ANCHOR);
}

HydraulicsPhase* SandboxSelectionSet::GetSelectedHydraulicsPhase() {
    return SelectedOfType<HydraulicsPhase>(SandboxItemType::HYDRAULICS_PHASE);
}

VehicleRestartPhase* SandboxSelectionSet::GetSelectedVehicleRestartPhase() {
    return SelectedOfType<VehicleRestartPhase>(SandboxItemType::VEHICLE_RESTART_PHASE);
}

Platform* SandboxSelectionSet::GetSelectedPlatform() {
    return SelectedOfType<Platform>(SandboxItemType::PLATFORM);
}

Ramp* SandboxSelectionSet::GetSelectedRamp() {
    return SelectedOfType<Ramp>(SandboxItemType::RAMP);
}

TerrainIsland* SandboxSelectionSet::GetSelectedTerrain() {
    return SelectedOfType<TerrainIsland>(SandboxItemType::TERRAIN);
}

Vehicle* SandboxSelectionSet::GetSelectedVehicle() {
    return GetSelected<Vehicle>();
}

VehicleStopTrigger* SandboxSelectionSet::GetSelectedVehicleStopTrigger() {
    return GetSelected<VehicleStopTrigger>();
}

WaterBlock* SandboxSelectionSet::GetSelectedWaterBlock() {
    return GetSelected<WaterBlock>();
}

Checkpoint* SandboxSelectionSet::GetSelectedCheckpoint() {
    return GetSelected<Checkpoint>();
}

ZedAxisVehicle* SandboxSelectionSet::GetSelectedZedAxisVehicle() {
    return GetSelected<ZedAxisVehicle>();
}

CustomShape* SandboxSelectionSet::GetSelectedCustomShape() {
    return GetSelected<CustomShape>();
}

FlyingObject* SandboxSelectionSet::GetSelectedFlyingObject() {
    return GetSelected<FlyingObject>();
}

Rock* SandboxSelectionSet::GetSelectedRock() {
    return GetSelected<Rock>();
}

Pillar* SandboxSelectionSet::GetSelectedPillar() {
    return GetSelected<Pillar>();
}

SupportPillar* SandboxSelectionSet::GetSelectedSupportPillar() {
    return GetSelected<SupportPillar>();
}

// Nothing calls this at present.
engine::Vector2 SandboxSelectionSet::CalculateSelectSetCenter() {
    // Averages the positions: items at (0, 0) and (4, 2) give (2, 1). While the grid is shown, the
    // result is moved onto it.
    engine::Vector2 sum;
    for (const SandboxItem* item : m_Items) sum += item->GetTransform().Position().XY();
    const engine::Vector2 center = sum / static_cast<float>(m_Items.size());
    return GameUIBase::m_Grid->IsActiveInTree() ? GameUIBase::SnapPosToGrid(center).XY() : center;
}

void SandboxSelectionSet::Delete() {
    using enum SandboxItemType;
    std::vector<BridgeJoint*> anchors;
    bool hadLabel = false;
    // Loops over a copy, so destroying an object may change m_Items without upsetting the loop.
    for (const SandboxItem* item : std::vector(m_Items)) {
        // Deleting a vehicle also deletes its checkpoints, which may be selected, too.
        if (!item || !item->Object().IsActive()) continue;
        // Noted before the object is destroyed, because its type is needed for the decision after
        // the loop.
        hadLabel |=
            item->m_Type == VEHICLE || item->m_Type == VEHICLE_STOP_TRIGGER || item->m_Type == CHECKPOINT;
        // The handle of a custom shape's anchor is removed by the shape that owns it. It must not
        // get into `anchors` as well, hence the else.
        if (auto* handle = item->Object().GetInParents<CustomShapeAnchor>())
            handle->Object().GetInParents<CustomShape>()->DestroyAnchor(handle);
        else if (auto* anchor = item->Object().Get<BridgeJoint>())
            anchors.push_back(anchor);
        // Reached by anchors, too. DestroyThroughManager has no case for BridgeJoint, so they
        // survive until DestroyAnchors.
        DestroyThroughManager(*item);
    }
    // Has to wait until all objects are gone, so that the remaining labels can use the space.
    if (hadLabel) SandboxItems::ResolveOverlappingFloatingText();
    BridgeJoints::DestroyAnchors(anchors);
    // Comes before the snapshot, because the new SandboxUndoState asks for the selected item. If
    // nothing could be deleted, the comparison in SnapShotIfChanged finds no difference and no
    // step is made.
    CancelSelection();
    SandboxUndo::SnapShotIfChanged();
}
