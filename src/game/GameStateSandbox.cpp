#include "game/GameStateSandbox.h"

#include <algorithm>
#include <limits>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/platform/Quality.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/Renderer.h"
#include "engine/render/Sky.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/Localize.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/Blueprint.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/editor/SandboxInput.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "level/themes/ThemeStub.h"
#include "level/themes/ThemeStubs.h"
#include "online/workshop/WorkshopPreview.h"
#include "online/workshop/WorkshopSubmit.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "ui/GameUI.h"
#include "ui/build/Panel_Recenter.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/SandboxUI.h"
#include "ui/sandbox/create/Panel_SandboxCreateObjects.h"
#include "ui/sandbox/create/Panel_SandboxCreateVehicles.h"
#include "ui/sandbox/events/EventEditor.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "ui/sandbox/shapes/Panel_SandboxEditCustomShapeTools.h"
#include "ui/sandbox/shapes/Panel_SandboxEditRampSpline.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "view/CameraControl.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/PointsOfView.h"
#include "view/ScreenMessage.h"

namespace {

// Whether this is the position that means: nothing in the level is illegal.
bool IsNoPosition(engine::Vector3 pos) {
    return engine::Approximately(pos.x, std::numeric_limits<float>::max());
}

// Something in the level that the player should correct.
struct Fault {
    engine::Vector3 position;
    std::string textKey;  // empty if everything is fine
};

EditorScoped<std::string> ExplainedFault{};  // text key of the fault that was explained last

// Finds a vehicle in the ground, in an object or inside another vehicle. A run would throw it about, or it
// would never be visible.
Fault FirstFaultOfVehicles() {
    for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
        if (!vehicle->Object().IsActiveInTree()) continue;
        const engine::Vector3 position = vehicle->GetTransform().Position();
        if (vehicle->IsInGround()) return {position, "UI_VEHICLE_IN_GROUND"};
        if (vehicle->IsInObject()) return {position, "UI_VEHICLE_IN_OBJECT"};
        if (vehicle->OverlapsAnyVehicle()) return {position, "UI_VEHICLES_OVERLAP"};
    }
    for (const ZedAxisVehicle* vehicle : ZedAxisVehicles::m_Vehicles)
        if (vehicle->Object().IsActiveInTree() && vehicle->IsInGround())
            return {vehicle->GetTransform().Position(), "UI_VEHICLE_IN_GROUND"};
    return {};
}

Fault FirstFaultOfBridge() {
    const engine::Vector3 position = WorkshopSubmit::GetFirstIllegalNodeOrEdgePosition();
    return IsNoPosition(position) ? Fault() : Fault{position, "UI_BRIDGE_HITS_SOMETHING"};
}

// Shows the level's name, except while a tray is open: the name would cover the tray's first pictures.
void ShowLevelName() {
    const GameUI& ui = *GameUI::m_Instance;
    const bool isCovered =
        ui.m_SandboxCreateObjects->IsActiveAndEnabled() || ui.m_SandboxCreateVehicles->IsActiveAndEnabled();
    ScreenMessage::m_TopLeft->PinMessage(isCovered ? std::string() : Sandbox::m_CurrentLayoutName);
}

// Also explains the fault if it is new. What an edit itself has to say comes first.
void MarkFirstFault() {
    // Don't complain about a vehicle that is still being dragged.
    const bool isDragging = SandboxInput::IsDragging();
    Fault fault = isDragging ? Fault() : FirstFaultOfVehicles();
    if (fault.textKey.empty()) fault = FirstFaultOfBridge();
    if (!isDragging && fault.textKey != ExplainedFault && !ScreenMessage::m_TopCenter->IsShowingMessage()) {
        if (!fault.textKey.empty()) ScreenMessage::ShowEditorHint(fault.textKey);
        ExplainedFault = fault.textKey;
    }
    if (fault.textKey.empty()) return GameStateSandbox::StopErrorFX();
    GameStateSandbox::MaybePlayErrorEffectAtPosition(fault.position);
}

void StartNewSandboxIfEmpty() {
    if (!TerrainIslands::m_Terrains.empty()) return;
    const auto theme = ThemeStubs::GetRandomStub();
    Sandbox::StartNewSandbox(theme ? theme->m_ThemeName : Theme::Stub().m_ThemeName);
    RecoveryCopy::ShowRecoveredLevelMessage();
}

// Keeps the visible bridge up to date, because its anchors may have been moved, or another level may have
// been loaded.
void UpdateBridgeLooks() {
    BridgeEdges::UpdateTransforms();
    BridgeEdges::UpdateManualOutsideSim();
    Pistons::UpdateManual();
    BridgeSprings::UpdateManual();
    BridgeRopes::UpdateManual();
}

