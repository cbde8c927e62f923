#include <algorithm>
#include <functional>
#include <iterator>
#include <type_traits>

#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "foundation/GameSettings.h"
#include "foundation/Localize.h"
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

// How the live level is made to match a snapshot.

namespace {

template <class Kind>
SandboxItem& ItemOf(const Kind& object) {
    return *object.Object().template Get<SandboxItem>();
}

// What was made anew stands last in its list, whose order is that of saving and of the physics.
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

// One kind of object, matched by undo id: those without a record go, the others take theirs, and the records
// that are left over become objects.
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
    if (!anchor->m_IsAnchor) anchor->MakeAnchor();  // of a joint that an anchor was dropped on
    anchor->Object().SetActive(true);               // that anchor was only switched off
    anchor->GetTransform().SetPosition(record.m_Pos);
    anchor->m_BuildPos = record.m_Pos;
}

// Those that stay come first: with the surplus go all joints that hang on nothing from the records.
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

// All that the timelines name, and then these.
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

void ApplyWaterBlocks(const std::vector<WaterBlockProxy>& records) {
    // A spare block would be handed the next gap in place of the one that is made for it here.
    for (WaterBlock* block : std::vector(WaterBlocks::m_WaterBlocks))
        if (!block->Object().IsActive()) WaterBlocks::DestroyWaterBlock(block);
    ApplyKind(WaterBlocks::m_WaterBlocks, records, WaterBlocks::DestroyWaterBlock,
              WaterBlocks::ApplyProxyToWaterBlock, WaterBlocks::CreateWaterBlockFromProxy);
}

// In their order, and also those outside the outline, which a file has no use for.
void AttachPinsAndAnchors(CustomShape& shape, const CustomShapeProxy& record) {
    CustomShapes::UnParentDynamicAnchors(record.m_DynamicAnchorGuids);
    shape.DestroyPins();
    shape.DestroyAnchors();
    for (const engine::Vector3 pin : record.m_StaticPins) shape.AddPin(pin);
    for (const std::string& guid : record.m_DynamicAnchorGuids) CustomShapes::AdoptAnchor(shape, guid);
}

void ApplyCustomShapes(const std::vector<CustomShapeProxy>& records) {
    // The anchors are in their places already, and must not ride along with a shape that is put into its own.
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
    for (const RampProxy& record : records)  // a file counts them anew
        if (const SandboxItem* item = SandboxItems::FindByGuid(record.m_UndoGuid))
            item->Object().Get<Ramp>()->SetNumSegments(record.m_NumSegments);
}

// What has the theme's shapes and colors is made anew by then.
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
    ApplyWaterBlocks(state.m_WaterBlocks);
    ApplyCustomShapes(state.m_CustomShapes);
    if (isInOtherTheme) Theme::OnLayoutLoaded();
}

// The selection passes from an object that undo has replaced to the one that stands in its place.
void SelectSuccessor(const SandboxItem& replaced, engine::Vector3 position) {
    for (SandboxItem* item : SandboxItems::m_Items) {
        if (item->m_Type != replaced.m_Type) continue;
        if (Distance(item->GetTransform().Position(), position) >= 1e-5f) continue;
        SandboxSelectionSet::ForceSelection(item);
        return SandboxUndo::RefreshEditInfoForSelectedItem();
    }
}

// A step that was made in the shape's tools may have pins and anchors outside the outline. They are there for
// as long as the tools are open, and go with them.
void SettleShape(const std::string& undoGuid) {
    const SandboxItem* item = undoGuid.empty() ? nullptr : SandboxItems::FindByGuid(undoGuid);
    if (!item || (SandboxInput::EditingCustomShape() && item == SandboxSelectionSet::GetSelectedItem()))
        return;
    item->Object().Get<CustomShape>()->RemovePinsOutsideShape();
    item->Object().Get<CustomShape>()->RemoveAnchorsOutsideShape();
}

