#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"
#include "ui/online/rankings/LeaderboardFilterState.h"
#include "ui/online/rankings/LeaderboardSlots.h"

namespace engine {
class Label;
class Toggle;
}  // namespace engine

// What the large leaderboard and that of the level just passed have in common: rows under the player's
// standing, and the toggles that choose the list.
class LeaderboardPanel : public engine::Component {
    FIELDS(LeaderboardPanel)
    engine::Ref<engine::Label> m_HeaderText, m_SubHeaderText;
    engine::Ref<engine::Toggle> m_FriendsOnlyToggle, m_UnbreakingOnlyToggle;
    engine::Ref<engine::SceneObject> m_SlotPrefab, m_Standing, m_Content, m_Legend;

    LeaderboardSlots& Slots();

    static std::string FormatHeader(int percentile);
    static std::string FormatSubHeader(int scoresCount);

  protected:
    using TopLists = ResponseData::LeaderboardDownloadReponse;

    LeaderboardFilterState ChosenFilter(const std::string& levelId) const;
    bool HasToggleChanged() const;
    bool KnowsPlayersBest(const std::string& levelId) const;  // or that there is none
    void HideFriendsToggle();

    // The current filter says which of the two lists these use.
    void RebuildRows(const std::string& levelId, const TopLists& lists, int topCount, int topCountReduced);
    const LeaderboardSlot* PlayersRow();
    int PlayersPercentile(const TopLists& lists, int numPlayers);  // 0 without a place among them

    void SetStanding(int percentile, int numPlayers);

    LeaderboardFilterState m_CurrentFilterState;  // of the rows on the screen
    LeaderboardFilterState m_PendingFilterState;  // of those being fetched
    bool m_WasOpened = false;

  private:
    std::optional<LeaderboardSlots> m_LeaderboardSlots;
};
