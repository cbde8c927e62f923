/*
 * Declares the level version of the tiled grid, used in two ways that m_IsFeaturedRow tells apart.
 * A featured row has its own page size and bypasses the page cache, while the levels tab caches
 * its pages and fetches ahead. The base class decides when to download or show a page, and calls
 * the private overrides for the parts that depend on levels.
 */
#pragma once

#include <string>

#include "ui/online/workshop/WorkshopGridOf.h"
#include "ui/online/workshop/WorkshopItemSlot.h"

// A list of workshop levels as tiles: the pages of the levels tab, or one row of the featured tab.
class WorkshopSlotGrid : public WorkshopGridOf<WorkshopItemSlot, ResponseData::Item> {
    FIELDS(WorkshopSlotGrid)
    static constexpr int DEFAULT_ITEMS_PER_PAGE = 12;

    engine::Ref<engine::SceneObject> m_WorkshopItemSlotPrefab;
    // Has to be set before the first request, which depends on it for the page size.
    bool m_IsFeaturedRow = false;

    void Enabled() override;
    void Disabled() override;

    void DownloadItemsAsync(const WorkshopSearchFilter& filter, int pageIndex) {
        DownloadPageAsync(filter, pageIndex);
    }
    void DownloadSingleItemAsync(const std::string& id);
    void PopulateRecentlyPlayedLevels(bool includeUnplayed, int maxShown);

    void OnNextPage() override;
    // After these, Panel_WorkshopItem opens for that tile once the page has arrived.
    void PageForwardAndLoadSlotIndex(int slotIndex);
    void PageBackwardAndLoadSlotIndex(int slotIndex);

    void SelectSlot(WorkshopItemSlot* slot);
    void OnSlotClicked(WorkshopItemSlot* slot);
    void HandleLevelDeletion(const std::string& id);

  private:
    using Item = std::shared_ptr<ResponseData::Item>;

    void OnReadSingleItem(const Item& item, long responseCode);

    void Download(const WorkshopFilterParameters& parameters, bool isExtra) override;
    int PageSize() const override;
    bool CachesPages() const override { return !m_IsFeaturedRow; }
    bool ShouldShowFooter() const override;
    void OnPageShown() override;
    // Forgets the tile to open, or the next list that loads would open it instead.
    void OnNothingShown() override { m_SlotIndexToPlayAfterDownload = -1; }
    WorkshopItemSlot* MakeSlot(const Item& item, engine::SceneObject& parent) override;
    const Item& RecordOf(const WorkshopItemSlot& slot) const override { return slot.m_Item; }
    // The cache lies outside the grid, so all grids of this class share it.
    WorkshopPageCache<ResponseData::Item>& Cache() const override {
        return WorkshopCaches::m_CachedLevelSlots;
    }

    // Position on the awaited page, or -1 if no tile is to be opened.
    int m_SlotIndexToPlayAfterDownload = -1;
};
