#pragma once

#include "foundation/GameState.h"
#include "view/PointOfViewType.h"

// Decides which state owns the frame. Any state may follow any other: the callers know what makes sense.
class GameStateManager : public CurrentState {
  public:
    static inline GameState m_PrevGameState = GameState::INVALID;

    static void Init();
    static GameState GetPrevState() { return m_PrevGameState; }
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
