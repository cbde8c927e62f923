#pragma once

#include <string>

#include "progress/CampaignLevelState.h"

// The state of every campaign level that the player has opened. Grades only ever rise.
struct CampaignProgress {
    CampaignLevelStates m_State;
    bool m_WinMessageHasBeenShown = false;

    CampaignLevelState* GetCampaignLevelState(const std::string& levelId);
    void AddLevel(const std::string& levelId);
    void MarkLevelAsCompleted(const std::string& levelId, CampaignLevelStatus status);
    void Merge(const CampaignLevelStates& states);  // takes over what got further here
    void Reset();

    CampaignLevelStatus GetLevelStatus(const std::string& levelId) const;
    bool HasCompletedLevel(const std::string& levelId) const;
    bool HasCompletedLevelUnderBudget(const std::string& levelId) const;
    bool HasCompletedLevelUnderBudgetNoBreaks(const std::string& levelId) const;
    int GetNumCompletedLevels() const;
    bool HasCompletedAllLevels(int numLevels) const { return numLevels == GetNumCompletedLevels(); }
    int GetNumSecondsToComplete(const std::string& levelId) const;
};
