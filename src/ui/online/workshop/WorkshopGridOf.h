/*
 * Turns the service's records into tiles and moves them through two lists. MakeSlot builds a tile,
 * which waits inactive in m_PendingSlots until ShowPendingSlots activates it, moves it to m_Slots
 * and stores the page in the cache. Downloaded, cached and local records all take this path. A
 * page fetched ahead is merely cached, unless the player is already waiting for it.
 */
#pragma once

#include <algorithm>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "engine/scene/SceneObject.h"
#include "online/workshop/WorkshopCaches.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "ui/online/workshop/WorkshopGrid.h"

// Adds tiles and cached pages to a WorkshopGrid. New tiles stay hidden until the grid's next update, so that
// a reply never changes what the player is just clicking on.
template <class Slot, class Record>
class WorkshopGridOf : public WorkshopGrid {
  public:
    using Page = typename WorkshopPageCache<Record>::Page;

    // m_Slots holds the tiles on show, m_PendingSlots those that wait for ShowPendingSlots.
    std::vector<engine::Ref<Slot>> m_Slots, m_PendingSlots;

    // The index is a position on the shown page, so with 12 tiles 0 to 11 are valid; others, such
    // as -1, give null.
    Slot* GetSlotForIndex(int index) const {
        return index >= 0 && index < std::ssize(m_Slots) ? m_Slots[static_cast<size_t>(index)].Get()
                                                         : nullptr;
    }
    int NumActiveSlots() const {
        return static_cast<int>(
            std::ranges::count_if(m_Slots, [](const auto& slot) { return slot->Object().IsActive(); }));
    }

    // If MakeSlot refuses the record, nothing is queued and the result is null.
    Slot* CreatePendingSlot(const std::shared_ptr<Record>& record, engine::SceneObject& parent) {
        Slot* slot = MakeSlot(record, parent);
        if (!slot) return nullptr;
        slot->Object().SetActive(false);
        m_PendingSlots.emplace_back(slot);
        return slot;
    }
    void CreatePendingSlots(const Page& records) {
        constexpr size_t MaxTiles = 100;  // more than any list requests, in case the service sends too much
        for (size_t i = 0; i < std::min(records.size(), MaxTiles); i++)
            CreatePendingSlot(records[i], *m_ContentGrid);
    }
    void DestroySlots() override { DestroyAll(m_Slots); }
    void DestroyPendingSlots() override { DestroyAll(m_PendingSlots); }

    // The service counts pages from 1, so an awaited page number of 3 is stored under index 2.
    // Both values are read before ClearDownloadExtraPage ends the fetch they describe.
    void ProcessExtraPage(const Page& records) {
        const bool isAwaited = IsWaitingForExtraPage();
        const int pageIndex = m_ExtraPageIndexDownloading - 1;
        ClearDownloadExtraPage();
        if (!isAwaited) return Cache().AddPage(pageIndex, m_SearchFilter, records);
        CreatePendingSlots(records);
        // The totals are passed on unchanged, as an extra page belongs to the same search.
        // ShowPendingSlots caches it later.
        DownloadCompleted(m_NumPages, m_TotalItems, m_ItemsPerPage);
    }

  protected:
    // May return null.
    virtual Slot* MakeSlot(const std::shared_ptr<Record>& record, engine::SceneObject& parent) = 0;
    virtual const std::shared_ptr<Record>& RecordOf(const Slot& slot) const = 0;
    virtual WorkshopPageCache<Record>& Cache() const = 0;

    // Shows records from this device, all on one page.
    void ShowLocalList(const Page& records) {
        StartLocalList();
        CreatePendingSlots(records);
        // Five records are reported as one page of 5 items with 5 per page.
        const int count = static_cast<int>(records.size());
        DownloadCompleted(1, count, count);
    }

    Slot* FindSlot(const std::string& id) const {
        for (const auto& slot : m_Slots)
            if (RecordOf(*slot)->id == id) return slot;
        return nullptr;
    }

    void RemoveRecord(const std::string& id) {
        // The cached page is corrected even if no tile shows the record.
        Cache().Remove(m_CurrentPageIndex, m_SearchFilter, id);
        Slot* slot = FindSlot(id);
        if (!slot) return;
        std::erase_if(m_Slots, [&](const auto& each) { return each.Get() == slot; });
        slot->Object().Discard();
    }

    bool HasPendingSlots() const override { return !m_PendingSlots.empty(); }
    bool HasActiveSlot() const override { return NumActiveSlots() > 0; }

  private:
    static void DestroyAll(std::vector<engine::Ref<Slot>>& slots) {
        // The member is emptied before the first Discard, so it holds no discarded tiles.
        for (const auto& slot : std::exchange(slots, {}))
            if (slot) slot->Object().Discard();
    }

    // The page is cached from its tiles, not from the reply: if MakeSlot refuses 1 of 12 records,
    // 11 are stored.
    void ShowPendingSlots() override {
        Page shown;
        for (const auto& slot : std::exchange(m_PendingSlots, {})) {
            slot->Object().SetActive(true);
            m_Slots.push_back(slot);
            shown.push_back(RecordOf(*slot));
        }
        if (CachesPages()) Cache().AddPage(m_CurrentPageIndex, m_SearchFilter, std::move(shown));
    }

    bool LoadPageFromCache(const WorkshopSearchFilter& filter) override {
        Cache().UpdateFilter(filter);
        const Page* page = Cache().GetPage(m_CurrentPageIndex, filter);
        if (page) CreatePendingSlots(*page);
        // True means that the page was cached, even if no tile came of it.
        return page != nullptr;
    }

    bool IsPageCached(int pageIndex) const override {
        return Cache().GetPage(pageIndex, m_SearchFilter) != nullptr;
    }
};
