#pragma once

#include <optional>
#include <utility>

#include "engine/scene/Component.h"
#include "online/workshop/WorkshopSearchFilter.h"

namespace engine {
class ScrollView;
}  // namespace engine
class PageFooter;
class EmptyListMessage;
struct WorkshopFilterParameters;

// Base class of the workshop's lists of levels and campaigns. Shows one page at a time, and downloads the
// next one ahead. Page indices count from 0, but the service's page numbers from 1. WorkshopGridOf adds the
// tiles.
class WorkshopGrid : public engine::Component {
    FIELDS(WorkshopGrid)
    engine::Ref<engine::SceneObject> m_LoadingScreen;
    engine::Ref<EmptyListMessage> m_ZeroItemsMessage;
    engine::Ref<engine::SceneObject> m_ContentGrid;  // contains the tiles
    engine::Ref<PageFooter> m_Footer;                // a single row has no footer and no scroll view
    engine::Ref<engine::ScrollView> m_ScrollRect;

    bool m_DownloadInProgress = false;
    bool m_PaginationKeysDisabled = false;
    int m_CurrentPageIndex = 0;
    int m_NumPages = 0, m_TotalItems = 0, m_ItemsPerPage = 0;
    // Empty for a list from this device, or for a search by id.
    std::optional<WorkshopSearchFilter> m_SearchFilter;
    int m_ExtraPageIndexDownloading = -1;  // page number of the page being fetched ahead, or -1

    void Created() override;
    void Update() override;
    void UpdateManual() { Update(); }

    // Does nothing while a page is being downloaded.
    void DownloadPageAsync(WorkshopSearchFilter filter, int pageIndex);
    bool IsOld() const;  // true some minutes after the last request
    bool IsLoadingScreenShown() const;
    void UpdateContentGrid();  // adapts the width to the side bar, which is hidden while offline

    virtual void OnPreviousPage() { TurnPage(-1); }
    virtual void OnNextPage() { TurnPage(1); }
    bool OnFirstPage() const { return m_CurrentPageIndex == 0; }
    bool OnLastPage() const { return m_NumPages == m_CurrentPageIndex + 1; }

    // Wraps what is to be done with a reply of the service. It is only done if the grid still exists by then,
    // and hasn't requested another list.
    template <class Callback>
    auto IfCurrent(Callback callback) {
        return [self = engine::Ref<WorkshopGrid>(this), number = m_RequestNumber,
                callback = std::move(callback)](const auto&... reply) {
            if (self && self->m_RequestNumber == number) callback(reply...);
        };
    }
    void DownloadCompleted(int numPages, int numItems, int itemsPerPage);
    void DownloadFailedSilent();
    void DownloadFailed(long responseCode);  // also tells the player
    void ExtraPageFailed();
    void ClearDownloadExtraPage();

    virtual void DestroySlots() = 0;
    virtual void DestroyPendingSlots() = 0;

  protected:
    // Requests a page. The reply for an extra one goes to ProcessExtraPage or ExtraPageFailed.
    virtual void Download(const WorkshopFilterParameters& parameters, bool isExtra) = 0;
    virtual int PageSize() const = 0;
    virtual bool CachesPages() const { return true; }  // if true, pages are also fetched ahead
    virtual bool ShouldShowFooter() const { return true; }
    virtual void OnPageShown() {}
    virtual void OnNothingShown() {}  // the list is empty or couldn't be loaded
    virtual void OnPageTyped(int pageIndex) { GoToPage(pageIndex); }

    bool TurnPage(int direction);  // beeps and returns false if there is no such page
    void GoToPage(int pageIndex);
    void StartSingleDownload();
    void SingleDownloadFailed(long responseCode);
    void StartLocalList();
    bool IsWaitingForExtraPage() const;

    virtual bool HasPendingSlots() const = 0;
    virtual bool HasActiveSlot() const = 0;
    virtual void ShowPendingSlots() = 0;
    virtual bool LoadPageFromCache(const WorkshopSearchFilter& filter) = 0;
    virtual bool IsPageCached(int pageIndex) const = 0;

  private:
    struct Counts {
        int pages = 0, items = 0, perPage = 0;
    };

    void CancelRequests();  // their replies are ignored, see IfCurrent
    void StartLoading();
    void ShowZeroItems();
    void ShowPage();
    void MaybeStartDownloadingNextPage();
    void DownloadExtraPage(int pageNum);
    void UpdateFooter();

    int m_RequestNumber = 0;
    float m_RequestTime = 0.0f;
    WorkshopSearchFilter m_ExtraPageSearchFilter;
    Counts m_CachedCounts;  // of the search whose pages are cached
};
