/*
 * Fetches pages of shared replays for one search and caches them by page index, and also uploads
 * and deletes replays. SetFilter chooses the search and has to come before DownloadAllAsync, which
 * turns the filter into a query and sends it through TnManager. The reply goes to OnPageResponse,
 * which checks that its request still counts, and then to StorePage, which updates the totals and
 * the cache before telling the window. Everything is static, so there is a single search and cache
 * for the whole game.
 */
#include "online/gallery/Gallery.h"

#include <algorithm>
#include <cstdint>

#include "engine/core/Log.h"
#include "engine/net/Url.h"
#include "foundation/GameManager.h"
#include "foundation/utils/UtilsFormat.h"
#include "online/client/Command.h"
#include "online/client/TnManager.h"
#include "online/client/WebAddresses.h"
#include "online/gallery/GalleryFilterParameters.h"
#include "online/gallery/GalleryUploadBody.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "progress/CampaignLevel.h"
#include "ui/GameUI.h"
#include "ui/online/gallery/Panel_Gallery.h"

namespace {

struct NamedValue {
    std::string name, value;
};

// Weekly challenges share the item field with workshop levels. The prefix tells them apart, and
// decides both the parameter's name and whether the id is converted.
NamedValue ItemParameter(const std::string& itemId) {
    if (!itemId.starts_with(WeeklyChallenges::LEVEL_ID_PREFIX)) return {"item_id", itemId};
    return {"weekly_challenge_item_id", WeeklyChallenges::ConvertWeeklyChallengeLevelId(itemId)};
}

// The value is empty if none of the three ids is set, and FormatQuery then leaves the parameter
// out.
NamedValue LevelParameter(const GalleryFilterParameters& filter) {
    if (!filter.m_LevelId.empty()) return {"leaderboard_id", filter.m_LevelId};
    if (!filter.m_ItemId.empty()) return ItemParameter(filter.m_ItemId);
    return {"world_id", filter.m_WorldId};
}

// Page 2 of world "w1", for everybody and sorted by date, gives
// "?page=2&world_id=w1&sort=date&include_fails=false".
std::string FormatQuery(const GalleryFilterParameters& filter) {
    std::string query = "?page=" + std::to_string(filter.m_PageNum);
    for (const NamedValue& parameter : {LevelParameter(filter), NamedValue{"ownership", filter.m_Ownership}})
        if (!parameter.value.empty())
            query += "&" + parameter.name + "=" + engine::Url::EncodeQueryValue(parameter.value);
    return query + "&sort=" + filter.m_Sort + "&include_fails=" + (filter.m_IncludeFails ? "true" : "false");
}

engine::HttpForm CreateUploadForm(const GalleryUploadBody& body) {
    engine::HttpForm form;
    form.AddField("build", body.m_Build);
    if (!body.m_LevelId.empty()) form.AddField("leaderboard_id", body.m_LevelId);
    if (!body.m_ItemId.empty()) {
        const NamedValue item = ItemParameter(body.m_ItemId);
        form.AddField(item.name, item.value);
    }
    form.AddField("result", body.m_Result);
    form.AddField("max_stress", Utils::FormatOneDecimalPlace_Floor(body.m_MaxStress));
    form.AddField("budget_used", body.m_BudgetUsed);
    form.AddBinaryData("video", body.m_Video, "video.dat");
    form.AddBinaryData("video_preview", body.m_VideoPreview, "video_preview.png", "image/png");
    return form;
}

// A reply without paging data holds the only page.
ResponseData::PaginationMeta GetPaginationMeta(const ResponseData::GalleryItemList& list) {
    if (list.meta) return *list.meta;
    ResponseData::PaginationMeta whole;
    whole.last_page = 1;
    // With 4 entries, both numbers are 4 and StorePage computes one page. An empty list gives 0
    // for both, and so no pages.
    whole.total = whole.per_page = static_cast<int>(list.data.size());
    return whole;
}

Panel_Gallery* GalleryWindow() {
    return GameUI::m_Instance ? GameUI::m_Instance->m_Gallery.Get() : nullptr;
}

}  // namespace

void Gallery::SetFilter(std::shared_ptr<const GalleryFilterParameters> parameters) {
    // A mere change of page keeps the cache, because DifferentFrom ignores the page number.
    // ClearCache also resets the filter, so the new one must be stored after it.
    if (!s_CurrentCacheFilter || parameters->DifferentFrom(*s_CurrentCacheFilter)) ClearCache();
    s_CurrentCacheFilter = std::move(parameters);
}

void Gallery::DownloadAllAsync() {
    if (!s_CurrentCacheFilter || !TnManager::m_Instance) return;
    const std::string query = FormatQuery(*s_CurrentCacheFilter);
    engine::LogInfo("Params " + query);

    // The reply is matched by this number, and its page index is fixed now, because the filter may
    // have been replaced by the time it arrives.
    const int request = ++s_NumCommands, pageIndex = s_CurrentCacheFilter->m_PageNum - 1;
    s_ActiveCommands.insert(request);
    Command command(Command::Action::GalleryDownloadAll);
    command.AppendToUrl(query);
    command.OnResponse<ResponseData::GalleryItemList>(
        [request, pageIndex](const auto& list, long responseCode) {
            OnPageResponse(request, pageIndex, list.get(), responseCode);
        });
    TnManager::Send(std::move(command));
}

void Gallery::OnPageResponse(int request, int pageIndex, const ResponseData::GalleryItemList* list,
                             long responseCode) {
    Panel_Gallery* window = GalleryWindow();
    // The number is gone if ClearCache ran after the request was sent. The window is still told
    // that a download has ended, but nothing is stored.
    if (s_ActiveCommands.erase(request) == 0) {
        if (window) window->DownloadCompleted(IGNORED_PAGE, 0, 0);
        return;
    }
    if (list) return StorePage(pageIndex, *list);
    // The cached pages stay for now, but the next reply with a total other than 0 makes StorePage
    // start an empty cache.
    m_NumItems = 0;
    if (window) window->DownloadFailed(responseCode);
}

