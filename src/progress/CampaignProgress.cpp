/*
 * Keeps one state per level id and answers questions about it. Opening a level adds an empty
 * state, passing it raises the grade, and Merge brings in states from another copy. The const
 * queries never add entries, which matters because a non-empty m_State means that the campaign was
 * started.
 */
#include "progress/CampaignProgress.h"

#include <algorithm>
#include <tuple>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"

FIELDS_OF(CampaignLevelState, m_Completed, m_ElapsedSeconds, m_Status)

namespace {

// An unknown level reads as not completed, without a grade and with no time played.
CampaignLevelState StateOrDefault(const CampaignLevelStates& states, const std::string& levelId) {
    const auto found = states.find(levelId);
    return found == states.end() ? CampaignLevelState() : found->second;
}

// Orders two copies of a level's state for Merge: by grade, then by the time played. The result doesn't
// depend on which copy is merged first.
bool HasLessProgress(const CampaignLevelState& a, const CampaignLevelState& b) {
    return std::tie(a.m_Status, a.m_Completed, a.m_ElapsedSeconds) <
           std::tie(b.m_Status, b.m_Completed, b.m_ElapsedSeconds);
}

}  // namespace

// The pointer survives the adding of other levels, but not Reset.
CampaignLevelState* CampaignProgress::GetCampaignLevelState(const std::string& levelId) {
    const auto found = m_State.find(levelId);
    return found == m_State.end() ? nullptr : &found->second;
}

void CampaignProgress::AddLevel(const std::string& levelId) {
    m_State.try_emplace(levelId);
}

// A replay with a lower grade changes nothing: PASS after UNDER_BUDGET leaves UNDER_BUDGET.
void CampaignProgress::MarkLevelAsCompleted(const std::string& levelId, CampaignLevelStatus status) {
    CampaignLevelState& state = m_State[levelId];
    state.m_Completed = true;
    if (state.StatusIsUpgrade(status)) state.m_Status = status;
}

void CampaignProgress::Merge(const CampaignLevelStates& states) {
    for (const auto& [levelId, other] : states) {
        CampaignLevelState& state = m_State[levelId];
        // The winning state is taken whole, not field by field. UNDER_BUDGET after 20 seconds
        // beats PASS after 300, and the 300 are dropped.
        state = std::max(state, other, HasLessProgress);
    }
}

void CampaignProgress::Reset() {
    *this = {};
}

CampaignLevelStatus CampaignProgress::GetLevelStatus(const std::string& levelId) const {
    return StateOrDefault(m_State, levelId).m_Status;
}

bool CampaignProgress::HasCompletedLevel(const std::string& levelId) const {
    return StateOrDefault(m_State, levelId).m_Completed;
}

bool CampaignProgress::HasCompletedLevelUnderBudget(const std::string& levelId) const {
    return GetLevelStatus(levelId) >= CampaignLevelStatus::UNDER_BUDGET;
}

bool CampaignProgress::HasCompletedLevelUnderBudgetNoBreaks(const std::string& levelId) const {
    return GetLevelStatus(levelId) == CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS;
}

// Counts grades rather than entries, since a level that was merely opened has an entry too.
int CampaignProgress::GetNumCompletedLevels() const {
    const auto hasGrade = [](const auto& entry) {
        return entry.second.m_Status != CampaignLevelStatus::NONE;
    };
    return static_cast<int>(std::ranges::count_if(m_State, hasGrade));
}

int CampaignProgress::GetNumSecondsToComplete(const std::string& levelId) const {
    return engine::RoundToInt(StateOrDefault(m_State, levelId).m_ElapsedSeconds);
}
