#pragma once

#include "game/GameState.h"

// What the game is doing: building, simulating, and so on.
class GameStateManager {
  public:
    static inline GameState m_GameState = GameState::INVALID;
    static inline GameState m_PreviousGameState = GameState::INVALID;
    static inline GameState m_PendingGameState = GameState::INVALID;

    static GameState GetState() { return m_GameState; }
    // At the start of the next frame.
    static void SwitchToState(GameState state) { m_PendingGameState = state; }
    static void SwitchToStateImmediate(GameState state);
    static void UpdateManual();
};
