#pragma once

#include <cstdint>

// What the game is doing. GameStateManager hands each frame to the code of the current state.
enum class GameState : int32_t {
    INVALID = 0,
    VALIDATE_LEADERBOARD = 1,     // checks a submitted score, without a window
    LOADING_LEVEL_IMMEDIATE = 2,  // between two levels
    MAIN_MENU = 3,
    BUILD = 4,
    SANDBOX = 5,  // the level editor
    SIM = 6,      // the run, in which the bridge is tested
};

// Where the current level comes from. SANDBOX is a level that the player edits.
enum class GameMode : int32_t { CAMPAIGN = 0, SANDBOX = 1, WORKSHOP = 2 };

// The state that the game is in. Any code may read it or ask for another one; GameStateManager makes the
// change.
class CurrentState {
  public:
    static GameState GetState() { return m_GameState; }
    static GameState GetPendingState() { return m_PendingGameState; }

    // Requests a state for the next frame. If there are several requests, the last one counts. A request made
    // during the change itself, from the Enter or Exit of a state, has no effect.
    static void SwitchToState(GameState state) { m_PendingGameState = state; }

  protected:
    static inline GameState m_GameState = GameState::INVALID;
    static inline GameState m_PendingGameState = GameState::INVALID;  // INVALID while no change is requested
};

// The mode of the current level. Whoever opens a level sets it.
class CurrentMode {
  public:
    static GameMode GetGameMode() { return m_GameMode; }
    static void SetGameMode(GameMode mode) { m_GameMode = mode; }
    static bool GameModeIsCampaignOrWorkshop() { return m_GameMode != GameMode::SANDBOX; }

  protected:
    static inline GameMode m_GameMode = GameMode::CAMPAIGN;
};
