/*
 * Decides at the end of a level which achievements have been earned, and reports progress towards
 * those that need many levels. DoEndLevelActions first notes which achievements the level could
 * have earned, then recounts all stats from the campaign progress, which unlocks whatever has
 * reached its total. After a passed level it also checks the achievements that depend on the
 * bridge, the budget or the workshop. The stats and the list of possible achievements are kept
 * between calls, and the list must be filled before the recount, because the pop-ups depend on it.
 */
#include "progress/AchievementManager.h"

#include <algorithm>

#include "bridge/BridgeCheat.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "foundation/GameManager.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/platform/GooglePlayServicesManager.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"
#include "ui/GameUI.h"
#include "ui/menus/achievements/Panel_AchievementPopup.h"

namespace {

using enum AchievementData::Achievement;

// Each of the five open worlds counts twice: once for its main levels, once for its challenges.
constexpr int WorldsToComplete = 10;
constexpr const char* ChallengesStat = "NumChallengesCompleted";
constexpr const char* ChallengeWorldsStat = "NumChallengeWorldsCompleted";
constexpr const char* WorldsStat = "NumMainAndChallengeWorldsCompleted";
constexpr const char* PerfectWorldsStat = "NumMainAndChallengeWorldsCompletedUnderBudgetNoBreaks";

// Ties a campaign world to its two achievements and to the names of the stats that count towards
// them.
struct WorldAchievements {
    const char* worldId;
    const char* statPrefix;
    AchievementData::Achievement complete;
    AchievementData::Achievement perfect;

    // The prefix "NumSavanna" gives "NumSavannaLevelsCompleted", and PerfectStat adds
    // "UnderBudgetNoBreaks" to that.
    std::string CompleteStat() const { return std::string(statPrefix) + "LevelsCompleted"; }
    std::string PerfectStat() const { return CompleteStat() + "UnderBudgetNoBreaks"; }
};

// Counting, progress and the list of possible achievements all walk this table, so a world without
// a row here has no achievements of its own. The order of the rows does not matter.
constexpr WorldAchievements AchievementsOfWorlds[] = {
    {CampaignWorlds::PINE_MOUNTAINS_ID, "NumPineMountains", PineMountains_Complete,
     PineMountains_UnderBudgetNoBreaks},
    {CampaignWorlds::SAVANNA_ID, "NumSavanna", Savanna_Complete, Savanna_UnderBudgetNoBreaks},
    {CampaignWorlds::VOLCANO_ID, "NumVolcano", Volcano_Complete, Volcano_UnderBudgetNoBreaks},
    {CampaignWorlds::WESTERN_ID, "NumWestern", Western_Complete, Western_UnderBudgetNoBreaks},
    {CampaignWorlds::ZENGARDENS_ID, "NumZenGardens", ZenGardens_Complete, ZenGardens_UnderBudgetNoBreaks},
    {CampaignWorlds::STEAMPUNK_ID, "NumSteampunk", Steampunk_Complete, Steampunk_UnderBudgetNoBreaks},
};

// Takes the test as a pointer to a member of CampaignProgress, so that completed and perfect
// levels are counted by the same code.
int CountLevels(const std::vector<CampaignLevel>& levels,
                bool (CampaignProgress::*isCounted)(const std::string&) const) {
    return static_cast<int>(std::ranges::count_if(levels, [isCounted](const CampaignLevel& level) {
        return (Campaign::m_CampaignProgress.*isCounted)(level.m_Id);
    }));
}

// Counts everything afresh from the campaign progress instead of adding to old values, so calling
// it repeatedly cannot count a level twice.
std::map<std::string, int> CountStats() {
    std::map<std::string, int> stats{
        {ChallengesStat, 0}, {ChallengeWorldsStat, 0}, {WorldsStat, 0}, {PerfectWorldsStat, 0}};
    for (const WorldAchievements& entry : AchievementsOfWorlds) {
        // A world that cannot be found still gets its two stats, with the value 0.
        const CampaignWorld* world = CampaignWorlds::GetWorldById(entry.worldId);
        stats[entry.CompleteStat()] =
            world ? CountLevels(world->m_Levels, &CampaignProgress::HasCompletedLevel) : 0;
        stats[entry.PerfectStat()] =
            world ? CountLevels(world->m_Levels, &CampaignProgress::HasCompletedLevelUnderBudgetNoBreaks) : 0;
    }
    for (const CampaignWorld& world : CampaignWorlds::Instance().m_Worlds) {
        stats[ChallengesStat] += CountLevels(world.m_ChallengeLevels, &CampaignProgress::HasCompletedLevel);
        // Secret worlds add to the number of completed challenges above, but not to the world
        // totals below.
        if (world.IsSecretWorld()) continue;
        stats[ChallengeWorldsStat] += world.HasPassedAllChallengeLevels();
        // Each test adds 0 or 1, so a world gives up to 2. Three worlds finished entirely and one
        // with only its main levels done make 3 * 2 + 1 = 7 of the 10 in WorldsToComplete.
        stats[WorldsStat] += world.HasPassedAllLevels() + world.HasPassedAllChallengeLevels();
        stats[PerfectWorldsStat] += world.IsChallengeModeUnlocked() + world.IsChallengeModeComplete();
    }
    return stats;
}

bool IsPlayingNonTutorialLevel() {
    return GameManager::GetGameMode() == GameMode::CAMPAIGN && Campaign::m_CurrentLevel &&
           !Campaign::m_CurrentLevel->IsTutorial();
}

bool BridgeHasPistons() {
    return std::ranges::any_of(BridgeEdges::m_Edges, [](const BridgeEdge* edge) {
        return edge->IsActiveAndEnabled() && edge->GetMaterialType() == BridgeMaterialType::HYDRAULICS;
    });
}

// A budget at the maximum does not count as a limit, so such levels are left out. The division is
// done in float: a cost of 6000 from 12000 is exactly 0.5 and still counts. A budget of zero gives
// infinity or NaN, and neither passes.
bool CostsAtMostHalfTheBudget() {
    return Budget::m_CashBudget < Budget::MAX_CASH_BUDGET &&
           Budget::m_BridgeCost / static_cast<float>(Budget::m_CashBudget) <= 0.5f;
}

bool HasSolvedWorkshopCampaign() {
    if (!CampaignWorkshop::IsPlayingACampaign() || !Workshop::m_LastPlayedCampaign) return false;
    return std::ranges::all_of(Workshop::m_LastPlayedCampaign->items, [](const auto& item) {
        // An item counts as solved only if it has an entry and the status there is not NONE.
        const auto solved = Workshop::m_SolvedLevelIds.find(item->id);
        return solved != Workshop::m_SolvedLevelIds.end() && solved->second != CampaignLevelStatus::NONE;
    });
}

}  // namespace

