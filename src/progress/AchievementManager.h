#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/Lives.h"
#include "progress/AchievementData.h"

struct CampaignWorld;

// Counts what the player has done and decides what that earns.
class AchievementManager {
  public:
    using Achievement = AchievementData::Achievement;
    struct ProgressValues {
        int progress = 0;
        int total = 0;  // 0 for what is unlocked, or is not earned step by step
    };

    static inline std::map<std::string, int> m_StatsDictionary;
    // What the level of the last run may have earned. Only these are worth a pop-up after it.
    static inline OfRun<std::vector<Achievement>> m_PossibleAchievementsThisLevel{};

    static void DoEndLevelActions(bool levelPassed);  // after the run's grade is in the progress
    static void UnlockAchievement(Achievement achievement);
    static bool ShouldShowAchievementPopup(Achievement achievement);
    static bool IsStatBasedAchievement(Achievement achievement);
    static ProgressValues GetProgressValues(Achievement achievement);

    static void UpdateLevelCompletionStats();
    static void UpdatePossibleAchievementsThisLevel();
    static void CheckAchievements();
    static int GetStat(const std::string& name);
    static void SetStat(const std::string& name, int value);  // an unknown name changes nothing

    static bool CurrentLevelInWorld(const CampaignWorld* world);
    static bool CurrentLevelIsChallenge();
    static bool LastLevelUnlockedAchievement(Achievement achievement);
};
