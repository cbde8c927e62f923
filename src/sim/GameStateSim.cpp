/*
 * Drives one test run of a bridge, from entering the state to leaving it. Enter resets the run's
 * state and prepares the level, the view and the sound. The run itself begins in
 * FixedUpdateManual, once the camera has arrived and no other state is pending. From then on the
 * fixed steps move the simulation and judge it, while the frame updates handle input, the camera
 * and the clock in m_ElapsedSeconds. Exit saves the result, removes what the run has left and, on
 * the way back to building or the sandbox, restores the bridge and the level.
 */
#include "sim/GameStateSim.h"

#include <algorithm>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/StressSamples.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "engine/picking/BoxCollider.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "foundation/PendingPopUps.h"
#include "foundation/ScopedState.h"
#include "game/CustomEvents.h"
#include "game/input/GameStateCommonInput.h"
#include "input/GameInput.h"
#include "level/Sandbox.h"
#include "level/SandboxSettings.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "online/rankings/LeaderboardValidate.h"
#include "online/workshop/WorkshopSubmit.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/TriggerCallbackManager.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "sim/water/WaterSplash.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "ui/GameUI.h"
#include "ui/build/Panel_Recenter.h"
#include "ui/build/bars/Panel_PointOfView.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "view/AsyncCapture.h"
#include "view/CameraControl.h"
#include "view/CameraInterpolate.h"
#include "view/Cameras.h"
#include "view/CinemaCamera.h"
#include "view/PointsOfView.h"
#include "view/ScreenMessage.h"
#include "view/audio/AudioEmitters.h"
#include "view/audio/AudioMixerManager.h"

namespace Time = engine::Time;

bool GameStateSim::IsSimulatingWithoutPassOrFail() {
    return !m_LevelPassed && !m_LevelFailed && Bridge::IsSimulating();
}

void GameStateSim::Pause() {
    Time::SetScale(0.0f);
}

// Leaves the time scale alone while m_PausedSim of the top bar is set, so a run that was paused
// there doesn't go on when another pause ends.
void GameStateSim::UnPause() {
    if (!GameUI::m_Instance->m_TopBar->m_PausedSim) Time::SetScale(Bridge::GetTimeScaleForSimulation());
}

void GameStateSim::Enter(GameState) {
    // Comes first, so that the verdict, the cost and the clock of the last run are gone before the
    // steps below set up the new one.
    ResetScopedState(StateScope::Run);
    EnableUI();
    SetCameraCullingMasks();
    SetWaterProperties();
    SetAmbientLightingColor();
    InitCamera();
    TriggerCallbackManager::OnEnterSim();
    GroupSelect::Cancel();
    Checkpoints::ResetHeartbeatTimer();
    GameUI::m_Instance->m_TopBar->UpdateLevelNavButtons();
    HideBuildTools();
    ShowFinishedBridge();
    BridgeJoints::RefreshCaps();
    ShowScenery();
    Theme::PlayAmbientAudio();
    Vehicles::TurnWheelFillMeshesOff();
    KeloTwitch::MarkLastLoadedSuggestionAsSimulated(KeloTwitch::m_BridgeHashForSimulation);
    KeloTwitchAutoPlay::EnterSimulation();
    AudioEmitters::PlayAll();
    TerrainIslands::EnableLights();
    AdjustTerrainIslandsToPreventZFighting();
    AdjustCustomShapesToPreventZFighting();
    MaybeHideTerrain();
    MaybeEnableGreenScreen();
    if (!SandboxSettings::m_HydraulicControllerEnabled) BridgeEdges::ClampJointSelectorsToTwoWay();
    m_LastSimLevelId = GameManager::GetLevelId();
    // Runs of a stream can start by themselves behind the pause menu.
    if (GameManager::IsPaused()) return Pause();
    Bridge::SetTimeScaleForSimulation();
    AudioMixerManager::UnPauseSimulationSFX();  // the last run may have ended while it was paused
}

