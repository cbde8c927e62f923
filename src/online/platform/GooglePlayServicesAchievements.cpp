/*
 * Reports achievements to the platform's game services, and keeps the known percentages in a map
 * from which HasUnlocked answers without asking the platform. Init refills the map from the
 * platform, and Unlock adds to it once a report is accepted. An id that isn't in the map counts as
 * locked.
 */
#include "online/platform/GooglePlayServicesAchievements.h"

#include "engine/platform/GameServices.h"
#include "online/platform/PlatformLog.h"

using engine::GameServices;

namespace {

constexpr double CompletePercent = 100.0;

}  // namespace

// The ids have to match those registered with the platform. Achievements for replays and the workshop aren't
// registered there.
const char* const GooglePlayServicesAchievements::m_AchievementIDs[] = {
    "tutorial",   "half_budget",        "no_hydraulics",  "NOT_USED",
    "NOT_USED",   "NOT_USED",           "challenge",      "challenge_world",
    "all_worlds", "all_worlds_perfect", "pine_mountains", "pine_mountains_perfect",
    "volcano",    "volcano_perfect",    "savanna",        "savanna_perfect",
    "western",    "western_perfect",    "zen_gardens",    "zen_gardens_perfect",
    "steampunk",  "steampunk_perfect",
};

void GooglePlayServicesAchievements::Init() {
    PlatformLog::Write(" GooglePlayServicesAchievements Init called at " + PlatformLog::Now());
    m_PercentComplete.clear();
    if (!GameServices::instance) return;
    GameServices::instance->LoadAchievements([](const std::vector<GameServices::Achievement>& achievements) {
        // Keeps an existing entry, so that a 100 stored by Unlock while the list was loading isn't
        // replaced by an older value.
        for (const auto& [id, percent] : achievements) m_PercentComplete.try_emplace(id, percent);
    });
}

void GooglePlayServicesAchievements::Unlock(AchievementData::Achievement achievement) {
    if (!GameServices::instance) return;
    const char* id = m_AchievementIDs[static_cast<int>(achievement)];
    GameServices::instance->ReportProgress({id, CompletePercent}, [id](bool accepted) {
        // Recorded only on acceptance, so a refused report leaves the achievement locked here. The
        // captured `id` points into the static table and stays valid.
        if (accepted) m_PercentComplete[id] = CompletePercent;
    });
}

bool GooglePlayServicesAchievements::HasUnlocked(AchievementData::Achievement achievement) {
    const auto found = m_PercentComplete.find(m_AchievementIDs[static_cast<int>(achievement)]);
    // Partial progress, such as 50, doesn't count as unlocked.
    return found != m_PercentComplete.end() && found->second == CompletePercent;
}
