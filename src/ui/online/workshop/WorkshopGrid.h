#pragma once

#include <optional>

#include "engine/scene/Component.h"
#include "online/workshop/WorkshopSearchFilter.h"

namespace engine {
class ScrollView;
}  // namespace engine
class PageFooter;
class WebNotice;
struct WorkshopFilterParameters;

// A list of levels or campaigns, a page at a time. While the player looks at one page the next is fetched
// ahead. Page indices count from 0, and the service's page numbers from 1. WorkshopGridOf adds the tiles.
class WorkshopGrid : public engine::Component {
    FIELDS(WorkshopGrid)
    engine::Ref<engine::SceneObject> m_LoadingScreen;
    engine::Ref<WebNotice> m_ZeroItemsMessage;
    engine::Ref<engine::SceneObject> m_ContentGrid;  // holds the tiles
    engine::Ref<PageFooter> m_Footer;                // a single row has neither of these two
    engine::Ref<engine::ScrollView> m_ScrollRect;

    bool m_DownloadInProgress = false;
    bool m_PaginationKeysDisabled = false;
    int m_CurrentPageIndex = 0;
    int m_NumPages = 0, m_TotalItems = 0, m_ItemsPerPage = 0;
    std::optional<WorkshopSearchFilter> m_SearchFilter;  // none for a list from this device, or a single find
    int m_ExtraPageIndexDownloading = -1;                // the number of the page that is being fetched ahead

    void Created() override;
    void Update() override;
    void UpdateManual() { Update(); }

    // Nothing happens while a page is on its way.
    void DownloadPageAsync(WorkshopSearchFilter filter, int pageIndex);
    bool IsOld() const;  // after some minutes
    bool IsLoadingScreenShown() const;
    void UpdateContentGrid();  // as wide as the side bar lets it be

    virtual void OnPreviousPage() { TurnPage(-1); }
    virtual void OnNextPage() { TurnPage(1); }
    bool OnFirstPage() const { return m_CurrentPageIndex == 0; }
    bool OnLastPage() const { return m_NumPages == m_CurrentPageIndex + 1; }

    // The service's answers. One for a page counts only while this is the number that it was asked under.
    int RequestNumber() const { return m_RequestNumber; }
    void DownloadCompleted(int numPages, int numItems, int itemsPerPage);
    void DownloadFailedSilent();
    void DownloadFailed(long responseCode);  // tells the player, too
    void ExtraPageFailed();
    void ClearDownloadExtraPage();

    virtual void DestroySlots() = 0;
    virtual void DestroyPendingSlots() = 0;

  protected:
    // Asks the client for a page. An extra one is answered by ProcessExtraPage or ExtraPageFailed.
    virtual void Download(const WorkshopFilterParameters& parameters, bool isExtra) = 0;
    virtual int PageSize() const = 0;
    virtual bool KeepsPages() const { return true; }  // and fetches ahead
    virtual bool WantsFooter() const { return true; }
    virtual void OnPageShown() {}
    virtual void OnNothingShown() {}  // the list is empty, or has failed
    virtual void OnPageTyped(int pageIndex) { GoToPage(pageIndex); }

    bool TurnPage(int direction);  // beeps where it can't
    void GoToPage(int pageIndex);
    void StartSingleDownload();
    void SingleDownloadFailed(long responseCode);
    void StartLocalList();
    // Which page has been fetched ahead; none when it belongs to a search that is over.
    std::optional<int> TakeExtraPageIndex();
    bool WaitsForExtraPage() const;

    virtual bool HasPendingSlots() const = 0;
    virtual bool HasActiveSlot() const = 0;
    virtual void ShowPendingSlots() = 0;
    virtual bool TakePageFromCache(const WorkshopSearchFilter& filter) = 0;
    virtual bool IsPageCached(int pageIndex) const = 0;

  private:
    struct Counts {
        int pages = 0, items = 0, perPage = 0;
    };

    void WaitForDownload();
    void ShowZeroItems();
    void ShowPage();
    void MaybeStartDownloadingNextPage();
    void DownloadExtraPage(int pageNum);
    void UpdateFooter();

    int m_RequestNumber = 0;
    float m_RequestTime = 0.0f;
    WorkshopSearchFilter m_ExtraPageSearchFilter;
    Counts m_CachedCounts;  // of the search whose pages are kept
};
