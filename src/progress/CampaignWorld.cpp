/*
 * Derives a world's unlocking, completion and percentages from the grades in Campaign's progress.
 * Nothing is stored here, so each answer follows the progress as it stands.
 */
#include "progress/CampaignWorld.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "progress/Campaign.h"
#include "progress/CampaignWorlds.h"

FIELDS_OF(CampaignWorld, m_Id, m_DisplayNameLocID, m_ThemeName, m_Colors, m_Levels, m_ChallengeLevels,
          m_MainMenuLevels)

namespace {

constexpr int PartsPerLevel = 3;  // one for each mark

CampaignLevelStatus StatusOf(const CampaignLevel& level) {
    return Campaign::m_CampaignProgress.GetLevelStatus(level.m_Id);
}

// Relies on the grades being declared from worst to best. A level that was never opened has the
// grade NONE and fails either minimum used below.
bool AllReach(const std::vector<CampaignLevel>& levels, CampaignLevelStatus minStatus) {
    return std::ranges::all_of(
        levels, [minStatus](const CampaignLevel& level) { return StatusOf(level) >= minStatus; });
}

float PercentComplete(const std::vector<CampaignLevel>& levels) {
    // Avoids a division by zero.
    if (levels.empty()) return 0.0f;
    int parts = 0;
    for (const CampaignLevel& level : levels) parts += CampaignWorld::GetNumPartsComplete(StatusOf(level));
    // Two levels graded PASS and UNDER_BUDGET_NO_BREAKS have 1 + 3 of 6 parts, about 66.7 percent.
    return static_cast<float>(parts) * 100.0f / static_cast<float>(PartsPerLevel * levels.size());
}

}  // namespace

bool CampaignWorld::IsSecretWorld() const {
    return m_Id == CampaignWorlds::STEAMPUNK_ID;
}

bool CampaignWorld::IsChallengeModeUnlocked() const {
    return AllReach(m_Levels, CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
}

bool CampaignWorld::IsChallengeModeComplete() const {
    return AllReach(m_ChallengeLevels, CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
}

bool CampaignWorld::HasPassedAllLevels() const {
    return AllReach(m_Levels, CampaignLevelStatus::PASS);
}

bool CampaignWorld::HasPassedAllChallengeLevels() const {
    return AllReach(m_ChallengeLevels, CampaignLevelStatus::PASS);
}

float CampaignWorld::GetPercentComplete() const {
    return PercentComplete(m_Levels);
}

float CampaignWorld::GetPercentChallengesComplete() const {
    return PercentComplete(m_ChallengeLevels);
}

// The grade's numeric value is its number of marks. A value outside the enum, say 7, counts as 0
// and can't lift a percentage above 100.
int CampaignWorld::GetNumPartsComplete(CampaignLevelStatus status) {
    const int parts = static_cast<int>(status);
    return parts >= 1 && parts <= PartsPerLevel ? parts : 0;
}
