#pragma once

#include <cstdint>

enum class GameState : int32_t {
    INVALID = 0,
    VALIDATE_LEADERBOARD = 1,
    LOADING_LEVEL_IMMEDIATE = 2,
    MAIN_MENU = 3,
    BUILD = 4,
    SANDBOX = 5,
    SIM = 6,
};

// Where the current level came from.
enum class GameMode : int32_t { CAMPAIGN = 0, SANDBOX = 1, WORKSHOP = 2 };

// The state that the game is in. Any code may read it or ask for another one; GameStateManager makes the
// change.
class CurrentState {
  public:
    static inline GameState m_GameState = GameState::INVALID;
    static inline GameState m_PendingGameState = GameState::INVALID;  // INVALID while no change is requested

    static GameState GetState() { return m_GameState; }
    static GameState GetPendingState() { return m_PendingGameState; }

    // The change happens at the start of the next frame, and the last request before that wins. A request
    // made while a state is being entered or left is lost.
    static void SwitchToState(GameState state) { m_PendingGameState = state; }
};

// The mode of the current level. Whoever opens a level sets it.
class CurrentMode {
  public:
    static inline GameMode m_GameMode = GameMode::CAMPAIGN;

    static GameMode GetGameMode() { return m_GameMode; }
    static void SetGameMode(GameMode mode) { m_GameMode = mode; }
    static bool GameModeIsCampaignOrWorkshop() { return m_GameMode != GameMode::SANDBOX; }
};
