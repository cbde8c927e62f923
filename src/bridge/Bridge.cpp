/*
 * Drives the bridge as a whole by calling the static registries of its parts in fixed orders. A
 * run goes from StoreStateBeforeSimulation through StartSimulation to EndSimulation, and
 * RevertToStateBeforeSimulation then rebuilds the bridge from the stored record. In between,
 * UpdateManual runs per frame and FixedUpdateManual per physics step, both steered by
 * m_Simulating. Loading clears the current bridge before it deserializes the new one. The eraser
 * works through the selection set: it selects what lies under its path, then deletes that
 * selection.
 */
#include "bridge/Bridge.h"

#include <algorithm>
#include <stdexcept>

#include "bridge/BridgeCheat.h"
#include "bridge/BridgeDirtyFlag.h"
#include "bridge/BridgePhysics.h"
#include "bridge/BridgeSave.h"
#include "bridge/CreationOrder.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BeamBatch.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/edges/StressSamples.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/joints/CarriedJoints.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeUndoRedo.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Interface.h"
#include "foundation/GameStateManager.h"
#include "foundation/Prefabs.h"
#include "input/GameInput.h"
#include "level/SandboxSettings.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "online/rankings/LeaderboardValidate.h"
#include "physics/math/GlDrawer.h"
#include "progress/CampaignTutorial.h"
#include "sim/events/EventTimelines.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsControllerWindow.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "view/GameUIBase.h"
#include "view/UtilsPicking.h"
#include "view/audio/AudioMixerManager.h"
#include "view/audio/InterfaceAudio.h"

using engine::Vector2;
using engine::Vector3;

void Bridge::Init() {
    InitSimulationSpeed();
    m_BuildMaterialType = BridgeMaterialType::ROAD;
}

// Index 2 of the speed table gives a scale of 1.0, so a level starts at normal speed. The label is
// skipped when there is no interface.
void Bridge::InitSimulationSpeed() {
    m_SimulationSpeedIndex = DEFAULT_SIMULATION_SPEED_INDEX;
    if (GameUI::m_Instance) GameUI::m_Instance->m_TopBar->SetSimSpeedLabel(GetTimeScaleForSimulation());
}

float Bridge::GetTimeScaleForSimulation() {
    return m_SimulationSpeeds[static_cast<size_t>(m_SimulationSpeedIndex)];
}

void Bridge::SetTimeScaleForSimulation() {
    // Nobody watches the validation of a score.
    constexpr float ValidationSpeed = 15.0f;
    // 15 is five times the fastest speed that the player can choose, which is 3. The chosen index
    // stays untouched, so it applies again once no validation is running.
    engine::Time::SetScale(LeaderboardValidate::IsRunning() ? ValidationSpeed : GetTimeScaleForSimulation());
}

void Bridge::SetPitchForSimulation() {
    AudioMixerManager::ChangeSimulationPitch(GetTimeScaleForSimulation(), 0.5f);
}

// A pause is a time scale of zero during a run. Outside a run this is false, whatever the scale
// is.
bool Bridge::IsSimulationPaused() {
    return m_Simulating && engine::Approximately(engine::Time::Scale(), 0.0f);
}

// Tools let go first: the fill, the trace line, the selection and a movement in progress end while
// the joints and edges they work on still exist. Anchors belong to the level and stay, so
// UnSplitAllJoints has to undo splits on them.
void Bridge::Clear() {
    BridgeTrace::CancelFill();
    BridgeTrace::ClearTraceLine();
    BridgeTrace::TurnOffTracing();
    CancelSelection();
    BridgeUndoRedo::ClearHistory();  // first, or ClearClipboard explains how to get back what was cut
    ClipboardManager::ClearClipboard();
    BridgePhysics::Reset();
    CreationOrder::Reset(BridgeJoints::m_Joints);
    BridgeJoints::DestroyAllExceptAnchors();
    BridgeJoints::UnSplitAllJoints();
    BridgeEdges::DestroyAll();
    BridgeSprings::DestroyAll();
    Pistons::DestroyAll();
    HydraulicsController::Reset();
    m_Simulating = false;
}

