/*
 * Maps each tutorial to its layout file and tells whether one is being played.
 */
#include "progress/CampaignTutorial.h"

#include "engine/core/Files.h"
#include "game/GameStateManager.h"
#include "progress/Campaign.h"

std::string CampaignTutorial::GetLayoutFilename(TutorialType type) {
    return type == TutorialType::Basic ? "TutorialNew.layout" : "TutorialHydraulics.layout";
}

bool CampaignTutorial::IsShipped(TutorialType type) {
    return engine::FileExists(engine::JoinPath(Campaign::GetLevelsPath(), GetLayoutFilename(type)));
}

// The current level stays set in the main menu, so its id alone isn't enough.
bool CampaignTutorial::IsRunning() {
    return !m_LevelId.empty() && Campaign::m_CurrentLevel && Campaign::m_CurrentLevel->m_Id == m_LevelId &&
           GameStateManager::GetState() != GameState::MAIN_MENU;
}
