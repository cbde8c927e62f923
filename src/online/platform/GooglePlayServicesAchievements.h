#pragma once

#include <map>
#include <string>

#include "progress/AchievementData.h"

// The achievements as the phone's game services know them.
class GooglePlayServicesAchievements {
  public:
    // The platform's name for each achievement, by its number.
    static const char* const m_AchievementIDs[AchievementData::NUM_ACHIEVEMENTS];
    static inline std::map<std::string, double> m_PercentComplete;

    static void Init();
    static void Unlock(AchievementData::Achievement achievement);
    static bool HasUnlocked(AchievementData::Achievement achievement);
};