void Bridge::CancelSelection() {
    BridgeJointPlacement::CancelSelection();
    // A joint that is being moved is settled here, not put back.
    BridgeJointMovement::FinalizeMovement();
    BridgeSelectionSet::CancelSelection();
}

void Bridge::ClearAndLoad(const BridgeSaveData& bridgeSaveData) {
    Clear();
    if (GameUI::m_Instance) GameUI::m_Instance->m_HydraulicsController->Object().SetActive(false);
    BridgeSave::Deserialize(bridgeSaveData);
    // The setting follows the loaded bridge: one three-way split joint is enough to switch it on,
    // and a bridge without any switches it off.
    SandboxSettings::m_ThreeWaySplitJointsEnabled = BridgeJoints::GetNumThreeWaySplitJoints() > 0;
    BridgeCheat::OnBridgeChanged();  // a warning was about the bridge before
}

bool Bridge::ClearAndLoadBinary(std::span<const uint8_t> bytes) {
    // Read the new bridge completely before anything of the current one is deleted.
    BridgeSaveData data;
    // Deserializing throws on bytes it can't read. Because data is a local record, leaving here
    // has changed nothing of the current bridge.
    try {
        size_t offset = 0;
        data.DeserializeBinary(bytes, offset);
    } catch (const std::exception& exception) {
        engine::LogWarning(std::string("Could not load the bridge: ") + exception.what());
        return false;
    }
    // This resets m_Cheated, so OnBridgeChanged inside ClearAndLoad does nothing. The full check
    // follows in PostLoadCheatDetection, when the new bridge is complete.
    BridgeCheat::Clear();
    ClearAndLoad(data);
    PostLoadCheatDetection();
    return true;
}

// The check comes before Sanitize, so it judges the bridge as it was stored, including anchor
// edges that Sanitize then deletes.
void Bridge::PostLoadCheatDetection() {
    BridgeCheat::m_Cheated = BridgeCheat::CheckForCheating(0.0f);  // 0: it calculates the cost itself
    Sanitize();
}

void Bridge::Sanitize() {
    // Carried joints have to follow their anchors before edges are measured, or an edge between
    // the two could count as too long and be deleted.
    CarriedJoints::FinalizeMovement();
    for (BridgeJoint* joint : BridgeJoints::m_Joints) {
        if (!joint->m_IsAnchor || !joint->IsActive()) continue;
        // The position in a record leaves out rounding errors of anchors that a custom shape carries.
        joint->m_BuildPos = BridgeJoints::MakeProxy(*joint).m_Pos;
        BridgeJoints::DeleteInvalidAnchorEdges(*joint);
    }
}

namespace {

// Deleted pieces are only switched off, so that undo can bring them back quickly. Of very many, those that
// were created first are destroyed, a few in each frame. Undo creates these anew, as it does after a run.
void DestroyOldestDeleted() {
    constexpr size_t MaxPieces = 2000;
    constexpr int MaxPerFrame = 20;
    // A copy refers to the pieces that it was made from, and those of a fill appear one by one.
    if (ClipboardManager::ReadyToPaste() || BridgeTrace::IsFilling()) return;
    const auto destroyOldest = [](const auto& pieces, auto isDeleted, auto destroy) {
        // The limit counts all pieces of a kind, deleted or not. With 2000 edges nothing happens;
        // with 2001, up to 20 deleted ones go in this frame. Edges and joints are counted
        // separately, so each kind has its own 20.
        int left = pieces.size() > MaxPieces ? MaxPerFrame : 0;
        for (auto piece = pieces.begin(); left > 0 && piece != pieces.end(); ++piece) {
            // Pieces in use are passed over without using up the allowance, so the search goes on
            // to the next deleted one.
            if (!isDeleted(**piece)) continue;
            destroy(**piece);
            left--;
        }
    };
    destroyOldest(
        BridgeEdges::m_Edges, [](const BridgeEdge& edge) { return edge.m_ForceDisabled; },
        [](BridgeEdge& edge) { edge.Object().Destroy(); });
    destroyOldest(
        BridgeJoints::m_Joints,
        [](const BridgeJoint& joint) { return !joint.Object().IsActive() && !joint.m_IsAnchor; },
        [](BridgeJoint& joint) {
            // Edges go before their joint, so none is left attached to a joint that no longer
            // exists. They come on top of the 20 joints of this frame.
            BridgeEdges::DestroyEdgesConnectedToJoint(&joint);
            joint.Destroy();
        });
}

}  // namespace

