#pragma once

#include <algorithm>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "online/client/ResponseData.h"
#include "online/workshop/WorkshopSearchFilter.h"

// The pages of one search, counted from 0, so that turning back costs no request. Whoever asks with another
// filter, or with none, finds nothing and changes nothing.
template <class Record>
class WorkshopPageCache {
  public:
    using Page = std::vector<std::shared_ptr<Record>>;
    using Filter = std::optional<WorkshopSearchFilter>;

    void UpdateFilter(const WorkshopSearchFilter& filter) {
        if (filter.DifferentFrom(m_Filter)) m_Pages.clear();
        m_Filter = filter;
    }

    // A page that is there already stays as it is.
    void AddPage(int pageIndex, const Filter& filter, Page records) {
        if (filter == m_Filter) m_Pages.try_emplace(pageIndex, std::move(records));
    }

    const Page* GetPage(int pageIndex, const Filter& filter) const {
        const auto page = m_Pages.find(pageIndex);
        return filter == m_Filter && page != m_Pages.end() ? &page->second : nullptr;
    }

    void Remove(int pageIndex, const Filter& filter, const std::string& id) {
        if (!GetPage(pageIndex, filter)) return;
        Page& page = m_Pages[pageIndex];
        const auto record = std::ranges::find_if(page, [&](const auto& each) { return each->id == id; });
        if (record != page.end()) page.erase(record);
    }

    void Clear() {
        m_Filter.Clear();
        m_Pages.clear();
    }

  private:
    WorkshopSearchFilter m_Filter;
    std::map<int, Page> m_Pages;
};

class WorkshopCaches {
  public:
    static inline WorkshopPageCache<ResponseData::Item> m_CachedLevelSlots;
    static inline WorkshopPageCache<ResponseData::Campaign> m_CachedCampaignSlots;

    static void ClearLevelCache() { m_CachedLevelSlots.Clear(); }
    static void ClearCampaignCache() { m_CachedCampaignSlots.Clear(); }
    static void ClearAll() {
        ClearCampaignCache();
        ClearLevelCache();
    }
};
