/*
 * Brings the game up, drives it frame by frame and ends it with the player's work saved.
 * StartManual runs the Init calls and chooses the first state; from then on the update methods
 * hand each frame to GameStateManager, whose current state also decides what the saving and
 * quitting code does. UpdateRecoveryCopy writes copies while the player builds, whereas
 * SaveAllAndWait saves at once and blocks until the writing is done. Quitting can take several
 * frames: WantsToQuit may refuse and leave a flag, and UpdateManual then quits later.
 */
#include "foundation/GameManager.h"

#include <clocale>

#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/platform/Quality.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "foundation/GamePersistentPath.h"
#include "foundation/GameSettings.h"
#include "foundation/GameStateManager.h"
#include "foundation/Localize.h"
#include "game/Version.h"
#include "input/Bindings.h"
#include "level/Sandbox.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/ramps/Spline.h"
#include "online/client/TnManager.h"
#include "online/rankings/LeaderboardValidate.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "saves/RecoveryCopy.h"
#include "saves/SaveRetryQueue.h"
#include "saves/slots/BridgePreviewMaker.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "sim/GameStateSim.h"
#include "sim/water/WaterBlockMeshPool.h"
#include "streaming/KeloTwitch.h"
#include "ui/GameUI.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "view/Cameras.h"
#include "view/audio/Music.h"

namespace {

// A stream viewer's bridge must never take the place of the streamer's own. This also holds after the stream
// has stopped, as it does when the game ends. Tutorials begin with their own bridge each time.
bool IsOwnBridgeOnScreen() {
    return !KeloTwitch::IsLoadedSuggestionOnScreen() && !GameManager::IsCurrentLevelTutorial();
}

// Called every frame. IsDue hears each time whether this is a good moment, also when it isn't, and
// the kind of copy is chosen only once one is due.
void UpdateRecoveryCopy() {
    const GameState state = GameStateManager::GetState();
    const bool isWorking =
        (state == GameState::BUILD || state == GameState::SANDBOX) && !LeaderboardValidate::IsRunning();
    // While the mouse button is held or a trace is filling, the bridge may be half changed, so the
    // copy waits.
    const bool isBusy = engine::Input::IsMouseHeld(0) || BridgeTrace::IsFilling();
    if (!RecoveryCopy::IsDue(isWorking && !isBusy)) return;
    if (GameManager::GetGameMode() == GameMode::SANDBOX) return RecoveryCopy::WriteLevel();
    // With nothing but anchors there is no bridge to copy. An earlier copy is left alone here,
    // while AutoSave deletes it in the same case.
    if (!IsOwnBridgeOnScreen() || BridgeJoints::GetNumActiveNonAnchorJoints() == 0) return;
    RecoveryCopy::WriteBridge();
    GameStateSim::MaybeSaveProfile();
}

}  // namespace

void GameManager::AwakeManual() {
    std::setlocale(LC_NUMERIC, "C");  // decimal point in every language
    SetGameMode(GameMode::CAMPAIGN);
    engine::Window::SetQuitHandler(WantsToQuit);
    // An interrupt skips the questions to the player, because nobody may be there to answer them.
    engine::Window::SetInterruptHandler(QuitWithoutConfirmation);
    engine::Screen::SetMaySleep(false);
}

