#include "progress/CampaignTutorial.h"

#include "game/GameStateManager.h"
#include "progress/Campaign.h"

bool CampaignTutorial::IsRunning() {
    return !m_LevelId.empty() && Campaign::m_CurrentLevel && Campaign::m_CurrentLevel->m_Id == m_LevelId &&
           GameStateManager::GetState() != GameState::MAIN_MENU;
}