void Gallery::StorePage(int pageIndex, const ResponseData::GalleryItemList& list) {
    const ResponseData::PaginationMeta paging = GetPaginationMeta(list);
    const int total = std::max(paging.total, 0), perPage = std::max(paging.per_page, 0);
    m_NumItemsPerPage = perPage;
    // Rounds up: 31 entries at 15 per page give (31 + 14) / 15 = 3 pages. The 64-bit sum can't
    // overflow, and a page size of 0 must not reach the division.
    m_NumPages = perPage == 0 ? 0 : static_cast<int>((int64_t{total} + perPage - 1) / perPage);
    // If the total has changed, entries have moved to other pages, so the cached pages are outdated.
    if (!CacheAvailable() || total != m_NumItems) s_CurrentGalleryPageCache.emplace();
    // Set only after the comparison above, which needs the previous total.
    m_NumItems = total;
    (*s_CurrentGalleryPageCache)[pageIndex] = list.data;
    if (Panel_Gallery* window = GalleryWindow())
        window->DownloadCompleted(pageIndex, paging.last_page, total);
}

// The result points into the cache. It becomes invalid when the page is dropped or the cache is
// cleared or started anew, so don't keep it.
const Gallery::Page* Gallery::TryGetCachedPage(int pageIndex) {
    if (!CacheAvailable()) return nullptr;
    const auto found = s_CurrentGalleryPageCache->find(pageIndex);
    return found == s_CurrentGalleryPageCache->end() ? nullptr : &found->second;
}

// Without a filter, DownloadAllAsync does nothing until SetFilter is called again.
void Gallery::ClearCache() {
    m_NumItems = 0;
    s_CurrentCacheFilter = nullptr;
    s_CurrentGalleryPageCache.reset();
    s_ActiveCommands.clear();
}

void Gallery::CleanupDistantPages(int referencePage) {
    if (!CacheAvailable()) return;
    // The range includes its lower end but not its upper one: around page 10, a distance of 3
    // covers pages 7 to 12. Pages beyond the last one are never within it.
    const auto isWithin = [referencePage](int page, int distance) {
        const int64_t offset = int64_t{page} - referencePage;
        return offset >= -distance && offset < distance && page < m_NumPages;
    };
    std::erase_if(*s_CurrentGalleryPageCache,
                  [&](const auto& page) { return !isWithin(page.first, MAX_PRESERVE_PAGE_DISTANCE); });
    for (const auto& [index, entries] : *s_CurrentGalleryPageCache) {
        if (isWithin(index, MAX_PRESERVE_THUMBNAIL_DISTANCE)) continue;
        // Entries are shared pointers, so whoever else holds this entry sees its picture disappear
        // too. The other data stays.
        for (const Entry& entry : entries) entry->previewTexture = nullptr;
    }
}

void Gallery::UploadReplayAsync(const GalleryUploadBody& body, OnUploadReplay callback) {
    Command command(Command::Action::GalleryUploadReplay, CreateUploadForm(body));
    command.OnResponse<ResponseData::GalleryItem>(
        [callback = std::move(callback)](const Entry& entry, long responseCode) {
            if (!callback) return;
            // A reply without an entry id counts as a failure, as the caller would have nothing to
            // refer to the replay by.
            if (!entry || entry->id.empty()) return callback({}, Command::FailureMessage(responseCode));
            callback(entry->id, "");
        });
    TnManager::Send(std::move(command));
}

void Gallery::DeleteEntryAsync(const std::string& entryId, OnDeleteReplay callback) {
    Command command(Command::Action::GalleryDeleteEntry, entryId);
    command.OnCompleted([entryId, callback = std::move(callback)](const std::string& failureMessage) {
        // Done before the callback, so that a caller who redraws from the cache no longer finds
        // the entry.
        if (failureMessage.empty()) RemoveEntry(entryId);
        if (callback) callback(failureMessage);
    });
    TnManager::Send(std::move(command));
}

// `m_NumItems` stays unchanged on purpose: the next reply then has a different total, which tells StorePage
// that entries have moved to other pages.
void Gallery::RemoveEntry(const std::string& entryId) {
    if (!CacheAvailable()) return;
    // Entries don't move up from later pages; the page just gets shorter. If 31 entries were
    // known, a later reply with a total of 30 starts a new cache.
    for (auto& page : *s_CurrentGalleryPageCache)
        std::erase_if(page.second, [&](const Entry& entry) { return entry->id == entryId; });
}

std::string Gallery::FormatURL(const std::string& id) {
    return WebAddresses::Get().m_GallerySite + engine::Url::EncodeSegment(id);
}

void Gallery::LaunchForCurrentLevel(const std::string& itemToOpen) {
    Panel_Gallery& window = *GalleryWindow();
    const GameMode mode = GameManager::GetGameMode();
    // In other modes, or if no workshop item is known, nothing is opened and `itemToOpen` is
    // ignored.
    if (mode == GameMode::WORKSHOP && Workshop::m_LastPlayedWorkshopItem)
        window.OpenWorkshopItem(Workshop::m_LastPlayedWorkshopItem);
    else if (mode == GameMode::CAMPAIGN)
        window.OpenCampaignLevel(Campaign::m_CurrentLevel ? Campaign::m_CurrentLevel->m_Id : "");
    else
        return;
    if (!itemToOpen.empty()) window.TryOpenItemAfterLoad(itemToOpen);
}
