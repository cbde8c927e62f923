/*
 * Runs the state in which the bridge is built: it prepares the scene on entry, drives tools,
 * hovering and markers each frame, and tidies up on exit. Enter handles load requests first and
 * then takes one of two ways: from the sandbox it keeps the view, otherwise it also places the
 * camera. The flag for a moving camera links the methods: while it is set, UpdateManual skips the
 * input and only remembers a press, and once the camera arrives it runs the remaining entry
 * actions. Exit completes begun work before the bridge is stored, and decides whether the next
 * entry restores the view.
 */
#include "game/build/GameStateBuild.h"

#include <limits>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/Blueprint.h"
#include "level/Sandbox.h"
#include "level/SandboxItems.h"
#include "level/SandboxSettings.h"
#include "level/WorldBounds.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/rankings/LeaderboardValidate.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "saves/SandboxLayout.h"
#include "sim/events/EventTimelines.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "streaming/KeloTwitchSuggestion.h"
#include "ui/GameUI.h"
#include "ui/build/Panel_Recenter.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/help/Tips.h"
#include "ui/menus/ActivePanels.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_History.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/GameUIBase.h"
#include "view/PointsOfView.h"

namespace {

// In a workshop campaign the next level is found from the id of the item played last. If there is
// no such item, nothing is loaded and the current level stays.
void LoadNextLevel() {
    if (!CampaignWorkshop::IsPlayingACampaign())
        Campaign::LoadNextLevel();
    else if (Workshop::m_LastPlayedWorkshopItem)
        CampaignWorkshop::LoadNextLevel(Workshop::m_LastPlayedWorkshopItem->id);
}

// Completes everything that the player has begun, so that it is part of the run and of the saved bridge.
void FinalizeBuildTools() {
    // The filling comes first, while the trace is still there; the calls below turn tracing off
    // and clear its line.
    BridgeTrace::CompleteFillingInstantly();
    Bridge::CancelSelection();
    SliderDrag::ForceSliderRelease();
    BridgeTrace::TurnOffTracing();
    BridgeTrace::ClearDraggingHandles();
    BridgeTrace::ClearTraceLine();
    BridgeJointSelectors::CancelCircle();
    GameToolMode::SetMode(GameToolModeType::BUILD);  // with the eraser, this ends its undo step
}

// The joint that was pressed while the camera was still moving back from a run.
LevelScoped<engine::Ref<BridgeJoint>> BufferedJoint{};

// Each new press replaces the joint of the one before, so only the last press during the camera's
// movement counts.
void BufferEarlyPress() {
    if (GameInput::JustPressed(BindingType::DRAW_BUILD_PAN) && ActivePanels::None())
        BufferedJoint =
            BridgeJointPlacement::GetClosestJointIntersectingScreenPos(GameInput::GetMousePosition());
}

// If the button is still held when the camera arrives, the drag begins at the joint that was pressed.
void StartBufferedDrag() {
    // The exchange empties the buffer even if the button is up by now, so an old press can't start
    // a drag later.
    BridgeJoint* joint = std::exchange(BufferedJoint, {});
    if (joint && GameInput::IsDown(BindingType::DRAW_BUILD_PAN))
        BridgeJointPlacement::SelectJointForDrag(*joint);
}

void MaybeShowHydroTutorialLaterPopup() {
    if (std::exchange(GameStateBuild::m_ShowHydroTutorialLaterPopup, false))
        PopUpWarning::DisplayGoodNews(Localize::Get("POPUP_TUTORIAL_HYDRAULICS_LATER"));
}

}  // namespace

void GameStateBuild::Enter(GameState prevState) {
    const GameUI& ui = *GameUI::m_Instance;
    // This comes before the rest so that the steps below work on the level and the bridge that
    // were asked for.
    HandleLoadRequests();
    if (prevState == GameState::SANDBOX) Budget::ApplyLevelLimits();
    EnableUI();
    Cameras::MainCamera()->m_BackgroundColor = ui.m_BuildModeBackgroundColor;
    BridgeTrace::UnHide();
    Vehicles::TurnWheelFillMeshesOn();
    ZedAxisVehicles::PositionAtStartingZ();
    BridgeEdges::SetOriginalColor();

    GameToolMode::SetMode(GameToolModeType::BUILD);
    GameUIBase::SetPointerMode(PointerMode::NORMAL);
    ui.m_Materials->SetMaterialIconsAlpha();
    ui.m_Materials->Update();  // so that the first picture doesn't show the last tool
    ui.m_KeloTwitchMain->ClearWindowMovement();
    ui.m_TopBar->UpdateLevelNavButtons();
    GameStateCommonInput::DisableMousePanIfButtonDown();
    WorldBounds::Hide();
    HydraulicsController::RestoreDisableNewAdditionsState();
    // A release that was to be ignored in an earlier visit must not swallow the first selection of
    // this one.
    m_ignoreNextSelection = false;
    if (!SandboxSettings::m_HydraulicControllerEnabled) BridgeEdges::ClampJointSelectorsToTwoWay();

    // Returning here skips EnterWithCamera, and with it the camera's movement and the level info
    // panel.
    if (prevState == GameState::SANDBOX) return EnterFromSandbox();
    if (prevState == GameState::SIM)
        for (Vehicle* vehicle : Vehicles::m_Vehicles) vehicle->SyncPositionAndRotation();
    EnterWithCamera();
}

