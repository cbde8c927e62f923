#pragma once

#include "engine/scene/Component.h"

namespace engine {
class Label;
}
class WorkshopSlotGrid;

// The first tab: a row of this week's favourites, and one of what the player has played last.
class Panel_WorkshopFeatured : public engine::Component {
    FIELDS(Panel_WorkshopFeatured)
    static constexpr int MAX_POPULAR_ITEMS = 5;

    engine::Ref<engine::Label> m_PopularLevelsLabel, m_InPastWeekLabel;
    engine::Ref<WorkshopSlotGrid> m_PopularSlotGrid, m_MostRecentlyPlayedSlotGrid;

    void LateUpdate() override { PositionInPastWeekLabel(); }  // the language may have changed

    void Open();
    void PopulateMostRecentlyPlayed();
    void PositionInPastWeekLabel();
};
