/*
 * Keeps unlocked achievements and stats in the profile and passes unlocks on to Google Play.
 * Unlock writes to both places whether or not the player is signed in, so the local list can still
 * answer HasUnlocked after signing out.
 */
#include "progress/AchievementData.h"

#include "engine/core/EnumMemberCount.h"
#include "engine/core/Time.h"
#include "online/platform/GooglePlayServicesAchievements.h"
#include "online/platform/GooglePlayServicesManager.h"
#include "progress/Profile.h"

// Stops the build if the enum and the count differ, because loops over all achievements run up to
// this count.
static_assert(AchievementData::NUM_ACHIEVEMENTS == engine::EnumMemberCount<AchievementData::Achievement>);

namespace {

// The text keys are numbered from 01: achievement 0 has "ACH_NAME_01".
std::string AchievementText(const std::string& keyPrefix, AchievementData::Achievement achievement) {
    const int number = static_cast<int>(achievement) + 1;
    // Pads to two digits: achievement 8 ends in "09", achievement 9 in "10".
    return Localize::Get(keyPrefix + (number < 10 ? "0" : "") + std::to_string(number));
}

}  // namespace

bool AchievementData::HasUnlocked(Achievement achievement) {
    if (GooglePlayServicesManager::SignedIn())
        return GooglePlayServicesAchievements::HasUnlocked(achievement);
    return Profile::m_LocalAchievementIDsUnlockedList.contains(static_cast<int>(achievement));
}

void AchievementData::Unlock(Achievement achievement) {
    GooglePlayServicesAchievements::Unlock(achievement);
    const int number = static_cast<int>(achievement);
    // An existing entry keeps its first unlock time, and the profile is saved only when an entry
    // is new.
    if (Profile::m_LocalAchievementIDsUnlockedList.try_emplace(number, engine::Time::LocalTicks()).second)
        Profile::Save();
}

void AchievementData::SetStat(const std::string& name, int value) {
    // Changes the value in memory only and does not save the profile.
    Profile::m_LocalAchievementStats[name] = value;
}

// Nothing calls this at present.
int AchievementData::GetStat(const std::string& name) {
    const auto found = Profile::m_LocalAchievementStats.find(name);
    return found == Profile::m_LocalAchievementStats.end() ? 0 : found->second;
}

std::string AchievementData::GetLocalizedName(Achievement achievement) {
    return AchievementText("ACH_NAME_", achievement);
}

std::string AchievementData::GetLocalizedDescription(Achievement achievement) {
    return AchievementText("ACH_DESC_", achievement);
}
