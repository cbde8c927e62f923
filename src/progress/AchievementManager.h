#pragma once

#include <map>
#include <string>
#include <vector>

#include "foundation/ScopedState.h"
#include "progress/AchievementData.h"

struct CampaignWorld;

// Decides after each run which achievements the player's progress has earned, and unlocks them.
class AchievementManager {
  public:
    using Achievement = AchievementData::Achievement;
    struct ProgressValues {
        int progress = 0;
        int total = 0;  // 0 when already unlocked, or not earned step by step
    };

    // Call after the run's grade has been written to the campaign's progress.
    static void DoEndLevelActions(bool levelPassed);
    static void UnlockAchievement(Achievement achievement);
    static bool ShouldShowAchievementPopup(Achievement achievement);
    static bool IsStatBasedAchievement(Achievement achievement);
    static ProgressValues GetProgressValues(Achievement achievement);

    static void UpdateLevelCompletionStats();
    static void UpdatePossibleAchievementsThisLevel();
    static void CheckAchievements();
    static int GetStat(const std::string& name);
    static void SetStat(const std::string& name, int value);  // ignores an unknown name

    static bool CurrentLevelInWorld(const CampaignWorld* world);
    static bool CurrentLevelIsChallenge();
    static bool LastLevelUnlockedAchievement(Achievement achievement);

  private:
    // Counters by name, recomputed from the campaign's progress by UpdateLevelCompletionStats.
    static inline std::map<std::string, int> m_StatsDictionary;
    // Achievements that the last run's level can have contributed to. A stat-based achievement that isn't
    // listed here is unlocked without a pop-up.
    static inline RunScoped<std::vector<Achievement>> m_PossibleAchievementsThisLevel{};
};