void GameStateSim::Exit(GameState nextState) {
    // Must come before CleanUpRun, which clears m_RunSimulationBeforeSubmit: SaveResult needs that
    // flag to recognize a test run for the workshop. It must also come before
    // ConsumeUnlockMessage, because RecordPass sets m_NewlyMastered. If the result has been saved
    // already, or there is no verdict, it does nothing.
    SaveResult();
    // Usually the dialog at the end has shown the message already.
    if (const std::string message = ConsumeUnlockMessage(); !message.empty())
        PendingPopUps::Add({[message] { return message; }, true});
    if (CameraControl* control = CameraControl::instance()) control->isSimActive = false;
    // Keeps only a view that the player chose for this level: not that of a screenshot, not one
    // after another level was loaded, and not one that was following the vehicles.
    if (!m_TakingScreenshotForAutoSave && !m_SkipBridgeRestoreOnExit && !m_CameraFollowsVehicles) StoreView();
    GameUI::ClosePanelsWhenSwitchingModes();
    Theme::StopAmbientAudio();
    m_DisplayLevelEndDialogTimer = NOT_ARMED;
    Time::SetScale(1.0f);
    CleanUpRun();

    const bool backToLevel = nextState == GameState::BUILD || nextState == GameState::SANDBOX;
    if (backToLevel && !m_SkipBridgeRestoreOnExit) {
        engine::FadeFromLastFrame();  // vehicles and broken pieces go back to their places at once
        Bridge::RevertToStateBeforeSimulation();
        Sandbox::Restore();
        KeloTwitchAutoPlay::OnBridgeRestored();
    }
    AudioMixerManager::StopSimulationSFX();
    Cameras::PauseRecording();

    // These are plain statics that ResetScopedState doesn't cover, so they are reset by hand,
    // after their last use above.
    m_SkipBridgeRestoreOnExit = m_TakingScreenshotForAutoSave = m_CameraInTransition = false;
    if (GameUI::m_Instance) GameUI::m_Instance->m_TopBar->m_PausedSim = false;
}

void GameStateSim::EndSimulation() {
    TriggerCallbackManager::OnExitSim();
    CustomShapes::ShowStaticPins();
    Bridge::EndSimulation();
    ZedAxisVehicles::UnlinkFromCuttingPlane();
    ZedAxisVehicles::Disable();
}

void GameStateSim::CleanUpRun() {
    EndSimulation();
    Checkpoints::ResetScale();
    KeloTwitchAutoPlay::Stop();
    AudioEmitters::StopAll();
    WaterBlocks::ResetRipples();
    WaterSplash::DestroyAll();
    if (GameUI::m_Instance) {
        GameUI::m_Instance->m_Recenter->Object().SetActive(false);
        ScreenMessage::m_TopCenter->ClearMessage();  // the message was about the run
    }
    WorkshopSubmit::m_RunSimulationBeforeSubmit = false;
}

void GameStateSim::UpdateManual() {
    if (m_TakingScreenshotForAutoSave) return;
    // FixedUpdateManual waits for this flag to fall before it starts the run. Until then, input is
    // ignored too.
    if (!CameraInterpolate::IsActive()) m_CameraInTransition = false;
    if (!m_CameraInTransition && !GameStateCommonInput::IgnoreKeyboardInput()) {
        ProcessInput();
        GameStateCommonInput::Process();
    }
    if (!Bridge::IsSimulating()) return;
    Vehicles::UpdateManual();
    ZedAxisVehicles::UpdateManual();
    Bridge::UpdateManual();
    // Counts unscaled time, so the speed of the run doesn't matter: 10 seconds of watching add 10,
    // also at double speed.
    if (!GameManager::IsPaused()) m_ElapsedSeconds += Time::UnscaledFrameTime();
}

void GameStateSim::ProcessInput() {
    // Handled before the check for the pause menu, so that Escape still works while the menu is
    // open. The other keys don't.
    if (engine::Input::WentDown(engine::KeyCode::Escape)) GameStateCommonInput::ProcessEscapeKeypress();
    if (GameManager::IsPaused()) return;
    GameUI& ui = *GameUI::m_Instance;
    if (GameInput::JustPressed(BindingType::START_SIM)) {
        ui.m_TopBar->OnClickExitSim();
        CampaignTutorial::DidExitSim();
    }
    if (GameInput::JustPressed(BindingType::PAUSE_SIM)) ui.m_TopBar->TogglePauseSim();
    if (GameInput::JustPressed(BindingType::CYCLE_SIM_VIEW)) ui.m_PointOfView->OnCycleView();
}

