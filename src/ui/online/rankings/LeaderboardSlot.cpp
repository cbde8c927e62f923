/*
 * Fills one row of a leaderboard and keeps the values behind its texts. A row starts empty and
 * becomes either a score through Populate or a separator through MakeSeparator. The rank may be
 * corrected afterwards with SetRank, and HighlightAsPlayer comes last, because it writes the rank
 * text anew.
 */
#include "ui/online/rankings/LeaderboardSlot.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/utils/UtilsFormat.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/common/WebPanelHelpers.h"

FIELDS_OF(LeaderboardSlot, m_Highlight, m_BreakIcon, m_RankText, m_OwnedBy, m_OwnedBySystemFont, m_BudgetText,
          Optional, m_CopyScoreIDButton, m_CopyUserIDButton)

void LeaderboardSlot::Created() {
    for (const auto& [button, handler] : {std::pair(m_CopyScoreIDButton, &LeaderboardSlot::OnScoreID),
                                          std::pair(m_CopyUserIDButton, &LeaderboardSlot::OnUserID)}) {
        // A row template may lack these buttons.
        if (!button) continue;
        Connect(*button, this, handler);
        SetShown(*button, false);
    }
}

void LeaderboardSlot::Populate(int rank, const std::string& ownerId, const std::string& scoreId,
                               const std::string& owner, int budget, bool didBreak) {
    m_Rank = rank;
    m_Budget = budget;
    m_OwnerId = ownerId;
    m_ScoreId = scoreId;
    m_RankText->SetText(Utils::FormatIntegerWithCommas(rank));
    GameUI::SetAndEnableText(*m_OwnedBy, m_OwnedBySystemFont, owner);
    m_BudgetText->SetText(Utils::FormatCash(budget));
    SetShown(*m_BreakIcon, didBreak);
}

// Leaves the owner without a value, so a search for a player's row doesn't find separators. Rank
// and budget stay 0.
void LeaderboardSlot::MakeSeparator() {
    m_IsSeparator = true;
    m_RankText->SetText("...");
    GameUI::SetAndEnableText(*m_OwnedBy, m_OwnedBySystemFont, "...");
    m_BudgetText->SetText("...");
    SetShown(*m_BreakIcon, false);
}

void LeaderboardSlot::SetRank(int rank) {
    m_Rank = rank;
    m_RankText->SetText(std::to_string(rank));
}

// Uses colors instead of markup, because a label that shows a player's name must not interpret any.
void LeaderboardSlot::HighlightAsPlayer() {
    // A rank of 0 or less is unknown and shown as "1000+", while 1234 becomes "1,234". A later
    // SetRank would overwrite this text.
    m_RankText->SetText(m_Rank <= 0 ? "1000+" : Utils::FormatIntegerWithCommas(m_Rank));
    // Both name labels get the color, whichever of them shows the name.
    for (const auto& label : {m_RankText, m_OwnedBy, m_OwnedBySystemFont, m_BudgetText})
        label->m_Color = GameUI::m_Instance->m_YellowTextColor;
    m_Highlight->m_Color = GameUI::m_Instance->m_LeaderboardSelfHighlightColor;
}

void LeaderboardSlot::OnScoreID() {
    CopyWithSound(m_ScoreId);
}

void LeaderboardSlot::OnUserID() {
    CopyWithSound(m_OwnerId.value_or(""));
}
