#pragma once

#include <string>

#include "progress/CampaignLevelState.h"

// The player's progress in every campaign level that was ever opened. Grades only rise.
struct CampaignProgress {
    CampaignLevelStates m_State;
    bool m_WinMessageHasBeenShown = false;

    // Null for a level that was never opened.
    CampaignLevelState* GetCampaignLevelState(const std::string& levelId);
    void AddLevel(const std::string& levelId);
    void MarkLevelAsCompleted(const std::string& levelId, CampaignLevelStatus status);
    // For each level, keeps whichever of the two states got further.
    void Merge(const CampaignLevelStates& states);
    void Reset();

    CampaignLevelStatus GetLevelStatus(const std::string& levelId) const;
    bool HasCompletedLevel(const std::string& levelId) const;
    bool HasCompletedLevelUnderBudget(const std::string& levelId) const;
    bool HasCompletedLevelUnderBudgetNoBreaks(const std::string& levelId) const;
    int GetNumCompletedLevels() const;
    bool HasCompletedAllLevels(int numLevels) const { return numLevels == GetNumCompletedLevels(); }
    int GetNumSecondsToComplete(const std::string& levelId) const;
};
