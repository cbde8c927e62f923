/*
 * Looks up a small set of functions for the current game state and routes state changes and frame
 * calls through it. A requested state waits in m_PendingGameState until the next UpdateManual,
 * where ChangeState runs the old state's exit, updates the state fields and runs the new state's
 * enter. The three update methods then serve whichever state is in m_GameState, so a new state
 * needs its own case in GetCallbacks to receive calls.
 */
#include "foundation/GameStateManager.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "foundation/GameManager.h"
#include "game/GameStateMainMenu.h"
#include "game/GameStateSandbox.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "level/themes/ThemeTransition.h"
#include "online/platform/GooglePlayServicesCloudSave.h"
#include "online/rankings/LeaderboardValidate.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "saves/slots/BridgePreviewMaker.h"
#include "sim/GameStateSim.h"
#include "ui/GameUI.h"
#include "ui/build/Panel_Recenter.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

namespace {

// The functions of one state. Null if the state has nothing to do at that point.
struct StateCallbacks {
    void (*enter)(GameState prevState) = nullptr;
    void (*exit)(GameState nextState) = nullptr;
    void (*update)() = nullptr;
    void (*fixedUpdate)() = nullptr;
    void (*lateUpdate)() = nullptr;
    bool (*allowsPanning)() = nullptr;
    // Read by GetDefaultPointOfViewType: true selects the view type stored in the profile, false
    // the BUILD view.
    bool usesSimView = false;
};

StateCallbacks GetCallbacks(GameState state) {
    switch (state) {
        case GameState::VALIDATE_LEADERBOARD:
            return {.update = LeaderboardValidate::ProcessDownload};
        case GameState::LOADING_LEVEL_IMMEDIATE:
            // Returning an empty set here, instead of leaving the switch, keeps this state from
            // logging the error below.
            return {};
        case GameState::MAIN_MENU:
            return {.enter = GameStateMainMenu::Enter,
                    .exit = GameStateMainMenu::Exit,
                    .update = GameStateMainMenu::UpdateManual,
                    .fixedUpdate = GameStateMainMenu::FixedUpdateManual,
                    .usesSimView = true};
        case GameState::BUILD:
            return {.enter = GameStateBuild::Enter,
                    .exit = GameStateBuild::Exit,
                    .update = GameStateBuild::UpdateManual,
                    .fixedUpdate = GameStateBuild::FixedUpdateManual,
                    .lateUpdate = GameStateBuild::LateUpdateManual,
                    .allowsPanning = GameStateBuild::AllowedToPanCameraWithMouse};
        // No fixedUpdate is set, because the sandbox's FixedUpdateManual is empty.
        case GameState::SANDBOX:
            return {.enter = GameStateSandbox::Enter,
                    .exit = GameStateSandbox::Exit,
                    .update = GameStateSandbox::UpdateManual,
                    .lateUpdate = GameStateSandbox::LateUpdateManual,
                    .allowsPanning = GameStateSandbox::AllowedToPanCameraWithMouse};
        case GameState::SIM:
            return {.enter = GameStateSim::Enter,
                    .exit = GameStateSim::Exit,
                    .update = GameStateSim::UpdateManual,
                    .fixedUpdate = GameStateSim::FixedUpdateManual,
                    .lateUpdate = GameStateSim::LateUpdateManual,
                    .allowsPanning = GameStateSim::AllowedToPanCameraWithMouse,
                    .usesSimView = true};
        case GameState::INVALID:
            break;
    }
    engine::LogError("Unsupported game state: " + engine::NameOf(GameStateManager::GetState()));
    return {};
}

}  // namespace

void GameStateManager::Init() {
    // With INVALID as the current state, the first change calls no exit.
    m_GameState = m_PrevGameState = m_PendingGameState = GameState::INVALID;
}

void GameStateManager::SwitchToStateImmediate(GameState state) {
    // Cleared before the change, so a request that exit or enter makes meanwhile is kept for the
    // next UpdateManual.
    m_PendingGameState = GameState::INVALID;
    ChangeState(state);
}

void GameStateManager::ChangeState(GameState state) {
    // Asking for the current state does nothing, so this can't restart a state.
    if (state == m_GameState) return;
    // The order decides what the callbacks see. From BUILD to SIM, exit(SIM) runs while
    // m_GameState is still BUILD, then enter(BUILD) runs with m_GameState already SIM and
    // m_PrevGameState BUILD.
    ExitState(m_GameState, state);
    m_PrevGameState = m_GameState;
    m_GameState = state;
    EnterState(state, m_PrevGameState);
}

void GameStateManager::ExitState(GameState currentState, GameState nextState) {
    // INVALID has no callbacks, and looking them up would log an error.
    if (currentState == GameState::INVALID) return;  // only at the start of the game
    if (const auto exit = GetCallbacks(currentState).exit) exit(nextState);
}

void GameStateManager::EnterState(GameState newState, GameState prevState) {
    if (const auto enter = GetCallbacks(newState).enter) enter(prevState);
}

void GameStateManager::UpdateManual() {
    // The change comes first, so the shared updates and the state's own update below already work
    // with the new state.
    if (m_PendingGameState != GameState::INVALID) {
        ChangeState(m_PendingGameState);
        m_PendingGameState = GameState::INVALID;
    }
    ThemeTransition::UpdateManual();
    PointsOfView::ReframeIfAspectRatioChanged();
    GameUI::m_Instance->m_Recenter->UpdateManual();
    BridgePreviewMaker::UpdateManual();
    GooglePlayServicesCloudSave::UpdateManual();
    if (GameManager::GetGameMode() == GameMode::CAMPAIGN) Campaign::UpdateManual();
    Cameras::UpdatePIPCamera();
    if (const auto update = GetCallbacks(m_GameState).update) update();
    GameStateCommonInput::BufferEarlyKeys();
}

void GameStateManager::FixedUpdateManual() {
    if (const auto fixedUpdate = GetCallbacks(m_GameState).fixedUpdate) fixedUpdate();
}

void GameStateManager::LateUpdateManual() {
    // Looked up afresh, so if update has switched the state immediately, the new state gets this
    // call in the same frame.
    if (const auto lateUpdate = GetCallbacks(m_GameState).lateUpdate) lateUpdate();
}

bool GameStateManager::AllowedToLoad() {
    return m_GameState == GameState::BUILD || m_GameState == GameState::SANDBOX;
}

bool GameStateManager::AllowedToSave() {
    return AllowedToLoad();
}

bool GameStateManager::AllowedToPanCameraWithMouse() {
    const auto allowsPanning = GetCallbacks(m_GameState).allowsPanning;
    // A state without this callback, such as MAIN_MENU, never allows panning.
    return allowsPanning && allowsPanning();
}

PointOfViewType GameStateManager::GetDefaultPointOfViewType() {
    return GetCallbacks(m_GameState).usesSimView ? Profile::m_PointOfViewType : PointOfViewType::BUILD;
}

void GameStateManager::OnLayoutLoaded() {
    // These are told whichever state is current, since they keep data about the level between
    // visits. The sandbox, for example, forgets here that it should restore its camera.
    GameStateBuild::OnLayoutLoaded();
    GameStateSim::OnLayoutLoaded();
    GameStateSandbox::OnLayoutLoaded();
}
