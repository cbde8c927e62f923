/*
 * Fills the two rows of levels when the tab opens and keeps the period's label right behind the
 * heading. The popular row is downloaded only if no download is running and the row is empty or
 * old; otherwise reopening the tab shows what it already has. The recently played row is filled
 * again at each opening.
 */
#include "ui/online/workshop/Panel_WorkshopFeatured.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"

FIELDS_OF(Panel_WorkshopFeatured, m_PopularLevelsLabel, m_InPastWeekLabel, m_PopularSlotGrid,
          m_MostRecentlyPlayedSlotGrid)

void Panel_WorkshopFeatured::Open() {
    if (!m_PopularSlotGrid->m_DownloadInProgress &&
        (m_PopularSlotGrid->m_Slots.empty() || m_PopularSlotGrid->IsOld())) {
        WorkshopSearchFilter popular;
        popular.Clear();
        popular.m_SortBy = WorkshopSortBy::MOST_ENDORSED;
        popular.m_Timeframe = WorkshopTimeframe::PAST_WEEK;
        m_PopularSlotGrid->DownloadItemsAsync(popular, 0);
    }
    PopulateMostRecentlyPlayed();
    PositionInPastWeekLabel();
}

void Panel_WorkshopFeatured::PopulateMostRecentlyPlayed() {
    m_MostRecentlyPlayedSlotGrid->PopulateRecentlyPlayedLevels(false, MAX_POPULAR_ITEMS);
}

void Panel_WorkshopFeatured::PositionInPastWeekLabel() {
    constexpr float Gap = 10.0f;
    // A heading at x = 20 that is 180 wide puts the label at 210. Its height stays as laid out.
    const float headingEnd =
        m_PopularLevelsLabel->GetElement().Position().x + m_PopularLevelsLabel->PreferredWidth();
    engine::Element& label = m_InPastWeekLabel->GetElement();
    label.SetPosition({headingEnd + Gap, label.Position().y});
}