void GameStateSim::LateUpdateManual() {
    if (!m_CameraInTransition) CinemaCamera::UpdateManual();
    // The timer is armed only between the verdict and the dialog. DoLevelPassOrFailActions disarms
    // it, which also ends the following.
    if (m_LevelPassed && m_DisplayLevelEndDialogTimer != NOT_ARMED) FollowVehiclesAfterPass();
    CustomShapes::UpdateManual();
}

void GameStateSim::FixedUpdateManual() {
    // The test for a pending state keeps a new run from starting when the last one is over but the
    // switch to another state is still to come.
    if (!Bridge::IsSimulating() && !m_CameraInTransition &&
        GameStateManager::GetPendingState() == GameState::INVALID) {
        if (!CheckBridgeBeforeRun()) return;
        StartSimulation();
    }
    // The capture may become ready only after the run has begun, so this is tried at each step
    // until it succeeds. ResumeReplayRecording clears the flag, and the next step starts recording
    // again.
    if (Bridge::IsSimulating() && !m_RecordingReplayStarted && Profile::m_Replays &&
        Cameras::m_AsyncCapture && Cameras::m_AsyncCapture->m_Initialized) {
        Cameras::StartRecording();
        m_RecordingReplayStarted = true;
    }
    // Asked again, since StartSimulation may just have run. The step that starts a run thus also
    // advances it.
    if (Bridge::IsSimulating()) AdvanceRun();
    JudgeRun();
    if (LeaderboardValidate::IsRunning() && m_ElapsedSeconds > LeaderboardValidate::TIMEOUT_SECONDS)
        LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult::TIMED_OUT);
}

// Returns whether the run can start. Players may run a bridge that breaks the level's rules, but its result
// won't count. If a score is being validated, such a bridge fails at once.
bool GameStateSim::CheckBridgeBeforeRun() {
    Budget::MaybeRemoveForcedBudgets();
    // Rounded once and then kept for the whole run: 1234.6 becomes 1235. The events, the
    // leaderboards and the validation all report this number.
    m_BudgetUsed = engine::RoundToInt(Budget::CalculateBridgeCost());
    BridgeCheat::m_Cheated = BridgeCheat::CheckForCheating(static_cast<float>(m_BudgetUsed));
    // Outside a validation a cheated bridge may run, but SaveResult then skips RecordPass, and
    // ShowLeaderboardOfPass doesn't upload its cost.
    if (!LeaderboardValidate::IsRunning()) return true;
    if (!BridgeCheat::BridgeCostValid(m_BudgetUsed)) {
        engine::LogInfo("CHEAT: Bridge Cost of $" + std::to_string(m_BudgetUsed) + " is invalid");
        BridgeCheat::m_Cheated = true;
    }
    if (BridgeCheat::m_NumMaterialsUsed[BridgeMaterialType::BUNGINE_ROPE] > 0) {
        engine::LogInfo("CHEAT: No level offers Bungee Rope");
        BridgeCheat::m_Cheated = true;
    }
    if (BridgeCheat::m_Cheated) LeaderboardValidate::SendResultsAndQuit(LeaderboardValidateResult::FAIL);
    return !BridgeCheat::m_Cheated;
}

void GameStateSim::StartSimulation() {
    MaybeSaveProfile();
    TriggerCallbackManager::OnStartSimulation();
    Bridge::StartSimulation();
    m_SimStartedTime = Time::UnscaledNow();
    // Without vehicles the run never ends by itself.
    if (GameManager::GetGameMode() == GameMode::SANDBOX && Vehicles::m_Vehicles.empty())
        ScreenMessage::Show(ScreenMessageLocation::TOP_CENTER, Localize::Get("UI_NO_VEHICLES"), 10.0f);
    if (CanSendCustomEventForCampaignLevel())
        CustomEvents::SendLevelSimulated(Campaign::GetCurrentLayoutName());
    if (CameraControl* control = CameraControl::instance()) {
        control->isSimActive = true;
        control->Init(CalcBoundsForNewCameraController());
    }
}

void GameStateSim::AdvanceRun() {
    TriggerCallbackManager::SortAndProcessTriggerEvents();
    EventTimelines::FixedUpdate_Manual();
    Bridge::FixedUpdateManual();
    Vehicles::FixedUpdateManual();
    CustomShapes::FixedUpdateManual();
    ZedAxisVehicles::FixedUpdateManual();
    StressSamples::FixedUpdateManual();
}