// Building tools run first, so that changes they make to the bridge can show in the same frame.
// Edges are refreshed only after a change or during a run, which keeps an idle bridge cheap.
void Bridge::UpdateManual() {
    const GameState state = GameStateManager::GetState();
    if (state == GameState::BUILD) {
        DestroyOldestDeleted();
        BridgeJointPlacement::UpdateManual();
        BridgeTrace::UpdateManual();
    }
    // During a run, edges follow the physics.
    if (BridgeDirtyFlag::TestAndClear() || m_Simulating) BridgeEdges::UpdateManual();
    if (state == GameState::BUILD || state == GameState::SANDBOX) {
        BridgeJoints::UpdateManualOutsideSim();
        BridgeEdges::UpdateManualOutsideSim();
    } else {
        BridgeJoints::UpdateFlashingJoints();
    }
    BridgeJointMovement::UpdateManual();
    if (m_Simulating) BridgeJoints::ApplySimulationResults();
    SliderDrag::UpdateManual();
    Pistons::UpdateManual();
    BridgeSprings::UpdateManual();
    BridgeRopes::UpdateManual();
    UpdateReveal();
    if (m_DebugVehicleShapes && !m_Simulating) {
        // The old lines are removed before the shapes are drawn again, or those of earlier frames
        // would pile up.
        KeloPhysics::Viewers::GlDrawer::Clear();
        Vehicles::Debug_VisualizePolygonShapes();
    }
}

// The physics step comes first, so ropes and springs work with the state after it.
void Bridge::FixedUpdateManual() {
    if (!m_Simulating) return;
    BridgePhysics::FixedUpdateManual();
    BridgeRopes::FixedUpdateManual();
    BridgeSprings::FixedUpdateManual();
}

// StartSimulation doesn't call this itself. It has to happen before the run moves or breaks
// anything, since a revert rebuilds exactly what is stored here.
void Bridge::StoreStateBeforeSimulation() {
    m_BridgeRestore = BridgeSave::Serialize();
}

// Never reorder these calls: the order in which objects reach the physics world influences the result of a
// run, and stored bridges have to give the same result again.
void Bridge::StartSimulation() {
    // Samples and physics world are emptied before the first object is added, so nothing of an
    // earlier run takes part in this one.
    StressSamples::Reset();
    BridgePhysics::Reset();
    BridgePhysics::StartSimulation();
    TerrainIslands::AddToSimulation();
    BridgeJoints::AddToSimulation();
    BridgeEdges::AddToSimulation();
    BeamBatch::Start();
    Platforms::AddToSimulation();
    Ramps::AddToSimulation();
    Rocks::AddToSimulation();
    SupportPillars::AddToSimulation();
    FlyingObjects::AddToSimulation();
    CustomShapes::AddToSimulation();
    WaterBlocks::AddToSimulation();
    Vehicles::ResetCheckpoints();
    Vehicles::EnablePhysics();
    ZedAxisVehicles::EnablePhysics();
    HydraulicsPhases::AddToHydraulicController();
    EventTimelines::StartSimulation();
    WaterBlocks::StartSimulation();
    SetTimeScaleForSimulation();
    SetPitchForSimulation();
    // Set last, because FixedUpdateManual steps the physics as soon as this is true, and by then
    // the world has to be complete.
    m_Simulating = true;
}

// Clearing the flag stops the physics steps. The record in m_BridgeRestore is kept, so a revert
// can still follow.
void Bridge::EndSimulation() {
    BridgeRopes::DestroyAll();
    BridgeJoints::ForceStopFlashingOfJoints();
    m_Simulating = false;
}

