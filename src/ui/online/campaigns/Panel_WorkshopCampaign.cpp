/*
 * Fills the campaign grid of the workshop from one of three sources: the classic campaigns, the
 * recently played ones, or a download that matches the search filter. Open picks the source and
 * shows or hides the search controls to match. While the panel is online, Update watches the
 * filter and calls Refresh when it changes. UpdateLastSearchFilter after each Refresh marks the
 * filter as handled; without it the same change would trigger again.
 */
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"

#include "engine/content/FieldValues.h"
#include "engine/ui/Pointer.h"
#include "foundation/GameManager.h"
#include "game/input/GameStateCommonInput.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignPickLevel.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopSearch.h"

FIELDS_OF_DERIVED(Panel_WorkshopCampaign, Window, m_SortAndSearchParent, m_ClassicCampaginsText,
                  m_WorkshopCampaignSlotGrid, m_WorkshopSearchPanel)

void Panel_WorkshopCampaign::Closed() {
    SetShown(*m_WorkshopCampaignSlotGrid->m_Footer, false);
}

void Panel_WorkshopCampaign::Update() {
    GameUI::m_Instance->m_Workshop->CloseOnEscapeIn(Object());
    m_WorkshopCampaignSlotGrid->m_PaginationKeysDisabled = !ReadsKeys();
    if (GameManager::IsOffline() || m_ShowClassicCampaigns) return;

    m_WorkshopSearchPanel->SearchFilterUpdate();
    // A change made during loading isn't lost: the last filter isn't updated here, so the
    // difference is found again once the loading screen is gone.
    if (m_WorkshopCampaignSlotGrid->IsLoadingScreenShown() || !m_WorkshopSearchPanel->SearchFilterChanged())
        return;
    m_WorkshopSearchPanel->RefreshSearchText();
    Refresh();
    m_WorkshopSearchPanel->UpdateLastSearchFilter();
}

void Panel_WorkshopCampaign::LateUpdate() {
    // Recorded at the end of the frame, so that ReadsKeys in the next Update still knows about a
    // text field that loses its focus in between. The key that ends typing then doesn't turn a
    // page too.
    m_WasTyping = engine::FocusedWidget() != nullptr;
}

bool Panel_WorkshopCampaign::ReadsKeys() const {
    return !m_WasTyping && !GameUI::m_Instance->m_Workshop->m_Animator->IsClosing() &&
           !GameStateCommonInput::IgnoreKeyboardInputForPanel(Object());
}

void Panel_WorkshopCampaign::Open() {
    GameUI::m_Instance->m_Workshop->m_PickLevelPanel->Close();
    m_ClassicCampaginsText->SetActive(m_ShowClassicCampaigns);
    // Checked before the offline case, so the classic campaigns are shown with or without a
    // connection.
    if (m_ShowClassicCampaigns) {
        SwitchToOffline();
        return m_WorkshopCampaignSlotGrid->PopulateClassicCampaigns();
    }
    if (GameManager::IsOffline()) return SwitchToOfflineAndPopulate();

    SwitchToOnline();
    if (m_WorkshopCampaignSlotGrid->m_DownloadInProgress) return;
    Refresh();
    m_WorkshopSearchPanel->UpdateLastSearchFilter();
}

void Panel_WorkshopCampaign::Refresh() {
    // This sorting has its own source in the grid and starts no download through DownloadAsync.
    if (m_WorkshopSearchPanel->m_SearchFilter.m_SortBy == WorkshopSortBy::MOST_RECENTLY_PLAYED)
        m_WorkshopCampaignSlotGrid->PopulateRecentlyPlayedCampaigns(false);
    else
        m_WorkshopCampaignSlotGrid->DownloadAsync(m_WorkshopSearchPanel->m_SearchFilter, 0);
}

bool Panel_WorkshopCampaign::ShowsRecentlyPlayed() const {
    return !m_ShowClassicCampaigns &&
           m_WorkshopSearchPanel->GetSortBy() == WorkshopSortBy::MOST_RECENTLY_PLAYED;
}

void Panel_WorkshopCampaign::SwitchToOnline() {
    // If the search is already showing it is left alone, since opening it again would apply the
    // sorting from the profile over the player's current choice.
    if (m_SortAndSearchParent->IsActive() && IsShown(*m_WorkshopSearchPanel)) return;
    m_SortAndSearchParent->SetActive(true);
    m_WorkshopSearchPanel->Open(Profile::m_WorkshopCampaignsSortBy);
}

void Panel_WorkshopCampaign::SwitchToOffline() {
    m_WorkshopSearchPanel->Close();
    m_SortAndSearchParent->SetActive(false);
}

void Panel_WorkshopCampaign::SwitchToOfflineAndPopulate() {
    SwitchToOffline();
    m_WorkshopCampaignSlotGrid->PopulateRecentlyPlayedCampaigns(true);
}

void Panel_WorkshopCampaign::UpdateContentGrid() {
    m_WorkshopCampaignSlotGrid->UpdateContentGrid();
}
