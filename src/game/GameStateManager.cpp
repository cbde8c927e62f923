#include "game/GameStateManager.h"

void GameStateManager::SwitchToStateImmediate(GameState state) {
    m_PreviousGameState = m_GameState;
    m_GameState = state;
    m_PendingGameState = GameState::INVALID;
}

void GameStateManager::UpdateManual() {
    if (m_PendingGameState != GameState::INVALID) SwitchToStateImmediate(m_PendingGameState);
}
