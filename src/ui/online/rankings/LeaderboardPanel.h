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

// Base class of the large leaderboard and of the one shown after a level. Both have rows below the player's
// standing, and toggles that select the list.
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
    // True also if the player is known to have no score.
    bool IsPersonalBestKnown(const std::string& levelId) const;
    void HideFriendsToggle();

    // These use the "any" or the "unbroken" list, depending on `m_CurrentFilterState`.
    // RebuildRows shows `topCount` rows, but only about `topCountReduced` of the best if the player is
    // further down.
    void RebuildRows(const std::string& levelId, const TopLists& lists, int topCount, int topCountReduced);
    const LeaderboardSlot* FindPlayerRow();
    int PlayerPercentile(const TopLists& lists, int numPlayers);  // 0 if the player isn't in the list

    void SetStanding(int percentile, int numPlayers);

    LeaderboardFilterState m_CurrentFilterState;  // of the rows on the screen
    LeaderboardFilterState m_PendingFilterState;  // of the rows being downloaded
    bool m_WasOpened = false;

  private:
    std::optional<LeaderboardSlots> m_LeaderboardSlots;
};
