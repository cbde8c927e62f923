#pragma once

#include "game/GameState.h"
#include "view/PointOfViewType.h"

// Decides which state owns the frame. Any state may follow any other: the callers know what makes sense.
class GameStateManager {
  public:
    static inline GameState m_GameState = GameState::INVALID;
    static inline GameState m_PrevGameState = GameState::INVALID;
    static inline GameState m_PendingGameState = GameState::INVALID;  // INVALID: none

    static void Init();
    static GameState GetState() { return m_GameState; }
    static GameState GetPrevState() { return m_PrevGameState; }
    static GameState GetPendingState() { return m_PendingGameState; }

    // At the start of the next frame. The last request counts; one made while a state is entered or left is
    // lost.
    static void SwitchToState(GameState state) { m_PendingGameState = state; }
    static void SwitchToStateImmediate(GameState state);
    // Without leaving or entering anything: for who does both by hand.
    static void BashState(GameState state) { m_GameState = state; }
    static void ChangeState(GameState state);
    static void ExitState(GameState currentState, GameState nextState);
    static void EnterState(GameState newState, GameState prevState);

    static void UpdateManual();
    static void FixedUpdateManual();
    static void LateUpdateManual();

    static bool AllowedToLoad();
    static bool AllowedToSave();
    static bool AllowedToPanCameraWithMouse();
    static PointOfViewType GetDefaultPointOfViewType();
    static void OnLayoutLoaded();
};
