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
    // To change the state, call SwitchToState (CurrentState), which does it at the start of the next frame.
    // SwitchToStateImmediate does it now, and drops a pending request.
    static void SwitchToStateImmediate(GameState state);
    // Changes the state without calling Exit and Enter, for callers that do this themselves.
    static void BashState(GameState state) { m_GameState = state; }
    static void ChangeState(GameState state);  // calls Exit of the old state and Enter of the new one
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
