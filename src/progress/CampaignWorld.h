#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignLevelStatus.h"

// The levels of one place, each list in playing order.
struct CampaignWorld {
    std::string m_Id;
    engine::TextKey m_DisplayNameLocID;
    std::string m_ThemeName;
    std::vector<engine::Color> m_Colors;  // the three by which the menu shows it: ground, sky, highlight
    std::vector<CampaignLevel> m_Levels;
    std::vector<CampaignLevel> m_ChallengeLevels;
    std::vector<CampaignLevel> m_MainMenuLevels;  // these play behind the main menu

    bool IsSecretWorld() const;

    // The first two ask for the best grade in every main or challenge level. An empty list counts as done.
    bool IsChallengeModeUnlocked() const;
    bool IsChallengeModeComplete() const;
    bool HasPassedAllLevels() const;
    bool HasPassedAllChallengeLevels() const;
    float GetPercentComplete() const;  // 0 for an empty list
    float GetPercentChallengesComplete() const;
    static int GetNumPartsComplete(CampaignLevelStatus status);  // of the three that a level has
    FIELDS(CampaignWorld)
};