void AchievementManager::DoEndLevelActions(bool levelPassed) {
    // After cheating nothing is updated at all, not even the stats.
    if (BridgeCheat::m_Cheated) return;
    // Must come before the recount, which can unlock achievements and then looks in this list to
    // decide on a pop-up.
    UpdatePossibleAchievementsThisLevel();
    UpdateLevelCompletionStats();
    // The stats are brought up to date after a failed level too, but what follows needs a pass.
    if (!levelPassed) return;
    if (IsPlayingNonTutorialLevel()) {
        // Applies only where the level offered hydraulics in the first place.
        if (Budget::m_HydraulicBudget > 0 && !BridgeHasPistons())
            UnlockAchievement(HydraulicLevel_NoHydraulicsUsed);
        if (CostsAtMostHalfTheBudget()) UnlockAchievement(UnderBudget_FiftyPercent);
    }
    if (GameManager::GetGameMode() == GameMode::WORKSHOP) {
        UnlockAchievement(BeatLevel_Workshop);
        if (HasSolvedWorkshopCampaign()) UnlockAchievement(BeatCampaign_Workshop);
    }
    // These look at the totals of the whole campaign, not at the level just played, so passing any
    // level can unlock them.
    if (GetStat(ChallengesStat) > 0) UnlockAchievement(BeatLevel_Challenge);
    if (GetStat(ChallengeWorldsStat) > 0) UnlockAchievement(BeatCampaign_Challenge);
}

void AchievementManager::UnlockAchievement(Achievement achievement) {
    // The pop-up is decided before the unlock, because afterwards HasUnlocked would be true and
    // the pop-up would never appear.
    if (ShouldShowAchievementPopup(achievement) && GameUI::m_Instance)
        GameUI::m_Instance->m_AchievementPopup->ShowAchievementPopup(achievement);
    AchievementData::Unlock(achievement);
}

// While the player is signed in, the phone's game services show a pop-up of their own.
bool AchievementManager::ShouldShowAchievementPopup(Achievement achievement) {
    if (GooglePlayServicesManager::SignedIn() || AchievementData::HasUnlocked(achievement)) return false;
    // An achievement that rests on stats gets a pop-up only if the last level could have earned
    // it. One found during a recount at another time is unlocked silently.
    return !IsStatBasedAchievement(achievement) || LastLevelUnlockedAchievement(achievement);
}

bool AchievementManager::IsStatBasedAchievement(Achievement achievement) {
    // All achievements from BeatLevel_Challenge on are computed from the stats.
    return achievement == HydraulicLevel_NoHydraulicsUsed || achievement >= BeatLevel_Challenge;
}

