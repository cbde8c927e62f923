// Decides which page of the gallery to request, and what the tiles show meanwhile.

#include <algorithm>
#include <utility>

#include "engine/core/Log.h"
#include "engine/ui/Element.h"
#include "engine/ui/Layout.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "ui/PanelHelpers.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/gallery/GallerySlot.h"
#include "ui/online/gallery/GalleryThumbnailPlayer.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/gallery/Panel_GalleryVideo.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

// Starts over at the first page if the widgets differ from the last request. While an older
// request is still in flight, RefreshContent sends none. The cleared record then leads here again
// in each frame, until a request for the new filter could be sent and RequestPage has stored it.
void Panel_Gallery::RefreshIfFilterChanged() {
    GalleryItemsFilterUpdate();
    if (!m_GalleryFilterParameters->DifferentFrom(m_LastGalleryFilterParameters)) return;
    // Cleared, so that the filter counts as changed until it was requested, even if the player changes it
    // back.
    m_LastGalleryFilterParameters.Clear();
    m_CurrentPageNum = 0;
    m_HasFailed = false;
    Gallery::ClearCache();
    ShowLoadingScreen(true);
    RefreshContent();
}

void Panel_Gallery::TurnPage(int step) {
    const int page = m_CurrentPageNum + step;
    if (m_LoadingScreen->IsActive() || page < 0 || page >= Gallery::GetNumPages()) {
        // Forget the tile to be played, or its video would open unasked when some later page
        // arrives.
        m_SlotIndexToPlayAfterDownload = -1;
        return InterfaceAudio::PlayErrorBeep();
    }
    GoToPage(page);
    InterfaceAudio::Play("ui_menu_select");
}

void Panel_Gallery::GoToPage(int pageIndex) {
    if (IsClosing()) return;
    m_CurrentPageNum = pageIndex;
    // Must follow the assignment above: a changed filter sets the page back to 0, and the lines
    // below then work with that page.
    RefreshIfFilterChanged();
    RefreshContent();
    Gallery::CleanupDistantPages(m_CurrentPageNum);
}

void Panel_Gallery::PageForwardAndLoadSlotIndex(int slotIndex) {
    // Stored before the page is turned, because a cached page is shown, and the tile played,
    // within this call.
    m_SlotIndexToPlayAfterDownload = slotIndex;
    OnNextPage();
}

void Panel_Gallery::PageBackwardAndLoadSlotIndex(int slotIndex) {
    m_SlotIndexToPlayAfterDownload = slotIndex;
    OnPreviousPage();
}

// The entry was removed from its page. The page is requested again, because the next page's first entry moves
// up.
void Panel_Gallery::OnEntryDeleted() {
    if (!IsActiveAndEnabled() || IsClosing()) return;
    // Sending the request before RefreshSlots also keeps the message for an empty list away until
    // the answer is there, since that message waits for the download to end.
    if (!m_DownloadInProgress) RequestPage(m_CurrentPageNum);
    RefreshSlots();
}

void Panel_Gallery::RefreshContent() {
    // A list that is available but has no entries misses nothing. Without the check of the count,
    // an empty result would be requested over and over.
    const bool isPageMissing = !Gallery::CacheAvailable() ||
                               (Gallery::GetItemCount() > 0 && !Gallery::IsPageCached(m_CurrentPageNum));
    // Preloading has to wait for the visible page, as only one request may run at a time.
    if (!m_DownloadInProgress) isPageMissing ? DownloadItemsAsync() : TryPreloadItemsAsync();
    RefreshSlots();
    RefreshFooter();
}

void Panel_Gallery::DownloadItemsAsync() {
    RequestPage(m_CurrentPageNum);
    // If the count is known from an earlier page, the tiles show that they are loading, so the
    // content can stay visible.
    if (Gallery::GetItemCount() == 0) ShowLoadingScreen(true);
}

void Panel_Gallery::TryPreloadItemsAsync() {
    // On page 5 of 7 this is min(2, 7 - 1 - 5) = 1, so pages 3 to 6 are checked, without 5 itself.
    // Only the first one missing is requested. Its answer leads through RefreshContent back here
    // for the next one.
    const int pagesAhead = std::min(NEXT_PAGES_TO_PRELOAD, Gallery::GetNumPages() - 1 - m_CurrentPageNum);
    for (int page = std::max(m_CurrentPageNum - PREV_PAGES_TO_PRELOAD, 0);
         page <= m_CurrentPageNum + pagesAhead; page++)
        if (page != m_CurrentPageNum && !Gallery::IsPageCached(page)) return RequestPage(page);
}

void Panel_Gallery::RequestPage(int pageIndex) {
    // When a neighbouring page is preloaded, this differs from the current page.
    // GalleryItemsFilterUpdate sets it back in the next frame.
    m_GalleryFilterParameters->m_PageNum = pageIndex + 1;
    Gallery::SetFilter(m_GalleryFilterParameters);
    Gallery::DownloadAllAsync();
    m_LastGalleryFilterParameters.CopyFrom(*m_GalleryFilterParameters);
    m_DownloadInProgress = true;
}

