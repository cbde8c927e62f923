/*
 * Shows a list one page at a time and fetches the following page ahead. DownloadPageAsync drops
 * the old slots and takes the page from the cache, from a request made ahead or from a new one.
 * Arriving items wait as pending slots until the next Update, where ShowPage displays them and
 * starts the next fetch. m_SearchFilter ties this together: it is set for searches and empty for
 * local lists and single items, which therefore have no page turning and no fetching ahead.
 */
#include "ui/online/workshop/WorkshopGrid.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/Layout.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "online/workshop/WorkshopCaches.h"
#include "online/workshop/WorkshopFilterParameters.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

// The fields after Optional may be unset, so they are tested before use; the first three are used
// without a test.
FIELDS_OF(WorkshopGrid, m_LoadingScreen, m_ZeroItemsMessage, m_ContentGrid, Optional, m_Footer, m_ScrollRect)

void WorkshopGrid::Created() {
    if (!m_Footer) return;
    m_Footer->m_OnPreviousPage.Add(this, [this] { OnPreviousPage(); });
    m_Footer->m_OnNextPage.Add(this, [this] { OnNextPage(); });
    m_Footer->m_OnPageTyped.Add(this, [this](int pageIndex) { OnPageTyped(pageIndex); });
}

void WorkshopGrid::Update() {
    if (HasPendingSlots()) ShowPage();
    if (!m_DownloadInProgress) m_LoadingScreen->SetActive(false);
    if (HasActiveSlot()) m_ZeroItemsMessage->Hide();
    if (m_Footer) UpdateFooter();
}

void WorkshopGrid::UpdateFooter() {
    SetShown(*m_Footer, m_NumPages >= 2 && !IsLoadingScreenShown() && ShouldShowFooter());
    m_Footer->ShowPage(m_CurrentPageIndex, m_NumPages);
    if (!m_PaginationKeysDisabled) m_Footer->ReadArrowKeys();
}

void WorkshopGrid::ShowPage() {
    m_LoadingScreen->SetActive(false);
    m_ZeroItemsMessage->Hide();
    // This has to leave nothing pending, or Update would show the page again in every frame.
    ShowPendingSlots();
    // Arranged first, so that the scroll position is set on the new page's layout.
    engine::Layout::Arrange(*Object().Get<engine::Element>());
    if (m_ScrollRect) m_ScrollRect->ScrollToTop();
    OnPageShown();
    MaybeStartDownloadingNextPage();
}

bool WorkshopGrid::IsLoadingScreenShown() const {
    return m_LoadingScreen->IsActive();
}

bool WorkshopGrid::IsOld() const {
    // The time is that of the last DownloadPageAsync, so a page taken from the cache counts as
    // new. Unscaled time keeps game speed out of it.
    return engine::Time::UnscaledNow() - m_RequestTime > WORKSHOP_PAGE_LIFE_SECONDS;
}

void WorkshopGrid::UpdateContentGrid() {
    const bool offline = GameManager::IsOffline();
    engine::Element& grid = *m_ContentGrid->Get<engine::Element>();
    const float width =
        offline ? Panel_Workshop::CONTENT_GRID_WIDTH_OFFLINE : Panel_Workshop::CONTENT_GRID_WIDTH;
    // Changes the preferred width by what the current width lacks: for a target of 900 and a
    // current width of 1000 it shrinks by 100. The height stays as preferred.
    grid.SetSize(grid.PreferredSize() + engine::Vector2{width - grid.Size().x, 0.0f});
    m_ContentGrid->Get<engine::Layout>()->m_Padding.left =
        offline ? Panel_Workshop::CONTENT_GRID_PADDING_LEFT_OFFLINE
                : Panel_Workshop::CONTENT_GRID_PADDING_LEFT;
}

void WorkshopGrid::DownloadPageAsync(WorkshopSearchFilter filter, int pageIndex) {
    // A call during a download is dropped, not queued.
    if (m_DownloadInProgress) return;
    DestroySlots();
    DestroyPendingSlots();
    // Index and filter must be set before the checks below, since IsWaitingForExtraPage compares
    // them with the request made ahead.
    m_CurrentPageIndex = pageIndex;
    m_SearchFilter = filter;
    m_RequestTime = engine::Time::UnscaledNow();
    if (CachesPages() && LoadPageFromCache(filter)) {
        DownloadCompleted(m_CachedCounts.pages, m_CachedCounts.items, m_CachedCounts.perPage);
        return;
    }
    // Must come before the next check, which is true only while m_DownloadInProgress is set.
    StartLoading();
    // The page is already on its way, and CancelRequests would forget that request.
    if (IsWaitingForExtraPage()) return;
    CancelRequests();
    Download({pageIndex + 1, PageSize(), filter}, false);
}

void WorkshopGrid::StartSingleDownload() {
    StartLocalList();
    StartLoading();
}

// Code 404 means that the id was mistyped, which isn't a failure of the service.
void WorkshopGrid::SingleDownloadFailed(long responseCode) {
    // Zero counts lead to the message for an empty list, other codes to the one for a failure.
    responseCode == 404 ? DownloadCompleted(0, 0, 0) : DownloadFailedSilent();
}