// Gives the current count and the total needed. The result is empty for achievements that are
// already unlocked or have no count, and CheckAchievements passes over those.
AchievementManager::ProgressValues AchievementManager::GetProgressValues(Achievement achievement) {
    // The recount calls CheckAchievements, which comes back here. That does not loop, because
    // CountStats always returns some entries and the dictionary is filled before the check.
    if (m_StatsDictionary.empty()) UpdateLevelCompletionStats();
    if (AchievementData::HasUnlocked(achievement)) return {};
    if (achievement == CompleteMainAndChallengeWorlds) return {GetStat(WorldsStat), WorldsToComplete};
    if (achievement == CompleteMainAndChallengeWorlds_UnderBudgetNoBreaks)
        return {GetStat(PerfectWorldsStat), WorldsToComplete};
    for (const WorldAchievements& entry : AchievementsOfWorlds) {
        const int numLevels = CampaignWorlds::GetNumLevelsInWorld(entry.worldId);
        if (achievement == entry.complete) return {GetStat(entry.CompleteStat()), numLevels};
        if (achievement == entry.perfect) return {GetStat(entry.PerfectStat()), numLevels};
    }
    return {};
}

void AchievementManager::UpdateLevelCompletionStats() {
    m_StatsDictionary = CountStats();
    // Copies the stats to the profile's data as well, while this class goes on reading its own
    // dictionary.
    for (const auto& [name, value] : m_StatsDictionary) AchievementData::SetStat(name, value);
    CheckAchievements();
}

void AchievementManager::UpdatePossibleAchievementsThisLevel() {
    std::vector<Achievement>& possible = m_PossibleAchievementsThisLevel;
    possible.clear();
    // Without a current level the list stays empty, so stats alone cause no pop-ups.
    if (!Campaign::m_CurrentLevel) return;
    const std::string& levelId = Campaign::m_CurrentLevel->m_Id;
    const bool isCompleted = Campaign::m_CampaignProgress.HasCompletedLevel(levelId);
    const bool isPerfect = Campaign::m_CampaignProgress.HasCompletedLevelUnderBudgetNoBreaks(levelId);
    for (const WorldAchievements& entry : AchievementsOfWorlds) {
        // GetWorldById may find nothing, and CurrentLevelInWorld answers false for a null world.
        if (!CurrentLevelInWorld(CampaignWorlds::GetWorldById(entry.worldId))) continue;
        if (isCompleted) possible.push_back(entry.complete);
        if (isPerfect) possible.push_back(entry.perfect);
    }
    if (isPerfect) possible.push_back(CompleteMainAndChallengeWorlds_UnderBudgetNoBreaks);
    if (!isCompleted) return;
    possible.push_back(CompleteMainAndChallengeWorlds);
    if (CurrentLevelIsChallenge())
        possible.insert(possible.end(), {BeatLevel_Challenge, BeatCampaign_Challenge});
    if (IsPlayingNonTutorialLevel() && Budget::m_HydraulicBudget > 0)
        possible.push_back(HydraulicLevel_NoHydraulicsUsed);
}

void AchievementManager::CheckAchievements() {
    for (int number = 0; number < AchievementData::NUM_ACHIEVEMENTS; number++) {
        const auto achievement = static_cast<Achievement>(number);
        const auto [progress, total] = GetProgressValues(achievement);
        // The test for a positive total keeps empty results and worlds without levels from
        // unlocking, since 0 of 0 would otherwise count as done.
        if (total > 0 && progress >= total) UnlockAchievement(achievement);
    }
}

int AchievementManager::GetStat(const std::string& name) {
    const auto found = m_StatsDictionary.find(name);
    // Unknown names read as 0 and are not added to the dictionary.
    return found == m_StatsDictionary.end() ? 0 : found->second;
}

// Nothing calls this at present.
void AchievementManager::SetStat(const std::string& name, int value) {
    if (m_StatsDictionary.contains(name)) m_StatsDictionary[name] = value;
}

bool AchievementManager::CurrentLevelInWorld(const CampaignWorld* world) {
    return world && Campaign::m_CurrentLevel && Campaign::m_CurrentLevel->m_WorldId == world->m_Id;
}

bool AchievementManager::CurrentLevelIsChallenge() {
    return Campaign::m_CurrentLevel && Campaign::m_CurrentLevel->m_IsChallenge;
}

bool AchievementManager::LastLevelUnlockedAchievement(Achievement achievement) {
    // The list describes the last level until UpdatePossibleAchievementsThisLevel fills it again.
    return std::ranges::count(m_PossibleAchievementsThisLevel, achievement) > 0;
}
