/*
 * Connects the search panel, which holds the filter, with the slot grid, which shows the matching
 * levels. Refresh passes the filter on, and Update calls it whenever the filter has changed.
 * Offline, the search panel is closed and the grid lists recently played levels instead.
 */
#include "ui/online/workshop/Panel_WorkshopBrowse.h"

#include "engine/content/FieldValues.h"
#include "foundation/GameManager.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/Panel_WorkshopSearch.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"

FIELDS_OF_DERIVED(Panel_WorkshopBrowse, Window, m_WorkshopSearchPanel, m_Root, m_WorkshopSlotGrid)

void Panel_WorkshopBrowse::Closed() {
    if (m_WorkshopSlotGrid && m_WorkshopSlotGrid->m_Footer) SetShown(*m_WorkshopSlotGrid->m_Footer, false);
}

void Panel_WorkshopBrowse::Update() {
    Panel_Workshop& window = *GameUI::m_Instance->m_Workshop;
    window.CloseOnEscapeIn(Object());
    if (GameManager::IsOffline()) return;

    Panel_WorkshopSearch& search = *m_WorkshopSearchPanel;
    search.SearchFilterUpdate();
    // Keys typed into a text field or meant for a campaign shown on top must not turn the grid's
    // pages.
    m_WorkshopSlotGrid->m_PaginationKeysDisabled = search.IsInputFieldFocused() ||
                                                   window.m_WorkshopItemPanel->IsEditing() ||
                                                   IsShown(*window.m_WorkshopCampaignItemPanel);
    // A change made during loading isn't lost: the filter still counts as changed afterwards, and
    // the search starts then.
    if (m_WorkshopSlotGrid->IsLoadingScreenShown() || !search.SearchFilterChanged()) return;
    search.RefreshSearchText();
    Refresh();
}

void Panel_WorkshopBrowse::LateUpdate() {
    m_Root->SetActive(!m_WorkshopSlotGrid->IsLoadingScreenShown());
}

void Panel_WorkshopBrowse::Open() {
    Object().SetActive(true);
    if (GameManager::IsOffline()) return SwitchToOfflineAndPopulate();
    SwitchToOnline();
    // A download already in progress is left to finish.
    if (!m_WorkshopSlotGrid->m_DownloadInProgress) Refresh();
}

void Panel_WorkshopBrowse::Refresh() {
    const WorkshopSearchFilter& filter = m_WorkshopSearchPanel->m_SearchFilter;
    if (filter.m_SortBy == WorkshopSortBy::MOST_RECENTLY_PLAYED)
        m_WorkshopSlotGrid->PopulateRecentlyPlayedLevels(false, MAX_RECENTLY_PLAYED_ITEMS);
    else
        m_WorkshopSlotGrid->DownloadItemsAsync(filter, 0);
    // Marks the filter as searched. Without this, Update would find it changed again and keep
    // refreshing.
    m_WorkshopSearchPanel->UpdateLastSearchFilter();
}

void Panel_WorkshopBrowse::SwitchToOffline() {
    m_WorkshopSearchPanel->Close();
    m_WorkshopSearchPanel->ForceSearch();  // searches again once the service is back
}

void Panel_WorkshopBrowse::SwitchToOnline() {
    // The saved sort order is applied only when the search panel was hidden, so a filter in use
    // survives reopening the page.
    if (!IsShown(*m_WorkshopSearchPanel)) m_WorkshopSearchPanel->Open(Profile::m_WorkshopItemsSortBy);
}

void Panel_WorkshopBrowse::SwitchToOfflineAndPopulate() {
    SwitchToOffline();
    m_WorkshopSlotGrid->PopulateRecentlyPlayedLevels(true, MAX_RECENTLY_PLAYED_ITEMS);
}

void Panel_WorkshopBrowse::UpdateContentGrid() {
    m_WorkshopSlotGrid->UpdateContentGrid();
}
