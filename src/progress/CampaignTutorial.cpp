#include "progress/CampaignTutorial.h"

#include "game/GameStateManager.h"
#include "progress/Campaign.h"

bool CampaignTutorial::IsRunning() {
    return !m_LevelId.empty() && Campaign::m_CurrentLevelId == m_LevelId &&
           GameStateManager::GetState() != GameState::MAIN_MENU;
}
