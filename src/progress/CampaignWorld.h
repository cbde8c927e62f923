#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "progress/CampaignLevel.h"
#include "progress/CampaignLevelStatus.h"

// One world of the campaign: a theme and its levels, each list in playing order.
struct CampaignWorld {
    std::string m_Id;
    engine::TextKey m_DisplayNameLocID;
    std::string m_ThemeName;
    std::vector<engine::Color> m_Colors;  // three, for the campaign menu: ground, sky, highlight
    std::vector<CampaignLevel> m_Levels;
    std::vector<CampaignLevel> m_ChallengeLevels;
    std::vector<CampaignLevel> m_MainMenuLevels;  // run in the background of the main menu

    bool IsSecretWorld() const;

    // Challenge mode is unlocked by the best grade in every main level, and complete with the best grade in
    // every challenge. An empty list of levels counts as done, here and in the two functions below.
    bool IsChallengeModeUnlocked() const;
    bool IsChallengeModeComplete() const;
    bool HasPassedAllLevels() const;
    bool HasPassedAllChallengeLevels() const;
    float GetPercentComplete() const;  // 0 if there are no such levels
    float GetPercentChallengesComplete() const;
    static int GetNumPartsComplete(CampaignLevelStatus status);  // the marks that this grade is worth, 0 to 3
    FIELDS(CampaignWorld)
};
