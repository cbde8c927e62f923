#pragma once

#include "foundation/GameState.h"

enum class PointOfViewType : int;

// Switches between the game's states, and hands each frame to the current one. Every switch is allowed; it is
// up to the callers to do what makes sense.
class GameStateManager {
  public:
    static inline GameState m_PrevGameState = GameState::INVALID;

    static void Init();
    static GameState GetState() { return m_GameState; }
    static GameState GetPendingState() { return m_PendingGameState; }  // INVALID if no change is requested
    static GameState GetPrevState() { return m_PrevGameState; }
    // Requests a state for the next frame. If there are several requests, the last one counts. A request made
    // during the change itself, from the Enter or Exit of a state, has no effect.
    static void SwitchToState(GameState state) { m_PendingGameState = state; }
    static void SwitchToStateImmediate(GameState state);  // also drops a pending request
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

  private:
    static inline GameState m_GameState = GameState::INVALID;
    static inline GameState m_PendingGameState = GameState::INVALID;
};
