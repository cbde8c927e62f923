#pragma once

#include "foundation/GameState.h"
#include "view/PointOfViewType.h"

// Switches between the game's states, and hands each frame to the current one. Every switch is allowed; it is
// up to the callers to do what makes sense.
class GameStateManager : public CurrentState {
  public:
    static inline GameState m_PrevGameState = GameState::INVALID;

    static void Init();
    static GameState GetPrevState() { return m_PrevGameState; }
    static void SwitchToStateImmediate(GameState state);
    // Changes the state without calling Exit and Enter, for callers that do this themselves.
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