// The order matters: later calls use what earlier ones have set up.
void GameManager::StartManual() {
    GameStateManager::Init();
    WorldBounds::Init(GameSettings::WorldWidth(), GameSettings::WorldMinY(), GameSettings::WorldMaxY());
    GameToolMode::Init();
    Bindings::Init();
    Profile::ApplyStoredBindings();
    Cameras::Init();
    // The scene Boot has already done this, unless the game was started without it.
    if (!Profile::ProfileReadAttempted()) {
        // Paths, quality and campaign have to be set up before the profile is read.
        CallBeforeProfileInitialized();
        Profile::Init();
        Profile::Load();
        Profile::LoadCampaignProgress();
    }
    Profile::LoadLeaderboardsProgress();
    Profile::Apply();
    Version::Init();
    GameUI::Init();
    ClipboardManager::Init();
    Bridge::Init();
    BridgeEdges::Init();
    BridgeMaterials::Init();
    BridgeJointPlacement::Init();
    BridgeJointMovement::Init();
    BridgeJointSelectors::Init();
    // Takes the arc shape from the profile, so the profile must be loaded by now.
    BridgeTrace::Init(Profile::m_ArcShape);
    BridgePreviewMaker::Init();
    BridgeCheat::Init();
    Sandbox::Init();
    SandboxItems::Init();
    Spline::Init();
    Budget::Init();
    CampaignWorlds::Init();
    Music::Init();
    WaterBlockMeshPool::Init();
    // Reads the version label of GameUI, so it can't move above GameUI::Init.
    LogCurrentVersion();
    LoadFirstLevel();
    Music::Start();
}

void GameManager::CallBeforeProfileInitialized() {
    GamePersistentPath::Init();
    SetDefaultQualityLevel();
    Campaign::Init();
}

void GameManager::SetDefaultQualityLevel() {
    // Levels count from 0, so the highest is one less than their number: with 6 levels it is 5.
    engine::Quality::SetLevel(engine::Quality::LevelCount - 1);
}

void GameManager::LogCurrentVersion() {
    const std::string version = GameUI::m_Instance->m_Version->Text();
    if (!version.empty()) engine::LogInfo(">>> GAME VERSION: " + version);
}

void GameManager::LoadFirstLevel() {
    // Only a player who hasn't played the tutorial yet is taken straight into a level.
    if (Profile::m_PlayedTutorial) return GameStateManager::SwitchToStateImmediate(GameState::MAIN_MENU);
    LeaveLevel();
    CampaignWorld* world = CampaignWorlds::GetWorldByIndex(0);
    // The tests run from left to right: front() is reached only if the world exists and has
    // levels.
    if (!world || world->m_Levels.empty() || !Campaign::LoadLevel(&world->m_Levels.front())) {
        engine::LogWarning("The first level can't be loaded, so the game begins with the main menu");
        return GameStateManager::SwitchToStateImmediate(GameState::MAIN_MENU);
    }
    SetGameMode(GameMode::CAMPAIGN);
    GameStateManager::SwitchToState(GameState::BUILD);
}

void GameManager::LeaveLevel() {
    // Leaving BUILD or SANDBOX saves, so this has to happen before another level replaces the
    // current one.
    GameStateManager::SwitchToStateImmediate(GameState::LOADING_LEVEL_IMMEDIATE);
    GameUI::CloseAllWindows();
}

void GameManager::UpdateManual() {
    if (m_QuitWhenKeloTwitchStreamStopped && KeloTwitchStreamStopped()) {
        GameUI::m_Instance->m_Status->Object().SetActive(false);
        // Must be cleared before quitting, because WantsToQuit refuses every request while it is
        // set.
        m_QuitWhenKeloTwitchStreamStopped = false;
        QuitWithoutConfirmation();
    }
    PopUpWarning::DisplayNextPending();
    GameStateManager::UpdateManual();
    UpdateRecoveryCopy();
}

void GameManager::FixedUpdateManual() {
    GameStateManager::FixedUpdateManual();
}

void GameManager::LateUpdateManual() {
    GameStateManager::LateUpdateManual();
}

void GameManager::OnApplicationPause() {
    SaveAllAndWait();  // phones can end a game in the background without notice
    // If the pause menu is already open, it keeps its present form. The saving above happens in
    // either case.
    if (IsPaused()) return;
    Panel_PauseMenu& menu = *GameUI::m_Instance->m_PauseMenu;
    menu.Object().SetActive(true);
    menu.OnlyShowResume();
}

bool GameManager::IsPaused() {
    // Before GameUI has an instance, the game counts as not paused.
    return GameUI::m_Instance && GameUI::m_Instance->m_PauseMenu->IsActiveAndEnabled();
}