void WorkshopGrid::StartLocalList() {
    DestroySlots();
    DestroyPendingSlots();
    m_SearchFilter.reset();
    m_CurrentPageIndex = 0;
    CancelRequests();
}

void WorkshopGrid::CancelRequests() {
    // Requests started from here on have another number than those before, which tells outdated
    // replies apart.
    m_RequestNumber++;
    ClearDownloadExtraPage();
}

void WorkshopGrid::StartLoading() {
    m_DownloadInProgress = true;
    m_LoadingScreen->SetActive(true);
    m_ZeroItemsMessage->Hide();
}

void WorkshopGrid::ShowZeroItems() {
    m_LoadingScreen->SetActive(false);
    m_ZeroItemsMessage->ShowOfflineOr(EmptyListMessage::Reason::Empty);
    OnNothingShown();
}

// Items must be pending before this is called, otherwise the list is reported as empty.
void WorkshopGrid::DownloadCompleted(int numPages, int numItems, int itemsPerPage) {
    m_DownloadInProgress = false;
    m_NumPages = numPages;
    m_TotalItems = numItems;
    m_ItemsPerPage = itemsPerPage;
    // Kept for pages from the cache, which complete with these counts. Local lists must not
    // overwrite them.
    if (m_SearchFilter) m_CachedCounts = {numPages, numItems, itemsPerPage};
    if (!HasPendingSlots()) ShowZeroItems();
}

void WorkshopGrid::DownloadFailedSilent() {
    m_DownloadInProgress = false;
    // With 0 pages, UpdateFooter hides the footer.
    m_NumPages = m_TotalItems = m_ItemsPerPage = 0;
    m_LoadingScreen->SetActive(false);
    m_ZeroItemsMessage->ShowOfflineOr(EmptyListMessage::Reason::Failed);
    OnNothingShown();
    ClearDownloadExtraPage();
}

void WorkshopGrid::DownloadFailed(long responseCode) {
    DownloadFailedSilent();
    // No pop-up if the player has left the workshop or is offline; the message in the grid
    // remains.
    if (!IsShown(*GameUI::m_Instance->m_Workshop) || GameManager::IsOffline()) return;
    engine::LogWarning("Failed to download workshop item: " + std::to_string(responseCode));
    PopUpWarning::Display(Localize::Get("WARN_WORKSHOP_DOWNLOAD_FAIL"));
    PopUpWarning::UseCancelButtonInsteadOfOK();
}

bool WorkshopGrid::TurnPage(int direction) {
    const int pageIndex = m_CurrentPageIndex + direction;
    // With 3 pages, going on from index 2 gives 3 and going back from index 0 gives -1; both only
    // beep. The upper limit applies only forwards, so a player past the end of a list can still go
    // back.
    if (IsLoadingScreenShown() || pageIndex < 0 || (direction > 0 && pageIndex >= m_NumPages)) {
        InterfaceAudio::PlayErrorBeep();
        return false;
    }
    GoToPage(pageIndex);
    return true;
}

void WorkshopGrid::GoToPage(int pageIndex) {
    if (m_SearchFilter) DownloadPageAsync(*m_SearchFilter, pageIndex);
}

void WorkshopGrid::MaybeStartDownloadingNextPage() {
    if (!m_SearchFilter || !CachesPages() || GameManager::IsOffline()) return;
    // -1 means that no page is being fetched ahead; there is one such request at a time.
    if (m_ExtraPageIndexDownloading != -1 || IsPageCached(m_CurrentPageIndex + 1)) return;
    // Page numbers count from 1, so the next page's number is the current index plus 2.
    DownloadExtraPage(m_CurrentPageIndex + 2);
}

void WorkshopGrid::DownloadExtraPage(int pageNum) {
    // Holds a page number counted from 1, not an index.
    m_ExtraPageIndexDownloading = pageNum;
    m_ExtraPageSearchFilter = *m_SearchFilter;
    Download({pageNum, PageSize(), *m_SearchFilter}, true);
}

bool WorkshopGrid::IsWaitingForExtraPage() const {
    // Fetching ahead from index 0 stores 2; once the player turns to index 1, 1 + 1 matches it.
    // The filter must match too, as another search may be on the same page, and an empty
    // m_SearchFilter matches none.
    return m_DownloadInProgress && m_ExtraPageIndexDownloading == m_CurrentPageIndex + 1 &&
           m_SearchFilter == m_ExtraPageSearchFilter;
}

// The page on screen stays, unless the player has already turned to the one that failed.
void WorkshopGrid::ExtraPageFailed() {
    IsWaitingForExtraPage() ? DownloadFailedSilent() : ClearDownloadExtraPage();
}

void WorkshopGrid::ClearDownloadExtraPage() {
    // Also lets MaybeStartDownloadingNextPage start a new request.
    m_ExtraPageIndexDownloading = -1;
    m_ExtraPageSearchFilter.Clear();
}