// Moves the view by a part of m_RemainingPan, slower and slower. A press of the player stops it.
void UpdatePan() {
    constexpr float FractionPerSecond = 10.0f, MinStep = 0.01f;
    engine::Vector2& remaining = GameStateSandbox::m_RemainingPan;
    if (engine::Input::IsMouseHeld(0)) remaining = {};
    const float distance = remaining.Length();
    if (distance == 0.0f) return;
    const float wantedStep = distance * FractionPerSecond * engine::Time::UnscaledFrameTime();
    const engine::Vector2 step = remaining * std::min(1.0f, std::max(wantedStep, MinStep) / distance);
    remaining -= step;
    Cameras::MainTransform().Translate(step);
    PointsOfView::UpdatePivotBasedOnCamera();
    CameraControl::RegisterTransformUpdate();
}

// The part of the level between the bars, beside the open menu and below an open tray, less a small margin.
engine::Rect FreeArea() {
    constexpr engine::Vector2 Margin(0.5f, 0.5f);
    const GameUI& ui = *GameUI::m_Instance;
    const engine::Rect menu = ui.m_SandboxMenu->Object().Get<engine::Element>()->PixelRect();
    const float bottom = ui.m_EventEditor->m_RootRectTransform->PixelRect().Max().y;
    float top = menu.Max().y;
    for (const engine::SceneObject* tray :
         {&ui.m_SandboxCreateObjects->Object(), &ui.m_SandboxCreateVehicles->Object()})
        if (tray->IsActive()) top = std::min(top, tray->Get<engine::Element>()->PixelRect().y);
    const engine::Camera& camera = *Cameras::MainCamera();
    return engine::Rect::FromCorners(camera.ScreenToWorld(engine::Vector2(0.0f, bottom)).XY() + Margin,
                                     camera.ScreenToWorld(engine::Vector2(menu.x, top)).XY() - Margin);
}

}  // namespace

void GameStateSandbox::Enter(GameState prevState) {
    ResetScopedState(StateScope::Editor);
    Budget::ApplyLevelLimits();
    if (!m_ErrorParticleSystem) m_ErrorParticleSystem = InstantiateErrorFX();
    StopErrorFX();
    StartNewSandboxIfEmpty();
    SandboxUndo::SyncBridge();
    SetAmbientLightingColor();
    Bridge::CancelSelection();
    BridgeTrace::Hide();
    Bridge::UpdateManual();
    BridgeEdges::SetOriginalColor();
    ClipboardManager::ClearClipboard();
    SandboxUI::EnableUI();
    GameToolMode::SetMode(GameToolModeType::BUILD);
    GameUIBase::SetPointerMode(PointerMode::NORMAL);
    GameUI::m_Instance->m_KeloTwitchMain->ClearWindowMovement();
    GameStateCommonInput::DisableMousePanIfButtonDown();
    Pistons::DisablePinions();
    WorldBounds::Show();
    SetCameraBackgroundColor();

    // Building and the editor share their view, and time stands still in both.
    if (prevState == GameState::BUILD) return DoActionsRegardlessOfTransition();
    if (m_RestoreCamera) {
        PointsOfView::RotateTo(PointOfViewType::BUILD_CUSTOM, GameSettings::TransitionTimeSeconds());
        m_CameraInTransition = true;
    } else {
        FrameLevelBesideMenu();
        DoActionsWhenTransitionCompleted();
    }
    engine::Time::SetScale(0.0f);
}

void GameStateSandbox::Exit(GameState nextState) {
    // Close the shape tools before the bridge is saved: closing them deletes anchors outside of their shape.
    Panel_SandboxEditCustomShapeTools& tools = *GameUI::m_Instance->m_SandboxEditCustomShapeTools;
    if (tools.IsActiveAndEnabled()) tools.ExitCustomShapeEditToolsMode();
    SandboxInput::FinalizeMovement();
    SandboxUndo::FinishEdit();
    Sandbox::UpdateSpawnTransform();  // the end of a drag may have moved something
    if (nextState == GameState::SIM) {
        Bridge::StoreStateBeforeSimulation();
        KeloTwitchAutoPlay::MaybeLoadForSimulation();
    }
    SandboxItems::CancelNewItem();
    if (nextState == GameState::SIM) GameManager::AutoSave();
    m_RestoreCamera = nextState == GameState::SIM;
    PointsOfView::StoreCurrentView(PointOfViewType::BUILD_CUSTOM);
    // Objects may have been moved out of the view that the last run had. Then the next run doesn't restore
    // that view.
    const bool staysInLevel = nextState == GameState::SIM || nextState == GameState::BUILD;
    if (staysInLevel && !m_CameraInTransition && PointsOfView::FrameEditedLevel())
        GameStateSim::m_RestoreCamera = false;
    Blueprint::DisableOutlines();
    ScreenMessage::m_TopLeft->UnpinMessage();
    GameUI::m_Instance->m_Recenter->Object().SetActive(false);
    GameUI::ClosePanelsWhenSwitchingModes();
    EventEditor::ExitSandbox();
    WaterBlocks::RebuildMesh();
    Cameras::AbortRecording();
    StopErrorFX();
    m_CameraInTransition = false;
}

