#include <algorithm>
#include <functional>
#include <iterator>
#include <type_traits>

#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "game/GameStateSandbox.h"
#include "level/Sandbox.h"
#include "level/SandboxItems.h"
#include "level/SandboxSettings.h"
#include "level/WorldBounds.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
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
#include "level/themes/Theme.h"
#include "level/themes/ThemeStubs.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleRestartPhase.h"
#include "sim/checkpoints/VehicleRestartPhases.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/events/EventTimelines.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "view/ScreenMessage.h"

// The part of SandboxUndo that makes the live level match a snapshot. Objects that are in both keep living
// and only take over their record.

namespace {

template <class Kind>
SandboxItem& ItemOf(const Kind& object) {
    return *object.Object().template Get<SandboxItem>();
}

// Sorts `objects` like `records`. Undo appends the objects that it creates to the end of their list, but the
// order matters for saving and for the physics. Objects without a record keep their places in the list.
template <class Kind, class Records, class IdOfRecord, class IdOfObject>
void OrderLikeRecords(std::vector<Kind*>& objects, const Records& records, IdOfRecord idOfRecord,
                      IdOfObject idOfObject) {
    std::vector<Kind*> ordered;
    for (const auto& record : records)
        for (Kind* object : objects)
            if (object->Object().IsActive() && idOfObject(*object) == std::invoke(idOfRecord, record) &&
                !std::ranges::count(ordered, object))
                ordered.push_back(object);
    size_t next = 0;
    for (Kind*& object : objects)
        if (std::ranges::count(ordered, object)) object = ordered[next++];
}

// Makes all objects of one kind match `records`, by their undo ids. Objects without a record are destroyed,
// the others are updated, and a new object is created for each record that is left over.
template <class Kind, class Proxy, class Destroy, class Update, class Create>
void ApplyKind(std::vector<Kind*>& objects, const std::vector<Proxy>& records, Destroy destroy, Update update,
               Create create) {
    const std::vector<Kind*> live = objects;
    for (size_t i = live.size(); i-- > 0;) {
        Kind* object = live[i];
        if (!object->Object().IsActive()) continue;
        if (std::ranges::find(records, ItemOf(*object).m_UndoGuid, &Proxy::m_UndoGuid) != records.end())
            continue;
        if constexpr (std::is_invocable_v<Destroy, Kind*>)
            destroy(object);
        else
            destroy(*object);
    }
    for (const Proxy& record : records) {
        if (const SandboxItem* item = SandboxItems::FindByGuid(record.m_UndoGuid)) {
            if constexpr (requires { record.m_Pos; }) item->GetTransform().SetPosition(record.m_Pos);
            if constexpr (requires { record.m_Rot; }) item->GetTransform().SetRotation(record.m_Rot);
            update(*item->Object().Get<Kind>(), record);
        } else if (const Kind* object = create(record)) {
            ItemOf(*object).m_UndoGuid = record.m_UndoGuid;
        }
    }
    OrderLikeRecords(objects, records, &Proxy::m_UndoGuid,
                     [](const Kind& object) { return ItemOf(object).m_UndoGuid; });
}

void ApplyAnchor(const BridgeJointProxy& record) {
    BridgeJoint* anchor = BridgeJoints::FindByGuid(record.m_Guid);
    if (!anchor) {
        BridgeJoints::CreateJointFromProxy(record);
        return;
    }
    // When an anchor is dropped on a joint, the joint becomes an anchor and the dropped one is switched off.
    // MakeAnchor is for redoing that, SetActive for undoing it.
    if (!anchor->m_IsAnchor) anchor->MakeAnchor();
    anchor->Object().SetActive(true);
    anchor->GetTransform().SetPosition(record.m_Pos);
    anchor->m_BuildPos = record.m_Pos;
}

// Updates the anchors that stay before it destroys the others: DestroyAnchors also destroys joints that are
// no longer connected to anything.
void ApplyAnchors(const std::vector<BridgeJointProxy>& records) {
    for (const BridgeJointProxy& record : records) ApplyAnchor(record);
    BridgeEdges::UpdateManual();

    std::vector<BridgeJoint*> surplus;
    for (BridgeJoint* joint : BridgeJoints::m_Joints)
        if (joint->IsActive() && joint->m_IsAnchor &&
            std::ranges::find(records, joint->m_Guid, &BridgeJointProxy::m_Guid) == records.end())
            surplus.push_back(joint);
    BridgeJoints::DestroyAnchors(surplus);
    OrderLikeRecords(BridgeJoints::m_Joints, records, &BridgeJointProxy::m_Guid,
                     [](const BridgeJoint& joint) { return joint.m_Guid; });
}

// Restores everything that the timelines refer to, and then the timelines.
void ApplyEvents(const SandboxLayoutData& state) {
    constexpr int32_t Version = SandboxLayoutData::CURRENT_VERSION;
    ApplyKind(HydraulicsPhases::m_Phases, state.m_HydraulicsPhases, HydraulicsPhases::DestroyPhase,
              HydraulicsPhases::ApplyProxyToPhase, HydraulicsPhases::CreatePhaseFromProxy);
    ApplyKind(
        ZedAxisVehicles::m_Vehicles, state.m_ZedAxisVehicles, ZedAxisVehicles::DestroyVehicle,
        [](ZedAxisVehicle& vehicle, const ZedAxisVehicleProxy& record) {
            vehicle.m_RotationDegrees = record.m_RotationDegrees;
            vehicle.m_TimeDelaySeconds = record.m_TimeDelaySeconds;
            vehicle.m_Speed = record.m_Speed;
        },
        [](const ZedAxisVehicleProxy& record) { return ZedAxisVehicles::CreateVehicleFromProxy(record); });
    ApplyKind(
        Vehicles::m_Vehicles, state.m_Vehicles, Vehicles::DestroyVehicle,
        [](Vehicle& vehicle, const VehicleProxy& record) {
            Vehicles::ApplyProxyToVehicle(vehicle, record, Version);
        },
        [](const VehicleProxy& record) { return Vehicles::CreateVehicleFromProxy(record, Version); });
    ApplyKind(Checkpoints::m_Checkpoints, state.m_Checkpoints, Checkpoints::DestroyCheckpoint,
              Checkpoints::ApplyProxyToCheckpoint, Checkpoints::CreateCheckpointFromProxy);
    ApplyKind(VehicleStopTriggers::m_Triggers, state.m_VehicleStopTriggers,
              VehicleStopTriggers::DestroyTrigger, VehicleStopTriggers::ApplyProxyToTrigger,
              VehicleStopTriggers::CreateTriggerFromProxy);
    ApplyKind(VehicleRestartPhases::m_Phases, state.m_VehicleRestartPhases,
              VehicleRestartPhases::DestroyPhase, VehicleRestartPhases::ApplyProxyToPhase,
              VehicleRestartPhases::CreatePhaseFromProxy);
    EventTimelines::Deserialize(state.m_EventTimelines);
}

void ApplyWaterBlocks(const SandboxLayoutData& state) {
    // WaterBlocks keeps unused blocks in its list and fills the gaps in the order of the list. Destroy them,
    // so that only the blocks with a record are left.
    for (WaterBlock* block : std::vector(WaterBlocks::m_WaterBlocks)) {
        // The ground that was beside the water until now must not limit the height in its record.
        block->m_LeftTerrain = block->m_RightTerrain = nullptr;
        if (!block->Object().IsActive()) WaterBlocks::DestroyWaterBlock(block);
    }
    ApplyKind(WaterBlocks::m_WaterBlocks, state.m_WaterBlocks, WaterBlocks::DestroyWaterBlock,
              WaterBlocks::ApplyProxyToWaterBlock, WaterBlocks::CreateWaterBlockFromProxy);
    WaterBlocks::UpdateManual();  // finds the ground that is beside the water now
    WaterBlocks::DeserializeHidden(state.m_HiddenWater);
}

// Gives the shape the pins and anchors of its record, in the same order. Unlike loading from a file, undo
// also restores those outside the shape's outline.
void AttachPinsAndAnchors(CustomShape& shape, const CustomShapeProxy& record) {
    CustomShapes::UnParentDynamicAnchors(record.m_DynamicAnchorGuids);
    shape.DestroyPins();
    shape.DestroyAnchors();
    for (const engine::Vector3 pin : record.m_StaticPins) shape.AddPin(pin);
    for (const std::string& guid : record.m_DynamicAnchorGuids) CustomShapes::AttachAnchor(shape, guid);
}

void ApplyCustomShapes(const std::vector<CustomShapeProxy>& records) {
    // ApplyAnchors has already moved the anchors. Detach them from their shapes, so that they don't move once
    // more with the shapes.
    for (const CustomShapeProxy& record : records)
        CustomShapes::UnParentDynamicAnchors(record.m_DynamicAnchorGuids);
    ApplyKind(CustomShapes::m_Shapes, records, CustomShapes::DestroyCustomShape,
              CustomShapes::ApplyProxyToCustomShape, CustomShapes::CreateCustomShapeFromProxy);
    for (const CustomShapeProxy& record : records)
        if (const SandboxItem* item = SandboxItems::FindByGuid(record.m_UndoGuid))
            AttachPinsAndAnchors(*item->Object().Get<CustomShape>(), record);
}

void ApplyRamps(const std::vector<RampProxy>& records) {
    ApplyKind(Ramps::m_Ramps, records, Ramps::DestroyRamp, Ramps::ApplyProxyToRamp,
              Ramps::CreateRampFromProxy);
    // ApplyProxyToRamp derives the number of segments from the length, but the player may have changed it.
    for (const RampProxy& record : records)
        if (const SandboxItem* item = SandboxItems::FindByGuid(record.m_UndoGuid))
            item->Object().Get<Ramp>()->SetNumSegments(record.m_NumSegments);
}

// Destroys the objects whose mesh or color depends on the theme. ApplyScenery then creates them again.
void ChangeTheme(const std::string& name) {
    Theme::m_Instance->m_ThemeStub = ThemeStubs::GetStub(name);
    TerrainIslands::DestroyAll();
    Rocks::DestroyAll();
}

void ApplyScenery(const SandboxLayoutData& state) {
    const bool isInOtherTheme = state.m_ThemeStubKey != Theme::Stub().m_ThemeName;
    if (isInOtherTheme) ChangeTheme(state.m_ThemeStubKey);
    ApplyKind(TerrainIslands::m_Terrains, state.m_TerrainStretches, TerrainIslands::DestroyTerrain,
              TerrainIslands::ApplyProxyToTerrain, TerrainIslands::CreateTerrainFromProxy);
    ApplyKind(Pillars::m_Pillars, state.m_Pillars, Pillars::DestroyPillar, Pillars::ApplyProxyToPillar,
              Pillars::CreatePillarFromProxy);
    ApplyKind(Platforms::m_Platforms, state.m_Platforms, Platforms::DestroyPlatform,
              Platforms::ApplyProxyToPlatform, Platforms::CreatePlatformFromProxy);
    ApplyRamps(state.m_Ramps);
    ApplyKind(FlyingObjects::m_FlyingObjects, state.m_FlyingObjects, FlyingObjects::DestroyFlyingObject,
              FlyingObjects::ApplyProxyToFlyingObject, FlyingObjects::CreateFlyingObjectFromProxy);
    ApplyKind(Rocks::m_Rocks, state.m_Rocks, Rocks::DestroyRock, Rocks::ApplyProxyToRock,
              Rocks::CreateRockFromProxy);
    ApplyWaterBlocks(state);
    ApplyCustomShapes(state.m_CustomShapes);
    if (isInOtherTheme) Theme::OnLayoutLoaded();
}

// If undo has destroyed the selected object and created a new one of the same kind in the same place, this
// selects the new one.
void SelectReplacement(const SandboxItem& replaced, engine::Vector3 position) {
    for (SandboxItem* item : SandboxItems::m_Items) {
        if (item->m_Type != replaced.m_Type) continue;
        if (Distance(item->GetTransform().Position(), position) >= 1e-5f) continue;
        SandboxSelectionSet::ForceSelection(item);
        return SandboxUndo::RefreshEditInfoForSelectedItem();
    }
}

// A step that was recorded while the shape tools were open may have pins and anchors outside the shape's
// outline. Removes them, unless the tools are open for this shape now.
void RemoveStrayHandles(const std::string& undoGuid) {
    const SandboxItem* item = undoGuid.empty() ? nullptr : SandboxItems::FindByGuid(undoGuid);
    if (!item || (SandboxInput::EditingCustomShape() && item == SandboxSelectionSet::GetSelectedItem()))
        return;
    item->Object().Get<CustomShape>()->RemoveHandlesOutsideShape();
}

// Undoes what ApplyState doesn't restore: the step's changes to the bridge, and deleted support pillars.
void UndoStep(SandboxUndoState& step, SandboxUndoState& before) {
    before.m_Bridge = step.m_BridgeAfter = step.m_Bridge.WithChange(step.m_BridgeAfter, before.m_Bridge);
    if (step.m_HasPlacedPillars) ScreenMessage::ShowEditorHint("UI_PILLARS_ARE_NOT_UNDONE");
    if (step.m_DeletedPillars.empty()) return;
    SupportPillars::Deserialize(step.m_DeletedPillars);
    OrderLikeRecords(SupportPillars::m_SupportPillars, before.m_State->m_SupportPillars, std::identity(),
                     SupportPillars::MakeProxy);
}

// Redoes what UndoStep undoes.
void RedoStep(SandboxUndoState& step, const SandboxUndoState& before) {
    step.m_Bridge = step.m_BridgeAfter = before.m_Bridge.WithChange(step.m_BridgeAfter, step.m_Bridge);
    for (const SupportPillarProxy& record : step.m_DeletedPillars) {
        const auto& pillars = SupportPillars::m_SupportPillars;
        const auto found = std::ranges::find_if(pillars, [&](const SupportPillar* pillar) {
            return pillar->Object().IsActive() && SupportPillars::MakeProxy(*pillar) == record;
        });
        if (found != pillars.end()) SupportPillars::DestroySupportPillar(*found);
    }
}

// Undoes or redoes all steps between the two states, one after the other.
void ApplyStepsBetween(const SandboxUndo::State& current, const SandboxUndo::State& next) {
    const auto& states = SandboxUndo::m_States;
    const auto from = std::ranges::find(states, current), to = std::ranges::find(states, next);
    if (from == states.end() || to == states.end()) return;  // not in the list after Clear
    for (auto step = from; step > to; --step) UndoStep(**step, **std::prev(step));
    for (auto step = from; step < to; ++step) RedoStep(**std::next(step), **step);
}

}  // namespace