// The steps' own part. Of support pillars that is only what they have deleted.
void TakeBack(const SandboxUndoState& step, const SandboxLayoutData& before) {
    if (step.m_Bridge) SandboxUndoBridge::Undo(*step.m_Bridge);
    if (step.m_DeletedPillars.empty()) return;
    SupportPillars::Deserialize(step.m_DeletedPillars);
    OrderLikeRecords(SupportPillars::m_SupportPillars, before.m_SupportPillars, std::identity(),
                     SupportPillars::MakeProxy);
}

void DoAgain(const SandboxUndoState& step) {
    if (step.m_Bridge) SandboxUndoBridge::Redo(*step.m_Bridge);
    for (const SupportPillarProxy& record : step.m_DeletedPillars) {
        const auto& pillars = SupportPillars::m_SupportPillars;
        const auto found = std::ranges::find_if(pillars, [&](const SupportPillar* pillar) {
            return pillar->Object().IsActive() && SupportPillars::MakeProxy(*pillar) == record;
        });
        if (found != pillars.end()) SupportPillars::DestroySupportPillar(*found);
    }
}

void PassSteps(const SandboxUndo::State& current, const SandboxUndo::State& next) {
    const auto& states = SandboxUndo::m_States;
    const auto from = std::ranges::find(states, current), to = std::ranges::find(states, next);
    if (from == states.end() || to == states.end()) return;  // after Clear
    for (auto step = from; step > to; --step) TakeBack(**step, *(*std::prev(step))->m_State);
    for (auto step = from; step < to; ++step) DoAgain(**std::next(step));
}

void TakeBackWords() {
    for (const char* key : {"UI_PIECES_CAME_OFF", "UI_ANCHOR_STAYED"})
        ScreenMessage::m_TopCenter->TakeBack(Localize::Get(key));
}

// Nothing else tells the player why a pillar stays where he has put it.
void MaybeExplainPillars(const SandboxLayoutData& from, const SandboxLayoutData& to) {
    if (from.m_SupportPillars == to.m_SupportPillars) return;
    if (SupportPillars::Serialize() == to.m_SupportPillars) return;
    ScreenMessage::Show(ScreenMessageLocation::TOP_CENTER, Localize::Get("UI_PILLARS_ARE_NOT_UNDONE"), 6.0f);
}

}  // namespace

void SandboxUndo::LoadState(State state) {
    SandboxItems::DropUnplacedItem();
    const SandboxItem* selected = SandboxSelectionSet::GetSelectedItem();
    const engine::Vector3 position = selected ? selected->GetTransform().Position() : engine::Vector3();

    SandboxUndoBridge::NoteBuilding();
    PassSteps(m_CurrentState, state);
    ApplyState(*state->m_State);
    SettleShape(state->m_ShapeInTools);
    SandboxUndoBridge::Rebuild();
    GameStateSandbox::SubdueBridge();
    TakeBackWords();
    MaybeExplainPillars(*m_CurrentState->m_State, *state->m_State);
    m_CurrentState = std::move(state);
    m_CurrentState->m_State = SandboxLayout::SerializeToProxies();  // pillars may stand elsewhere by now

    if (selected && !selected->Object().IsActive()) SelectSuccessor(*selected, position);
    Ramp* ramp = SandboxSelectionSet::GetSelectedRamp();
    if (ramp && SandboxInput::EditingRampSpline()) ramp->ActivateControlPoints();
    Sandbox::OnUndoOrRedo();
}

void SandboxUndo::NoteDrag() {
    m_BeforeDrag = SandboxLayout::SerializeToProxies();
}

void SandboxUndo::TakeBackDrag() {
    if (!m_BeforeDrag) return;
    ApplyState(*std::exchange(m_BeforeDrag, nullptr));
    SandboxUndoBridge::Rebuild();
    GameStateSandbox::SubdueBridge();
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
    WorldBounds::Calculate(GameSettings::WorldWidth(), GameSettings::WorldMinY(), GameSettings::WorldMaxY());
    RefreshEditInfoForSelectedItem();
    RefreshSandboxPanels();
    SandboxItems::ResolveOverlappingFloatingText();
}