void GameStateSandbox::UpdateManual() {
    if (m_CameraInTransition && !CameraInterpolate::IsActive()) {
        m_CameraInTransition = false;
        engine::FadeFromLastFrame();
        DoActionsWhenTransitionCompleted();
    }
    UpdateSandboxMenu();
    UpdatePan();
    Sandbox::UpdateManual();
    EventEditor::UpdateManual();
    UpdateBridgeLooks();
    Budget::UpdateManual();
    ShowLevelName();
    MarkFirstFault();
}

void GameStateSandbox::LateUpdateManual() {
    Sandbox::LateUpdateManual();
    if (!m_CameraInTransition) Blueprint::ManualUpdate();
}

bool GameStateSandbox::AllowedToPanCameraWithMouse() {
    return (Sandbox::m_AllowedToPanCamera || GameInput::IsDown(BindingType::PAN_WITH_MOUSE)) &&
           !SandboxSelectionSet::SelectionFollowsMouse();
}

void GameStateSandbox::DoActionsRegardlessOfTransition() {
    SetCameraCullingMasks();
    GameUI& ui = *GameUI::m_Instance;
    ui.m_SandboxMenu->Object().SetActive(true);
    ui.m_EventEditor->Object().SetActive(true);
    if (ui.m_SandboxEditRampSpline->IsActiveAndEnabled()) ui.m_SandboxEditRampSpline->ExitSplineEditMode();
    if (ui.m_SandboxEditCustomShapeTools->IsActiveAndEnabled())
        ui.m_SandboxEditCustomShapeTools->ExitCustomShapeEditToolsMode();
    GameUIBase::m_Grid->SetActive(true);
    engine::Quality::SetShadows(false);

    DesaturateBridge();
    Cameras::DisableDesaturationPostFX();
    Cameras::DisableThemePostProcessing();
    SandboxItems::EnableOutlines();
    Theme::DisableSky();
    Theme::EnableBuildModeLighting();
    TerrainIslands::DisableLights();
}

void GameStateSandbox::DesaturateBridge() {
    BridgeJoints::MakeGreyScale();
    BridgeJoints::HideSplitUI();
    BridgeJoints::HideHoverUI();
    BridgeJoints::DisableJointCaps();
    BridgeEdges::HideJointSelectorUI();
    Pistons::HideAllUI();
    BridgeSprings::HideAllUI();
}

void GameStateSandbox::DoActionsWhenTransitionCompleted() {
    DoActionsRegardlessOfTransition();
    BridgeJoints::UnHideAllUI();
    ZedAxisVehicles::Enable();
    MaybeSubmitWorkshopLevel();
}

void GameStateSandbox::SetCameraCullingMasks() {
    using namespace Utils;
    constexpr uint32_t BridgeParts =
        EDGE_LAYER_MASK | PISTON_LAYER_MASK | SPRING_LAYER_MASK | JOINT_LAYER_MASK;
    constexpr uint32_t Handles = CUSTOM_SHAPE_VERT_LAYER_MASK | SPLINE_CONTROL_POINT_MASK |
                                 CUSTOM_SHAPE_PIN_LAYER_MASK | CUSTOM_SHAPE_ANCHOR_LAYER_MASK;
    Cameras::SetCullingMasks(BridgeParts, TERRAIN_LAYER_MASK,
                             FOREGROUND_LAYER_MASK | OUTLINE_LAYER_MASK | Handles);
    // Only runs are recorded for replays.
    Cameras::ReplayCamera()->m_CullingMask = {0};
}

void GameStateSandbox::SetAmbientLightingColor() {
    engine::Sky::SetAmbient(engine::Sky::PlainAmbient);
}

void GameStateSandbox::SetCameraBackgroundColor() {
    Cameras::MainCamera()->m_BackgroundColor = GameUIBase::m_Instance->m_BlueprintBackgroundColor;
}