// Each request is cleared once it is taken, so that the next entry doesn't repeat it. Before a
// suggestion is loaded, the current bridge can still be auto-saved.
void GameStateBuild::HandleLoadRequests() {
    const GameUI& ui = *GameUI::m_Instance;
    if (m_LoadNextLevelOnEnter) LoadNextLevel();
    m_LoadNextLevelOnEnter = false;
    if (const auto suggestion = std::exchange(m_LoadSuggestionOnEnter, nullptr)) {
        ui.m_KeloTwitchBridge->MaybeAutoSaveCurrentBridge();
        KeloTwitch::LoadSuggestion(suggestion);
    }
    if (const auto autoSave = std::exchange(m_LoadAutoSaveOnEnter, nullptr)) {
        ui.m_KeloTwitchMain->m_HistoryPanel->SelectAutoSave(*autoSave);
        Bridge::ClearAndLoad(autoSave->m_BridgeSaveData);
    }
}

// Keeps the view of the level editor, and makes the edited level the one that is played.
void GameStateBuild::EnterFromSandbox() {
    DoActionsRegardlessOfTransition();
    BridgeJoints::UnHideAllUI();
    BridgeJoints::UnHideSplitUI();
    BridgeJointSelectors::RefreshVisibility();
    Pistons::UnHideAllUI();
    BridgeSprings::UnHideAllUI();
    UpdatePolygonShapes();
    BridgeCheat::OnBridgeChanged();  // the player may have removed what made the bridge illegal
    Sandbox::m_CurrentLayoutData = SandboxLayout::SerializeToProxies();
    engine::SkipDrawingThisFrame();  // in a large level, all this has taken long enough
}

void GameStateBuild::EnterWithCamera() {
    // Exit sets this flag when a run starts, and OnLayoutLoaded clears it. After a run the camera
    // therefore moves back to the view that Exit stored, and UpdateManual calls the completing
    // actions when it arrives. Otherwise the view changes at once, and they are called right here.
    if (m_RestoreCamera) {
        PointsOfView::RotateTo(PointOfViewType::BUILD_CUSTOM, GameSettings::TransitionTimeSeconds());
        m_CameraInTransition = true;
    } else {
        PointsOfView::SnapTo(PointOfViewType::BUILD);
        DoActionsWhenTransitionCompleted();
    }
    const bool viewersPlay = KeloTwitch::m_StreamStarted && Profile::m_TwitchAutoPlay;
    // If the tutorial or the viewers prevent the panel, the request isn't used up here; Exit drops
    // it. If the panel opens, the tip is requested as well and waits in MaybeOpenLevelTip until
    // the panel is closed.
    if (m_ShowLevelInfoPanelOnEnter && !CampaignTutorial::IsRunning() && !viewersPlay) {
        ShowLevelInfoPanel();
        m_ShowLevelInfoPanelOnEnter = false;
        m_ShowLevelTip = true;
    }
    engine::Time::SetScale(0.0f);
    m_HoverSandboxItem = nullptr;
    // The largest float lies after any real time, so the time since this start stays negative
    // until a hover sets a new one.
    m_HoverStartTime = std::numeric_limits<float>::max();
}

void GameStateBuild::Exit(GameState nextState) {
    // This must come before StoreStateBeforeSimulation and AutoSave, which would otherwise take a
    // half-finished bridge.
    FinalizeBuildTools();
    HydraulicsController::SaveDisableNewAdditionsState();
    if (nextState == GameState::SIM) {
        Bridge::StoreStateBeforeSimulation();
        // This may load something for the run, so the state is stored before it.
        KeloTwitchAutoPlay::MaybeLoadForSimulation();
    }
    TerrainIslands::DisableOutlines();
    CustomShapes::RemoveOverrideColor();
    Pillars::RemoveOverrideColor();

    // The view is stored on every exit, but the next entry returns to it only after a run, and
    // only if no layout was loaded in between.
    m_RestoreCamera = nextState == GameState::SIM;
    PointsOfView::StoreCurrentView(PointOfViewType::BUILD_CUSTOM);
    GameUI::ClosePanelsWhenSwitchingModes();
    GameUI::m_Instance->m_Recenter->Object().SetActive(false);
    UnDesaturateAllVehiclesFlagsAndCheckpoints();
    DestroyFirstBreakBox();
    Cameras::AbortRecording();
    Cameras::TurnOnMSAA();
    GameManager::AutoSave();
    // The player can leave while the camera is still moving. A flag left set would make a later
    // visit wait for a movement that isn't its own.
    m_ShowLevelInfoPanelOnEnter = m_ShowLevelTip = m_CameraInTransition = false;
}