void Panel_Gallery::DownloadCompleted(int requestedPage, int /*numPages*/, int /*numItems*/) {
    // Cleared even if the answer is ignored, or no further request could be sent.
    m_DownloadInProgress = false;
    if (requestedPage == Gallery::IGNORED_PAGE || !IsActiveAndEnabled()) return;
    // The list may have become shorter.
    m_CurrentPageNum = std::min(m_CurrentPageNum, std::max(Gallery::GetNumPages() - 1, 0));
    // Must come before RefreshContent, which may need to show the loading screen again and whose
    // footer stays hidden while that screen is active.
    ShowLoadingScreen(false);
    RefreshContent();
    engine::Layout::Arrange(*Object().Get<engine::Element>());
}

// `m_LastGalleryFilterParameters` stays as it is, so nothing is requested again until the player changes the
// filter.
void Panel_Gallery::DownloadFailed(long responseCode) {
    m_DownloadInProgress = false;
    if (!IsActiveAndEnabled()) return;
    // Set before RefreshSlots, which chooses the message for an empty list by it.
    m_HasFailed = true;
    m_SlotIndexToPlayAfterDownload = -1;
    m_ItemIdToPlayAfterDownload.clear();
    Gallery::ClearCache();
    ShowLoadingScreen(false);
    RefreshSlots();
    RefreshFooter();
    if (!GameManager::IsOffline()) PopUpWarning::Display(Localize::Get("WARN_GALLERY_DOWNLOAD_FAIL"));
    engine::LogWarning("Failed To Download Gallery Items: " + std::to_string(responseCode));
    m_GalleryVideo->Close();
}

void Panel_Gallery::RefreshSlots() {
    const Gallery::Page* page = Gallery::TryGetCachedPage(m_CurrentPageNum);
    // With 45 entries and 20 per page, page 2 has min(45 - 40, 20) = 5 tiles, and the others are
    // hidden.
    int64_t numTiles =
        std::min<int64_t>(Gallery::GetItemCount() - FirstIndexOfPage(), Gallery::GetNumItemsPerPages());
    // The cached page may hold fewer entries than the count suggests, for example after a
    // deletion. This keeps the index below within the page.
    if (page) numTiles = std::min<int64_t>(numTiles, std::ssize(*page));
    for (GallerySlot* slot : m_Slots) {
        if (slot->m_SlotIndex >= numTiles)
            slot->SetHidden();
        else if (page)
            slot->SetDisplayedItem((*page)[static_cast<size_t>(slot->m_SlotIndex)]);
        else
            slot->SetLoading();
    }
    // Another entry may now be under the resting pointer.
    if (!m_ThumbnailPlayer->HoverSlot()) RefreshHover();
    ShowZeroItemsMessage(!m_DownloadInProgress && Gallery::GetItemCount() == 0);
    // Without the page, the pending tile or id is kept until the page arrives.
    if (page) PlaySlotAfterDownload();
}

void Panel_Gallery::PlaySlotAfterDownload() {
    // Both requests are cleared as they are read, so they take effect once. An id found on the
    // page wins over the index, and one that isn't there is dropped.
    const std::string id = std::exchange(m_ItemIdToPlayAfterDownload, "");
    GallerySlot* slotToPlay = GetSlotForIndex(std::exchange(m_SlotIndexToPlayAfterDownload, -1));
    for (GallerySlot* slot : m_Slots)
        if (!id.empty() && slot->GalleryItem() && slot->GalleryItem()->id == id) slotToPlay = slot;
    if (slotToPlay && slotToPlay->GalleryItem()) OpenVideo(*slotToPlay);
}

void Panel_Gallery::RefreshFooter() {
    // Depends on the loading screen and on the message for an empty list, so both must be up to
    // date before this is called.
    SetShown(*m_Footer,
             !m_LoadingScreen->IsActive() && Gallery::GetNumPages() >= 2 && !IsShown(*m_ZeroItemsMessage));
    m_Footer->ShowPage(m_CurrentPageNum, Gallery::GetNumPages());
}

void Panel_Gallery::ShowLoadingScreen(bool show) {
    m_LoadingScreen->SetActive(show);
    m_Content->SetActive(!show);
    // Hiding the loading screen leaves the footer and the message alone: RefreshSlots and
    // RefreshFooter decide about them.
    if (!show) return;
    SetShown(*m_Footer, false);
    ShowZeroItemsMessage(false);
}

void Panel_Gallery::ShowZeroItemsMessage(bool show) {
    using enum EmptyListMessage::Reason;
    if (!show) return m_ZeroItemsMessage->Hide();
    m_ZeroItemsMessage->ShowOfflineOr(m_HasFailed ? Failed : Empty);
}
