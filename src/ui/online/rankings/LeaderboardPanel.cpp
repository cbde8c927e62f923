/*
 * Provides what the leaderboard panels share: reading the filter from the toggles, rebuilding the
 * rows and showing the player's standing. The rows come from a LeaderboardSlots object, and
 * `m_CurrentFilterState` decides which of the downloaded lists they use. So a derived class has to
 * update that state before it calls RebuildRows, and has to rebuild the rows before it asks for
 * the player's row or percentile.
 */
#include "ui/online/rankings/LeaderboardPanel.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Localize.h"
#include "foundation/utils/UtilsFormat.h"
#include "online/rankings/LeaderBoards.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/online/rankings/LeaderboardSlot.h"

FIELDS_OF(LeaderboardPanel, m_HeaderText, m_SubHeaderText, m_FriendsOnlyToggle, m_UnbreakingOnlyToggle,
          m_SlotPrefab, m_Standing, m_Content, m_Legend)

// Created at the first use, because replies also reach a panel that was never shown.
LeaderboardSlots& LeaderboardPanel::Slots() {
    if (!m_LeaderboardSlots) m_LeaderboardSlots.emplace(m_SlotPrefab, m_Content);
    return *m_LeaderboardSlots;
}

std::string LeaderboardPanel::FormatHeader(int percentile) {
    return Localize::Get("UI_TOP_PERCENT", std::to_string(percentile));
}

std::string LeaderboardPanel::FormatSubHeader(int scoresCount) {
    return Localize::Get("UI_OF_PLAYERS", Utils::FormatIntegerWithCommas(scoresCount));
}

LeaderboardFilterState LeaderboardPanel::ChosenFilter(const std::string& levelId) const {
    return {m_FriendsOnlyToggle->IsOn(), m_UnbreakingOnlyToggle->IsOn(), levelId};
}

// Compares with the filter of the rows on the screen, so a toggle that was switched there and back
// doesn't count as changed.
bool LeaderboardPanel::HasToggleChanged() const {
    return m_FriendsOnlyToggle->IsOn() != m_CurrentFilterState.m_FriendsOnly ||
           m_UnbreakingOnlyToggle->IsOn() != m_CurrentFilterState.m_UnbreakableOnly;
}

bool LeaderboardPanel::IsPersonalBestKnown(const std::string& levelId) const {
    return LeaderBoards::HasACachedScoreThatCanBeInjected(levelId, m_UnbreakingOnlyToggle->IsOn()) ||
           LeaderBoards::PlayerKnownToNotBeOnLeaderboard(levelId);
}

// No platform of this edition knows the player's friends.
void LeaderboardPanel::HideFriendsToggle() {
    // Switched off before it is hidden, because ChosenFilter goes on reading it.
    m_FriendsOnlyToggle->SetOn(false);
    m_FriendsOnlyToggle->Object().Parent()->SetActive(false);
}

void LeaderboardPanel::RebuildRows(const std::string& levelId, const TopLists& lists, int topCount,
                                   int topCountReduced) {
    const bool unbreaking = m_CurrentFilterState.m_UnbreakableOnly;
    // AddSlots appends to the rows that exist, so the old ones have to go first.
    Slots().DestroyAll();
    Slots().AddSlots(levelId, unbreaking, lists.List(unbreaking), topCount, topCountReduced);
}

const LeaderboardSlot* LeaderboardPanel::FindPlayerRow() {
    return Slots().GetSlotWithOwnerId(Workshop::GetLocalPlayerId());
}

// Takes rank and budget from the player's row, not from the list, because the row may already hold
// a newer score than the published one.
int LeaderboardPanel::PlayerPercentile(const TopLists& lists, int numPlayers) {
    const LeaderboardSlot* row = FindPlayerRow();
    if (!row || numPlayers <= 0) return 0;
    return lists.GetPercentileForRank(row->m_Rank, row->m_Budget, Workshop::GetLocalPlayerId(),
                                      m_CurrentFilterState.m_UnbreakableOnly);
}

void LeaderboardPanel::SetStanding(int percentile, int numPlayers) {
    m_HeaderText->SetText(GameUI::MarkupForYellow(FormatHeader(percentile)));
    m_SubHeaderText->SetText(FormatSubHeader(numPlayers));
}
