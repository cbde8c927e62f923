#pragma once

#include <algorithm>
#include <cstdlib>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Time.h"
#include "online/client/ResponseData.h"
#include "online/workshop/WorkshopSearchFilter.h"

inline constexpr float WORKSHOP_PAGE_LIFE_SECONDS = 300.0f;

// Keeps the pages of one search, counted from 0, so that turning back needs no request. Calls with a
// different filter, or with none, find nothing and change nothing. A page is kept for some minutes, and only
// while the player is near it, because a page with its pictures takes 7 MB.
template <class Record>
class WorkshopPageCache {
  public:
    using Page = std::vector<std::shared_ptr<Record>>;
    using Filter = std::optional<WorkshopSearchFilter>;

    static constexpr int MAX_PAGE_DISTANCE = 4;

    void UpdateFilter(const WorkshopSearchFilter& filter) {
        if (filter.DifferentFrom(m_Filter)) m_Pages.clear();
        m_Filter = filter;
    }

    // If the page is already there, it stays as it is.
    void AddPage(int pageIndex, const Filter& filter, Page records) {
        if (filter != m_Filter || GetPage(pageIndex, filter)) return;
        m_Pages[pageIndex] = {std::move(records), engine::Time::UnscaledNow()};
        std::erase_if(m_Pages, [pageIndex](const auto& page) {
            return std::abs(page.first - pageIndex) > MAX_PAGE_DISTANCE;
        });
    }

    // Returns null if the page isn't cached or is too old.
    const Page* GetPage(int pageIndex, const Filter& filter) const {
        const auto page = m_Pages.find(pageIndex);
        if (filter != m_Filter || page == m_Pages.end()) return nullptr;
        return engine::Time::UnscaledNow() - page->second.time < WORKSHOP_PAGE_LIFE_SECONDS
                   ? &page->second.records
                   : nullptr;
    }

    void Remove(int pageIndex, const Filter& filter, const std::string& id) {
        if (!GetPage(pageIndex, filter)) return;
        Page& page = m_Pages[pageIndex].records;
        const auto record = std::ranges::find_if(page, [&](const auto& each) { return each->id == id; });
        if (record != page.end()) page.erase(record);
    }

    void Clear() {
        m_Filter.Clear();
        m_Pages.clear();
    }

  private:
    struct CachedPage {
        Page records;
        float time = 0.0f;
    };

    WorkshopSearchFilter m_Filter;
    std::map<int, CachedPage> m_Pages;
};

// The cached pages of the workshop's levels and of its campaigns.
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
