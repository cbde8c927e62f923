#include "game/GameStateManager.h"

void GameStateManager::SwitchToStateImmediate(GameState state) {
    m_PendingGameState = GameState::INVALID;
    ChangeState(state);
}

void GameStateManager::ChangeState(GameState state) {
    if (state == m_GameState) return;
    ExitState(m_GameState, state);
    m_PrevGameState = m_GameState;
    m_GameState = state;
    EnterState(state, m_PrevGameState);
}
