#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}
class WorkshopSlotGrid;

// The workshop's first tab: a row of the past week's most endorsed levels, and a row of the levels that the
// player has played last.
class Panel_WorkshopFeatured : public engine::Component {
    FIELDS(Panel_WorkshopFeatured)
    static constexpr int MAX_POPULAR_ITEMS = 5;

    engine::Ref<engine::Label> m_PopularLevelsLabel, m_InPastWeekLabel;
    engine::Ref<WorkshopSlotGrid> m_PopularSlotGrid, m_MostRecentlyPlayedSlotGrid;

    void LateUpdate() override { PositionInPastWeekLabel(); }  // its place depends on the language

    void Open();
    void PopulateMostRecentlyPlayed();
    void PositionInPastWeekLabel();
};