void Bridge::RevertToStateBeforeSimulation() {
    // Custom shapes can carry anchors, so they return to their places before the joints and edges
    // that hang on those anchors are created again.
    for (CustomShape* shape : CustomShapes::m_Shapes) shape->Restore();
    Rebuild(m_BridgeRestore);
    engine::SkipDrawingThisFrame();  // rebuilding the bridge has taken long enough
}

// Unlike Clear, this leaves undo history, clipboard, tracing and selection alone, and doesn't
// touch m_Simulating. Deserialize comes last, when the old pieces are gone.
void Bridge::Rebuild(const BridgeSaveData& bridge) {
    // CreationOrder belongs to another bridge if one was loaded in between, such as a stream viewer's.
    if (!CreationOrder::Matches(bridge.m_BridgeJoints) || !CreationOrder::Matches(bridge.m_BridgeEdges))
        CreationOrder::Reset(BridgeJoints::m_Joints);
    BridgeJoints::DestroyAllExceptAnchors();
    BridgeEdges::DestroyAll();
    BridgeJoints::UnSplitAllJoints();
    BridgeSprings::DestroyAll();
    Pistons::DestroyAll();
    HydraulicsController::DestroyAll();
    BridgeSave::Deserialize(bridge);
}

void Bridge::ProcessBuildAction() {
    const Vector2 pointer = GameInput::GetMousePosition();
    if (GameUIBase::GetPointerMode() == PointerMode::NORMAL) BridgeJointPlacement::ProcessClick(pointer);
    // The mode is read again here. If ProcessClick above switches from NORMAL to MOVE, the same
    // click also reaches the movement tool.
    if (GameUIBase::GetPointerMode() == PointerMode::MOVE) BridgeJointMovement::ProcessClick(pointer);
}

// Selectors of joints get the click first, even while the hydraulics window is open. After that a
// joint under the pointer takes precedence over an edge, and clicking a selected joint deselects
// it.
void Bridge::ProcessSelectAction() {
    const Vector2 pointer = GameInput::GetMousePosition();
    if (BridgeJointSelectors::CycleUnderMouse(pointer, false)) return;
    if (HydraulicsControllerWindow::IsOpen() || CampaignTutorial::BlockJointEdgeSelection() ||
        engine::IsPointerOverInterface())
        return;
    BridgeJoint* joint = BridgeJointPlacement::m_HoverJoint;
    if (!joint) {
        BridgeSelectionSet::TrySelectEdge(pointer, true);
    } else if (BridgeSelectionSet::ContainsJoint(joint)) {
        BridgeSelectionSet::DeSelectJoint(joint);
    } else {
        BridgeSelectionSet::SelectJointAndConnectedEdges(joint);
        InterfaceAudio::Play("ui_build_select");
    }
}

// Call this when a stroke begins. Otherwise the first Erase would cut along a line from where the
// previous stroke ended.
void Bridge::InitPreviousErasePos(Vector2 mouseScreenPos) {
    m_PreviousErasePos = Utils::GetWorldPointFromScreenPos(mouseScreenPos);
}

void Bridge::SelectUnderEraser(Vector2 screenPos, bool isTap) {
    // The selection is about to be deleted by Erase, so what the player had selected before must
    // not remain in it.
    BridgeSelectionSet::CancelSelection();
    const Vector3 point = Utils::GetWorldPointFromScreenPos(screenPos);
    if (engine::Approximately(Distance(point, m_PreviousErasePos), 0.0f)) {
        constexpr float Size = 0.01f;  // metres; the pointer hasn't moved, so there is no path to erase along
        // With the pointer at (3, 2), the rectangle starts at (3, 1.99) and measures 0.01 by 0.01.
        BridgeSelectionSet::SelectAllInRect({point.x, point.y - Size, Size, Size}, false);
    } else {
        BridgeSelectionSet::SelectAllInPath(m_PreviousErasePos, point);
    }
    // A fingertip is wider than a beam, so a tap that hits nothing deletes the nearest edge.
    if (isTap && BridgeSelectionSet::IsEmpty())
        if (BridgeEdge* edge = BridgeEdges::GetClosestEdgeIntersectingScreenPos(screenPos))
            BridgeSelectionSet::SelectEdge(edge);
}