void GameManager::AutoSave() {
    if (LeaderboardValidate::IsRunning()) return;
    // A level of the player's own goes to the recovery copy, not to a save slot.
    if (m_GameMode == GameMode::SANDBOX) return RecoveryCopy::WriteLevel();
    if (!IsOwnBridgeOnScreen()) return;
    // An empty bridge isn't saved. Its recovery copy goes too, so that a bridge the player has
    // removed doesn't come back.
    if (BridgeJoints::GetNumActiveNonAnchorJoints() == 0) return RecoveryCopy::DeleteBridge();
    const std::string directory = BridgeSaveSlots::GetDirectoryForSaveSlot();
    const engine::AsyncSave saved = BridgeSaveSlots::SaveReserved(directory, ReservedSlot::AUTOSAVE);
    // The save is the precondition of the deletion, so the recovery copy isn't given up before the
    // autosave has taken its place.
    RecoveryCopy::DeleteBridge(saved.AsPrecondition());
}

void GameManager::SaveAllAndWait() {
    // In all other states there is nothing to save, because leaving BUILD and SANDBOX saves, too.
    const GameState state = GameStateManager::GetState();
    if (state == GameState::BUILD || state == GameState::SANDBOX) AutoSave();
    if (state == GameState::SIM) GameStateSim::SaveResult();
    // Retries come before the wait, so that the wait covers them as well.
    SaveRetryQueue::RetryAll();
    engine::AsyncSave::WaitForAll();
}

bool GameManager::WantsToQuit() {
    // The stream is already being stopped and UpdateManual will quit by itself, so further
    // requests are turned down until then.
    if (m_QuitWhenKeloTwitchStreamStopped) return false;
    engine::AsyncSave::WaitForAll();  // the changes that the player has just saved aren't unsaved any more
    const bool isBuilding = GameStateManager::GetState() == GameState::BUILD;
    // During a stream, only ask if unsaved changes to a level would be lost.
    if (!m_SkipQuitConfirmation && Sandbox::m_UnsavedChanges) {
        // The question is answered later, so this request is refused. If the player agrees, the
        // changes are discarded first and a new request follows.
        PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_EXIT_SANDBOX_LOSE_CHANGES"), [] {
            Sandbox::DiscardUnsavedChanges();
            QuitWithoutConfirmation();
        });
        return false;
    }
    if (!m_SkipQuitConfirmation && isBuilding && !KeloTwitch::m_StreamStarted) {
        PopUpMessage::Display(Localize::Get("POPUP_EXIT_GAME"), QuitWithoutConfirmation);
        return false;
    }
    // Reached only when there is nothing to ask or the questions are to be skipped.
    SaveAllAndWait();
    if (KeloTwitch::m_StreamStarted) {
        KeloTwitch::StopStreamSilent();
        m_QuitWhenKeloTwitchStreamStopped = true;
        // Unscaled time, so that the wait doesn't depend on the speed of the simulation.
        m_TimeKeloTwitchStreamStopIssued = engine::Time::UnscaledNow();
        GameUI::m_Instance->m_Status->Open(Localize::Get("UI_STATUS_STOPPING_TWITCH_STREAM"));
        return false;
    }
    if (TnManager::m_Instance) TnManager::m_Instance->DumpEndpointCounters();
    return true;
}

void GameManager::QuitWithoutConfirmation() {
    // Set before the request, so that WantsToQuit doesn't ask the player again.
    m_SkipQuitConfirmation = true;
    engine::Window::Quit();
}

// The game waits for the service's answer before it ends. Otherwise the request to stop the stream could get
// lost, and the viewers would go on building.
bool GameManager::KeloTwitchStreamStopped() {
    const float waited = engine::Time::UnscaledNow() - m_TimeKeloTwitchStreamStopIssued;
    // With a stop still pending, 2.9 seconds means wait and 3.1 means go on. Once nothing is
    // pending, the time no longer matters.
    return waited > MAX_SECONDS_FOR_KELO_TWITCH_STREAM_TO_STOP || !KeloTwitch::IsStopPending();
}
