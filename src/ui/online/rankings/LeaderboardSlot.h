#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

// One row of a leaderboard: a player's score, or "..." for ranks that are left out.
class LeaderboardSlot : public engine::Component {
    FIELDS(LeaderboardSlot)
    engine::Ref<engine::Image> m_Highlight, m_BreakIcon;
    engine::Ref<engine::Label> m_RankText, m_OwnedBy, m_OwnedBySystemFont, m_BudgetText;
    // For moderators, and hidden from players.
    engine::Ref<engine::Button> m_CopyScoreIDButton, m_CopyUserIDButton;

    bool m_IsSeparator = false;
    int m_Rank = 0;
    int m_Budget = 0;
    // Without a value for a separator. An empty text is the id of an unknown player.
    std::optional<std::string> m_OwnerId;
    std::string m_ScoreId;

    void Populate(int rank, const std::string& ownerId, const std::string& scoreId, const std::string& owner,
                  int budget, bool didBreak);
    void MakeSeparator();
    void SetRank(int rank);  // without thousands separators
    void HighlightAsPlayer();

    void OnScoreID();
    void OnUserID();

    void Created() override;
};