// Passing true includes the nearest edge, as a tap would. The marks stay on the edges after the
// selection is cancelled, and m_PreviousErasePos isn't moved, so a following Erase still covers
// its whole path.
void Bridge::HighlightUnderEraser(Vector2 mouseScreenPos) {
    SelectUnderEraser(mouseScreenPos, true);
    for (BridgeEdge* edge : BridgeSelectionSet::m_Edges) edge->m_IsUnderEraser = true;
    BridgeSelectionSet::CancelSelection();
}

void Bridge::Erase(Vector2 mouseScreenPos) {
    SelectUnderEraser(mouseScreenPos, engine::Input::IsTap());
    // Updated only after the selection, which needs the old position as the start of its path. The
    // next call continues from here.
    m_PreviousErasePos = Utils::GetWorldPointFromScreenPos(mouseScreenPos);
    // Taken before the deletion for comparison: edges worth 500 give 500 > 0 and a sound, while an
    // empty selection gives 0 > 0 and silence.
    const float cost = BridgeSelectionSet::GetCost();
    BridgeSelectionSet::DeleteSelectionSet();
    // The selection is empty now, so the cost has fallen if there were edges to delete.
    if (cost > BridgeSelectionSet::GetCost()) InterfaceAudio::Play("ui_pop");
    BridgeSelectionSet::CancelSelection();
}

// Joint caps and pinions replace the building aids that are hidden here. UnHideAllUI has to switch
// them off again, so a change to one of the two methods usually needs its counterpart in the
// other.
void Bridge::HideAllUI() {
    BridgeJoints::HideAllUI();
    BridgeEdges::HideJointSelectorUI();
    BridgeEdges::EnableJointCaps();
    BridgeJoints::EnableSplitAnchorJointCaps();
    Pistons::HideAllUI();
    BridgeSprings::HideAllUI();
    Pistons::EnablePinions();
}

void Bridge::UnHideAllUI() {
    BridgeJoints::UnHideAllUI();
    BridgeJoints::DisableJointCaps();
    // Whether selectors show also depends on the zoom, so their visibility is worked out again,
    // not just switched on.
    BridgeJointSelectors::RefreshVisibility();
    Pistons::UnHideAllUI();
    BridgeSprings::UnHideAllUI();
    Pistons::DisablePinions();
}

void Bridge::RefreshZoomDependentVisibility() {
    BridgeJointSelectors::RefreshVisibility();
    BridgeJoints::RefreshThreeWaySplitJointNumberVisibility();
}

// Returns null, after logging an error, for a value without a prefab such as INVALID, so callers
// have to be ready for that.
const engine::SceneObject* Bridge::GetPrefabFromBridgeMaterial(BridgeMaterialType material) {
    const Prefabs& prefabs = Prefabs::Instance();
    switch (material) {
        case BridgeMaterialType::ROAD:
            return prefabs.m_Road;
        case BridgeMaterialType::REINFORCED_ROAD:
            return prefabs.m_ReinforcedRoad;
        case BridgeMaterialType::WOOD:
            return prefabs.m_WoodTruss;
        case BridgeMaterialType::STEEL:
            return prefabs.m_SteelTruss;
        case BridgeMaterialType::HYDRAULICS:
            return prefabs.m_HydraulicsTruss;
        case BridgeMaterialType::ROPE:
            return prefabs.m_RopeTruss;
        case BridgeMaterialType::CABLE:
            return prefabs.m_CableTruss;
        case BridgeMaterialType::BUNGINE_ROPE:
            return prefabs.m_BungieRopeTruss;
        case BridgeMaterialType::SPRING:
            return prefabs.m_SpringTruss;
        default:
            break;
    }
    engine::LogError("Unsupport build material: " + engine::NameOf(material));
    return nullptr;
}