// The profile is saved once for each level: at the first run, or with the first recovery copy of the bridge.
void GameStateSim::MaybeSaveProfile() {
    const CampaignLevel* level = Campaign::m_CurrentLevel;
    // A tutorial isn't stored as the last loaded level, and a validation leaves the player's
    // profile as it is.
    if (!level || level->IsTutorial() || LeaderboardValidate::IsRunning()) return;
    (level->m_IsChallenge ? Profile::m_LastLoadedCampaignChallengeLevelId
                          : Profile::m_LastLoadedCampaignLevelId) = level->m_Id;
    static std::string savedId;
    // The exchange stores the new id and returns the one before it, so only a change of level
    // saves. Runs of levels A, A, B save twice: the second run of A finds its own id.
    if (std::exchange(savedId, level->m_Id) != level->m_Id) Profile::Save();
}

Kelo::Math::Bounds2 GameStateSim::CalcBoundsForNewCameraController() {
    constexpr float Inset = 7.5f, Bottom = 5.0f, Headroom = 10.0f;
    engine::Box land;
    for (const TerrainIsland* terrain : TerrainIslands::m_Terrains)
        land.Include(terrain->m_BoxCollider->WorldBounds());
    // Land from x = -30 to 40 gives a range from -22.5 to 32.5.
    const float left = land.Min().x + Inset, right = land.Max().x - Inset;

    PointOfView::BoundsList things;
    PointOfView::AddVehiclesToBoundsList(things);
    PointOfView::AddVictoryFlagsToBoundsList(things);
    PointOfView::AddBookEndSpawnPointsToBoundsList(things);
    PointOfView::AddAllJointsToBoundsList_UsedByOrsel(things);
    // The top lies 10 above the highest thing and never below Bottom. A thing that reaches y = 12
    // gives 22; without things, or with one at y = -8, it stays at 5.
    float top = Bottom;
    for (const engine::Box& thing : things) top = std::max(top, thing.Max().y + Headroom);

    Kelo::Math::Bounds2 bounds;
    // On land narrower than twice the inset, left and right change places. Land from 0 to 12 gives
    // left = 7.5 and right = 4.5, so they are sorted to keep min below max.
    bounds.min = {std::min(left, right), Bottom};
    bounds.max = {std::max(left, right), top};
    return bounds;
}

// Nothing calls this at present.
void GameStateSim::DoMouseScrollWheel(float delta) {
    if (engine::Approximately(delta, 0.0f)) return;
    // Only the sign of delta counts, so each call changes the size by one unit within the limits.
    // At size 12, a delta of 0.3 gives 11, which zooms in.
    Cameras::SetOrthographicSize(engine::Clamp(Cameras::GetOrthographicSize() - engine::Sign(delta),
                                               GameSettings::MinOrthographicSize(),
                                               GameSettings::MaxOrthographicSize()));
    Bridge::RefreshZoomDependentVisibility();
}

// A double click on the right of the screen would make the run faster, on the left slower. Nothing calls this
// at present.
void GameStateSim::CheckForDoubleClick() {
    constexpr float MaxSeconds = 0.2f, Left = 0.4f, Right = 0.6f;
    if (!GameInput::GetMouseButtonDown(0)) return;
    const engine::Vector2 pixels = GameInput::GetMousePosition(), size = Cameras::MainCamera()->TargetSize();
    const engine::Vector2 position(pixels.x / size.x, pixels.y / size.y);
    // With 0.2 seconds or more since the stored click, this one counts as the first of a new pair.
    if (Time::RealNow() - m_LastClickTime >= MaxSeconds) {
        m_LastClickTime = Time::RealNow();
        m_LastClickViewportPos = position;
        return;
    }
    // Both clicks must be on the same side. On a screen 1000 pixels wide, that means beyond 600 or
    // below 400; clicks between these do nothing.
    if (position.x > Right && m_LastClickViewportPos.x > Right) GameUI::m_Instance->m_TopBar->OnFaster();
    if (position.x < Left && m_LastClickViewportPos.x < Left) GameUI::m_Instance->m_TopBar->OnSlower();
    // Forgets the pair, so that a quick third click starts a new one instead of changing the speed
    // again.
    m_LastClickTime = 0.0f;
}