void SandboxUndo::LoadState(State state) {
    SandboxItems::CancelNewItem();
    const SandboxItem* selected = SandboxSelectionSet::GetSelectedItem();
    const engine::Vector3 position = selected ? selected->GetTransform().Position() : engine::Vector3();
    const bool isUndo = std::ranges::find(m_States, state) < std::ranges::find(m_States, m_CurrentState);
    SyncSelection();
    SyncBridge();
    const SandboxUndoSelection& selection = m_CurrentState->m_Selection;
    const SandboxUndoSelection::Ids toSelect =
        selection.GetIdsToSelect(isUndo ? selection.m_BeforeStep : state->m_Selection.m_AfterStep);

    ApplyStepsBetween(m_CurrentState, state);
    const State last = std::exchange(m_CurrentState, state);
    ApplyState(*state->m_State);
    RemoveStrayHandles(state->m_ShapeInTools);
    const bool hasDropped = state->m_Bridge.Rebuild(last->m_State->m_Bridge);
    GameStateSandbox::DesaturateBridge();
    // Pieces that were built after the step may have lost their anchor.
    if (hasDropped) ScreenMessage::ShowEditorHint(isUndo ? "UI_PIECES_WENT_WITH_UNDO" : "UI_PIECES_CAME_OFF");
    state->m_Selection.Select(toSelect, last->m_Selection);
    // The level may differ from the snapshot: support pillars stay where they were placed or moved.
    m_CurrentState->m_State = SandboxLayout::SerializeToProxies();

    if (selected && SandboxSelectionSet::IsEmpty() && !toSelect.empty())
        SelectReplacement(*selected, position);
    // The timelines have new icons.
    if (SandboxItem* item = SandboxSelectionSet::GetSelectedItem())
        SandboxItems::MaybeSelectVehicleInEventEditor(*item);
    Ramp* ramp = SandboxSelectionSet::GetSelectedRamp();
    if (ramp && SandboxInput::EditingRampSpline()) ramp->ActivateControlPoints();
    Sandbox::RefreshUnsavedChanges();
}

void SandboxUndo::CancelEdit() {
    ApplyState(*m_CurrentState->m_State);
    m_CurrentState->m_Bridge.Rebuild(m_CurrentState->m_State->m_Bridge);
    GameStateSandbox::DesaturateBridge();
}

void SandboxUndo::ApplyState(const SandboxLayoutData& state) {
    EventTimelines::Clear();
    ApplyAnchors(state.m_Anchors);
    ApplyEvents(state);
    ApplyScenery(state);
    Budget::Deserialize(&state.m_Budget);
    SandboxSettings::Deserialize(&state.m_Settings);

    Vehicles::ResolveCheckpointGuids();
    Checkpoints::UpdateFloatingText();
    BridgeEdges::UpdateTransforms();
    WorldBounds::CenterBetweenBookends();
    RefreshEditInfoForSelectedItem();
    RefreshSandboxPanels();
    SandboxItems::ResolveOverlappingFloatingText();
}
