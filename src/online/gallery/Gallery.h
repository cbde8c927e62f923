#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "online/client/ResponseData.h"

struct GalleryFilterParameters;
struct GalleryUploadBody;

// The replays that players have shared on the web service. Keeps the pages of one search, and tells
// Panel_Gallery when a page has arrived.
class Gallery {
  public:
    using Entry = std::shared_ptr<ResponseData::GalleryItem>;
    using Page = std::vector<Entry>;
    // In both callbacks, the message is empty on success.
    using OnUploadReplay =
        std::function<void(const std::optional<std::string>& entryId, const std::string& failureMessage)>;
    using OnDeleteReplay = std::function<void(const std::string& failureMessage)>;

    static constexpr int NUM_SLOTS_PER_PAGE = 15;
    static constexpr int MAX_PRESERVE_PAGE_DISTANCE = 30;  // pages further from the current one are dropped
    static constexpr int MAX_PRESERVE_THUMBNAIL_DISTANCE = 3;  // pages further away lose their pictures
    static constexpr int VIDEO_PREVIEW_WIDTH = 512;
    static constexpr int VIDEO_PREVIEW_HEIGHT = 288;
    // Page index that the window gets for a reply to an earlier search.
    static constexpr int IGNORED_PAGE = -1;

    static void Init() {}  // nothing to prepare

    static void SetFilter(std::shared_ptr<const GalleryFilterParameters> parameters);
    static void DownloadAllAsync();  // requests the page that the filter names

    // Page indices count from 0.
    static bool CacheAvailable() { return s_CurrentGalleryPageCache.has_value(); }
    static bool IsPageCached(int pageIndex) { return TryGetCachedPage(pageIndex) != nullptr; }
    static const Page* TryGetCachedPage(int pageIndex);
    static int GetItemCount() { return m_NumItems; }
    static int GetNumPages() { return m_NumPages; }
    static int GetNumItemsPerPages() { return m_NumItemsPerPage; }
    static void ClearCache();  // replies that are still on their way will be ignored
    static void CleanupDistantPages(int referencePage);

    static void UploadReplayAsync(const GalleryUploadBody& body, OnUploadReplay callback);
    static void DeleteEntryAsync(const std::string& entryId, OnDeleteReplay callback);

    static std::string FormatURL(const std::string& id);
    static void LaunchForCurrentLevel(const std::string& itemToOpen = {});

  private:
    static void OnPageResponse(int request, int pageIndex, const ResponseData::GalleryItemList* list,
                               long responseCode);
    static void StorePage(int pageIndex, const ResponseData::GalleryItemList& list);
    static void RemoveEntry(const std::string& entryId);

    static inline std::shared_ptr<const GalleryFilterParameters> s_CurrentCacheFilter;
    static inline std::optional<std::map<int, Page>> s_CurrentGalleryPageCache;
    static inline int m_NumItemsPerPage = 0;
    static inline int m_NumPages = 0;
    static inline int m_NumItems = 0;
    static inline int s_NumCommands = 0;
    static inline std::set<int> s_ActiveCommands;  // numbers of the requests whose replies still count
};
