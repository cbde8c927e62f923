#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <string>

#include "online/gallery/Gallery.h"
#include "online/gallery/GalleryFilterParameters.h"
#include "ui/menus/MenuWindow.h"

namespace engine {
class DropDown;
class Toggle;
}  // namespace engine
struct CampaignLevel;
struct CampaignWorld;
class GallerySlot;
class GalleryThumbnailPlayer;
class PageFooter;
class Panel_GalleryVideo;
class EmptyListMessage;

enum class GalleryCreatedBy : int { COMMUNITY, FRIENDS, SOLO, USER };

// The window of replays that players have shared, one page at a time. It reads its filter from the widgets
// every frame, and has at most one request in flight.
class Panel_Gallery : public MenuWindow {
    FIELDS(Panel_Gallery)
    using Item = std::shared_ptr<ResponseData::Item>;

    static constexpr int PREV_PAGES_TO_PRELOAD = 2;
    static constexpr int NEXT_PAGES_TO_PRELOAD = 2;

    engine::Ref<engine::Button> m_CancelButton;
    engine::Ref<engine::DropDown> m_WorldNameDropdown, m_LevelNameDropdown, m_CreatedByDropdown,
        m_SortByDropdown;
    engine::Ref<engine::Toggle> m_IncludeFailsToggle;
    engine::Ref<engine::SceneObject> m_LoadingScreen;
    engine::Ref<EmptyListMessage> m_ZeroItemsMessage;
    engine::Ref<PageFooter> m_Footer;
    engine::Ref<engine::SceneObject> m_Content, m_ContentGrid, m_GallerySlotPrefab;
    engine::Ref<GalleryThumbnailPlayer> m_ThumbnailPlayer;
    engine::Ref<Panel_GalleryVideo> m_GalleryVideo;

    // Where Close leads back to. Open resets both, so callers set them afterwards.
    bool m_ReturnToWorkshop = false;
    bool m_ReturnToMainMenu = false;

    void Created() override { Init(); }
    void Opened() override;
    void Update() override;
    void Closed() override;

    void OpenCampaignLevel(const std::string& id);  // an empty id shows all levels
    void OpenWorkshopItem(const Item& item);
    void Open(const std::string& levelName = {});
    void Close();
    void TryOpenItemAfterLoad(const std::string& id);  // only if it is on the first page

    void SetWorkshopItem(const Item& item);
    void SetCampaignLevel(const std::string& levelName) { SetLevelFilterByName(levelName); }
    void SetLevelFilterByName(const std::string& name);
    void SetWorldFilterByName(const std::string& name);
    void DownloadAllItemsByOwnerIdAsync(const std::string& ownerId, const std::string& createdByName);
    void UpdateDropdownItemLoc();

    // Called by Gallery when a request was answered.
    void DownloadCompleted(int requestedPage, int numPages, int numItems);
    void DownloadFailed(long responseCode);

    // Called by Panel_GalleryVideo.
    GallerySlot* GetSlotForIndex(int index) const;
    bool OnFirstPage() const { return m_CurrentPageNum == 0; }
    bool OnLastPage() const { return m_CurrentPageNum + 1 == Gallery::GetNumPages(); }
    void OnNextPage() { TurnPage(1); }
    void OnPreviousPage() { TurnPage(-1); }
    void PageForwardAndLoadSlotIndex(int slotIndex);
    void PageBackwardAndLoadSlotIndex(int slotIndex);
    void RefreshHover();
    void OnEntryDeleted();

  private:
    template <class Value>
    using ByName = std::map<std::string, Value, std::less<>>;

    void Init();
    void OnCancel();
    void ProcessInput();
    void OnHoverChange(GallerySlot& slot, bool hover);
    void OnSlotPressed();
    void OpenVideo(GallerySlot& slot);

    // The search filter, in Panel_GalleryFilter.cpp.
    void InitFilters();
    void PopulateLists(const Item& item);
    void PopulateWorldNameDropdown();
    void PopulateLevelNameDropdown(const Item& item);
    std::string GetLevelNameFromId(const std::string& id) const;
    void AddNameToCreatedByDropdown(const std::string& name);
    void UpdateCreatedByLoc();
    void UpdateSortByLoc();
    void SetCreatedByFilterToCommunity();
    void SetSortByFilterToMostRecent();
    void OnIncludeFailsChanged(bool isOn);
    std::string_view ResolveCreatedBy(GalleryCreatedBy createdBy) const;
    void GalleryItemsFilterUpdate();

    // Loading and showing pages, in Panel_GalleryPages.cpp.
    void RefreshIfFilterChanged();
    void TurnPage(int step);
    void GoToPage(int pageIndex);
    void RefreshContent();
    void DownloadItemsAsync();
    void TryPreloadItemsAsync();
    void RequestPage(int pageIndex);
    void RefreshSlots();
    void PlaySlotAfterDownload();
    void RefreshFooter();
    void ShowLoadingScreen(bool show);
    void ShowZeroItemsMessage(bool show);
    int64_t FirstIndexOfPage() const { return int64_t{m_CurrentPageNum} * Gallery::GetNumItemsPerPages(); }

    std::array<engine::Ref<GallerySlot>, Gallery::NUM_SLOTS_PER_PAGE> m_Slots;
    engine::Ref<GallerySlot> m_CurrentSlot;  // the tile under the pointer, even while the video view is open
    int m_CurrentPageNum = 0;
    bool m_DownloadInProgress = false;
    bool m_HasFailed = false;
    int m_SlotIndexToPlayAfterDownload = -1;
    std::string m_ItemIdToPlayAfterDownload;

    bool m_IncludeFails = false;
    GalleryCreatedBy m_CreatedByFilter = GalleryCreatedBy::COMMUNITY;
    GallerySortBy m_SortByFilter = GallerySortBy::MOST_RECENT;
    std::shared_ptr<GalleryFilterParameters> m_GalleryFilterParameters =
        std::make_shared<GalleryFilterParameters>();
    GalleryFilterParameters m_LastGalleryFilterParameters;  // of the last request
    // What the texts in the drop-down lists stand for.
    ByName<const CampaignLevel*> m_LevelNameLevelMap;
    ByName<const CampaignWorld*> m_WorldNameWorldMap;
    ByName<Item> m_LevelNameItemMap;
    ByName<std::string> m_NameOwnerIdMap;
    std::string m_RestoreLevelFilterName;  // chosen before Open, restored in Closed
    // Shows the workshop item again from which the gallery was opened.
    std::function<void()> m_ReopenItemView;
};
