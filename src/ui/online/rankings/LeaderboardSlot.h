#pragma once

#include <optional>
#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Button;
class Image;
class Label;
}  // namespace engine

// One row of a leaderboard: a player's score, or "..." where places are left out.
class LeaderboardSlot : public engine::Component {
    FIELDS(LeaderboardSlot)
    engine::Ref<engine::Image> m_Highlight, m_BreakIcon;
    engine::Ref<engine::Label> m_RankText, m_OwnedBy, m_OwnedBySystemFont, m_BudgetText;
    engine::Ref<engine::Button> m_CopyScoreIDButton, m_CopyUserIDButton;  // for moderators, so hidden

    bool m_IsSeparator = false;
    int m_Rank = 0;
    int m_Budget = 0;
    std::optional<std::string> m_OwnerId;  // none for a separator: the empty id is that of a player unknown
    std::string m_ScoreId;

    void Populate(int rank, const std::string& ownerId, const std::string& scoreId, const std::string& owner,
                  int budget, bool didBreak);
    void MakeSeparator();
    void SetRank(int rank);  // in plain digits
    void HighlightAsPlayer();

    void OnScoreID();
    void OnUserID();

    void Created() override;
};