void GameStateBuild::UpdateManual() {
    MaybeOpenLevelTip();
    // This comes before the input below, so the player can already act in the frame in which the
    // camera arrives. The buffered drag starts last, after the actions that complete the entry.
    if (m_CameraInTransition && !CameraInterpolate::IsActive()) {
        m_CameraInTransition = false;
        engine::FadeFromLastFrame();
        DoActionsWhenTransitionCompleted();
        StartBufferedDrag();
    }
    // The flag is tested again because the block above may just have cleared it. In that frame
    // ProcessInput handles a press, and nothing is buffered.
    if (m_CameraInTransition) BufferEarlyPress();
    // A press of Escape does only one thing: if something was selected, it doesn't also open the menu.
    const bool hadSelection = !BridgeSelectionSet::IsEmpty();
    if (!m_CameraInTransition && !GameStateCommonInput::IgnoreKeyboardInput()) {
        ProcessInput();
        GameStateCommonInput::Process();
        // Stored after ProcessInput, which thus still finds the count from the last time input was
        // processed. With one finger down before and two now, it sees 1 here while the platform
        // reports 2.
        m_TouchCountPreviousFrame = static_cast<int>(engine::Input::Touches().size());
    }
    CancelDragWithoutRelease();
    // The selection was noted before ProcessInput, because by now it may have been cleared.
    if (!hadSelection && engine::Input::WentDown(engine::KeyCode::Escape))
        GameStateCommonInput::ProcessEscapeKeypress();

    Bridge::UpdateManual();
    BridgeJointSelectors::UpdateManual();
    GameToolMode::UpdateManual();
    EventTimelines::UpdateManual();
    SandboxItems::UpdateManual();
    Budget::UpdateManual();
    ClipboardManager::UpdateManual();  // after the budget, on which its plan depends
    if (!m_CameraInTransition) Blueprint::ManualUpdate();

    UpdateHoverItems();
    UpdateHoverEdge();
    UpdateHoverSliders();
    UpdateHoverVisibility();
    UpdateFirstBreak();
    LeaderboardValidate::ProcessBuildMode();
    MaybeShowHydroTutorialLaterPopup();
}

void GameStateBuild::MaybeOpenLevelTip() {
    // Outside the campaign the request simply stays set without effect until Exit clears it.
    if (!m_ShowLevelTip || GameManager::GetGameMode() != GameMode::CAMPAIGN || !Campaign::m_CurrentLevel)
        return;
    // The early returns here and below keep the request, so the tip is tried again each frame
    // until the panel and the pop-ups are gone.
    if (GameUI::m_Instance->m_LevelInfo->Object().IsActiveInTree()) return;
    if (PopUpMessage::IsActive() || PopUpWarning::IsActive()) return;
    Tips::OpenAutomatically(Campaign::m_CurrentLevel);
    m_ShowLevelTip = false;
}

void GameStateBuild::LateUpdateManual() {
    SandboxItems::LateUpdateManual();
    BridgeJointSelectors::LateUpdateManual();
    CampaignTutorial::LateUpdateManual();
}

void GameStateBuild::FixedUpdateManual() {
    Bridge::FixedUpdateManual();
}

void GameStateBuild::OnLayoutLoaded() {
    UpdatePolygonShapes();
    // A layout can be loaded before the user interface exists.
    if (GameUI::m_Instance) GameUI::m_Instance->m_Materials->SetMaterialIconsAlpha();
    // If the player is already building, no panel is requested. In other states the request waits
    // for the next entry through EnterWithCamera.
    if (GameStateManager::GetState() == GameState::BUILD)
        WorldBounds::Hide();
    else
        m_ShowLevelInfoPanelOnEnter = true;
    // The stored view belongs to the previous layout, so the next entry starts from the standard
    // view.
    m_RestoreCamera = false;
}

void GameStateBuild::UpdatePolygonShapes() {
    TerrainIslands::UpdatePolygonShapes();
    Vehicles::UpdatePolygonShapes();
    ZedAxisVehicles::UpdatePolygonShapes();
    Rocks::UpdatePolygonShapes();
    SupportPillars::UpdatePolygonShapes();
    FlyingObjects::UpdatePolygonShapes();
    CustomShapes::UpdatePolygonShapes();
}

// Modes other than campaign and workshop open nothing, and only the campaign records which level
// was shown.
void GameStateBuild::ShowLevelInfoPanel() {
    if (GameManager::GetGameMode() == GameMode::CAMPAIGN) {
        m_LastLevelInfoShown = Campaign::m_CurrentLevel;
        GameUI::m_Instance->m_LevelInfo->Open();
    }
    if (GameManager::GetGameMode() == GameMode::WORKSHOP) GameUI::m_Instance->m_LevelInfoWorkshop->Open();
}

bool GameStateBuild::AllowedToPanCameraWithMouse() {
    if (BridgeTrace::IsTracingActive() && BridgeTrace::TracingFollowsMouse()) return false;
    // A joint picked for placement blocks panning unless the binding for panning is held. Even
    // then the last test applies: a joint that is being moved forbids it.
    if (BridgeJointPlacement::m_SelectedJoint && !GameInput::IsDown(BindingType::PAN_WITH_MOUSE))
        return false;
    return !BridgeJointMovement::m_SelectedJoint;
}
