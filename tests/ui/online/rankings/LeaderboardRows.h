#pragma once

#include <string>

#include "engine/scene/SceneObject.h"
#include "engine/ui/Label.h"
#include "ui/GameUI.h"
#include "ui/online/rankings/LeaderboardPanel.h"
#include "ui/online/rankings/LeaderboardSlot.h"

// The ranks from top to bottom: "1 2 2 ... [9]".
// The brackets stand for yellow, the color of the player's own.
inline std::string RanksOn(const LeaderboardPanel& panel) {
    std::string ranks;
    for (engine::SceneObject* row : panel.m_Content->Children()) {
        const engine::Label& rank = *row->Get<LeaderboardSlot>()->m_RankText;
        const bool isYellow = rank.m_Color == GameUI::m_Instance->m_YellowTextColor;
        ranks += (ranks.empty() ? "" : " ") + (isYellow ? "[" + rank.Text() + "]" : rank.Text());
    }
    return ranks;
}