// Frames the level so that the menu at the right doesn't cover it. In the view for building, the menu would
// cover the right bank and the flags.
void GameStateSandbox::FrameLevelBesideMenu() {
    PointsOfView::SnapTo(PointOfViewType::BUILD);
    const engine::Element& menu = *GameUI::m_Instance->m_SandboxMenu->Object().Get<engine::Element>();
    const float freeFraction = 1.0f - menu.Size().x / menu.ParentElement()->Size().x;
    const float size = Cameras::GetOrthographicSize();
    const float wider = std::min(size / freeFraction, GameSettings::MaxOrthographicSize());
    Cameras::SetOrthographicSize(wider);
    // Keep the left edge and the foot of the banks where they are on the screen.
    const engine::Vector2 fromCorner(size * engine::Screen::Aspect(), Cameras::MainTransform().Position().y);
    Cameras::MainTransform().Translate(fromCorner * (wider / size - 1.0f));
    // Use the additional height to place the road above the event editor, in case that is opened.
    constexpr float MinHeightOfRoad = 0.4f;
    const float lowest = Cameras::MainTransform().Position().y + wider * (2.0f * MinHeightOfRoad - 1.0f);
    const float lift =
        engine::Clamp(lowest - PointsOfView::GetBookendsMidPointY(), 0.0f, 2.0f * (wider - size));
    Cameras::MainTransform().Translate(engine::Vector2(0.0f, -lift));
    m_ViewBesideMenu = PointsOfView::GetCurrentView();
    PointsOfView::UpdatePivotBasedOnCamera();
    Bridge::RefreshZoomDependentVisibility();
}

void GameStateSandbox::PanTo(const SandboxItem& item) {
    constexpr float MaxShown = 5.0f;  // of a long item, only the near end has to be visible
    const engine::Box box = item.Bounds();
    if (box.extents == engine::Vector3()) return;  // a stage of the hydraulics has no place in the level
    const engine::Rect area = FreeArea();
    const float behindMenu = std::min(box.Max().x, box.Min().x + MaxShown) - area.Max().x;
    const float outside = std::max(box.Min().x, box.Max().x - MaxShown) - area.x;
    m_RemainingPan = {behindMenu > 0.0f ? behindMenu : std::min(outside, 0.0f), 0.0f};
}

void GameStateSandbox::PanToNewItem(const SandboxItem& item) {
    PanTo(item);
    const float middle = item.Bounds().center.y;
    const engine::Rect area = FreeArea();
    m_RemainingPan.y = middle - engine::Clamp(middle, area.y, area.Max().y);
}

void GameStateSandbox::UpdateSandboxMenu() {
    GameUI& ui = *GameUI::m_Instance;
    const size_t numSelected = SandboxSelectionSet::m_Items.size();
    ui.m_SandboxMenu->Object().SetActive(numSelected > 0 && !m_CameraInTransition);
    engine::Element& events = *ui.m_EventEditor->Object().Get<engine::Element>();
    const engine::Vector2 size = events.Size(), offset = events.HighOffset() - events.LowOffset();
    const float menuWidth = ui.m_SandboxMenu->Object().Get<engine::Element>()->Size().x;
    events.SetSize({size.x - offset.x - (numSelected == 1 ? menuWidth : 0.0f), size.y});
}

void GameStateSandbox::MaybeSubmitWorkshopLevel() {
    if (!WorkshopSubmit::m_RanSimulation) return;
    if (WorkshopSubmit::m_SimulationPassed) {
        const auto layout = SandboxLayout::SerializeToProxies();
        WorkshopSubmit::SetTags(WorkshopSubmit::m_AutoPlay);
        WorkshopSubmit::Submit(WorkshopPreview::m_PreviewBytes, *layout);
    } else {
        PopUpWarning::Display(Localize::Get("WARN_WORKSHOP_SIM_FAIL"));
    }
    WorkshopSubmit::m_RanSimulation = false;
}

engine::ParticleSystem* GameStateSandbox::InstantiateErrorFX() {
    engine::SceneObject& effect = engine::SceneObject::Copy(*Prefabs::Instance().m_FillError);
    // Time stands still in the editor, so let the effect run in real time.
    effect.KeepAcrossScenes();
    for (auto* system : effect.GetAllBelow<engine::ParticleSystem>(engine::InactiveToo))
        system->m_IsUnscaled = true;
    return effect.GetBelow<engine::ParticleSystem>(engine::InactiveToo);
}

// Does nothing while the effect is still playing: it first finishes its pulse where it is.
void GameStateSandbox::MaybePlayErrorEffectAtPosition(engine::Vector3 pos) {
    if (m_ErrorParticleSystem->IsPlaying() || IsNoPosition(pos)) return;
    m_ErrorParticleSystem->GetTransform().SetPosition(pos);
    m_ErrorParticleSystem->Play();
}

void GameStateSandbox::StopErrorFX() {
    if (!m_ErrorParticleSystem) return;
    m_ErrorParticleSystem->Stop();
    m_ErrorParticleSystem->Clear();
}
