#pragma once

#include <map>
#include <string>

#include "progress/AchievementData.h"

// Unlocks achievements in the phone's game services.
class GooglePlayServicesAchievements {
  public:
    // The platform's ids, indexed by AchievementData::Achievement.
    static const char* const m_AchievementIDs[AchievementData::NUM_ACHIEVEMENTS];
    static inline std::map<std::string, double> m_PercentComplete;  // by the platform's id

    static void Init();
    static void Unlock(AchievementData::Achievement achievement);
    static bool HasUnlocked(AchievementData::Achievement achievement);
};
