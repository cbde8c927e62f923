#pragma once

#include <string>

#include "engine/scene/Component.h"

namespace engine {
class Label;
}

// The player's rank and percentile in one level.
class RankSlot : public engine::Component {
    FIELDS(RankSlot)
    engine::Ref<engine::Label> m_LevelNumberText, m_RankText, m_PercentileText;
    engine::Ref<engine::SceneObject> m_NoRankMark;

    std::string m_LevelId;
    bool m_Refined = false;  // the score was compared with the level's top list and isn't in it
    int m_Rank = 0;
    int m_Percentile = 0;

    void Set(int rank, int percentile);
    void SetRank(int rank);
    void SetPercentile(int percentile);
    void Clear();
};
