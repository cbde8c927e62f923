/*
 * Adapts the shared grid for web records to campaigns. The private overrides supply what differs:
 * the download, the page size, the slot for a record and the cache. The selection isn't stored
 * here but in the slots, and the methods that change it end in SelectSlot.
 */
#pragma once

#include <string>

#include "ui/online/campaigns/WorkshopCampaignSlot.h"
#include "ui/online/workshop/WorkshopGridOf.h"

class Panel_WorkshopCampaign;

// The list of campaigns. One of them is always selected, and Panel_WorkshopCampaignItem shows it.
class WorkshopCampaignSlotGrid : public WorkshopGridOf<WorkshopCampaignSlot, ResponseData::Campaign> {
    FIELDS(WorkshopCampaignSlotGrid)
    static constexpr int DEFAULT_ITEMS_PER_PAGE = 10;
    // Limits PopulateRecentlyPlayedCampaigns, whose list is built from local records and not from
    // a downloaded page.
    static constexpr size_t MAX_RECENTLY_PLAYED_CAMPAIGNS = 60;

    engine::Ref<engine::SceneObject> m_SlotPrefab;

    // Needs a living GameUI, unlike SetCampaignItemPanelActive, which also copes with its absence.
    Panel_WorkshopCampaign& Tab() const;

    void Enabled() override;
    void Update() override;
    void Disabled() override;

    void DownloadAsync(const WorkshopSearchFilter& filter, int pageIndex) {
        DownloadPageAsync(filter, pageIndex);
    }
    void DownloadSingleCampaignAsync(const std::string& id);
    void PopulateRecentlyPlayedCampaigns(bool includeUnplayed);
    void PopulateClassicCampaigns();

    // The buttons and MoveSelection share TurnPageWithSound, so a page turns with the same sound
    // either way.
    void OnPreviousPage() override { TurnPageWithSound(-1); }
    void OnNextPage() override { TurnPageWithSound(1); }

    void SelectSlot(WorkshopCampaignSlot* slot);
    void OnSlotClicked(WorkshopCampaignSlot* slot);
    // At the first or last campaign of a page, these turn the page.
    void OnPreviousCampaign() { MoveSelection(-1); }
    void OnNextCampaign() { MoveSelection(1); }
    void PageForwardAndLoadSlotIndex(int /*slotIndex*/) { OnNextPage(); }
    void PageBackwardAndLoadSlotIndex(int /*slotIndex*/) { OnPreviousPage(); }

    void HandleCampaignDeletion(const std::string& id);
    void HideSlot(const std::string& campaignId);

    // True while Shift is held: the arrows then move between campaigns, otherwise between levels.
    static bool AreArrowKeysForCampaigns();

  private:
    using Campaign = std::shared_ptr<ResponseData::Campaign>;

    void OnReadComplete(const Campaign& campaign, long responseCode);
    void MoveSelection(int direction);
    void TurnPageWithSound(int direction);
    void ProcessInput();
    static void SetCampaignItemPanelActive(bool isActive);

    void Download(const WorkshopFilterParameters& parameters, bool isExtra) override;
    int PageSize() const override { return DEFAULT_ITEMS_PER_PAGE; }
    // Selects the first campaign whichever way the page was turned, so that the item panel doesn't
    // stay on one from the page before.
    void OnPageShown() override { SelectSlot(GetSlotForIndex(0)); }
    // Returns null for a campaign without items.
    WorkshopCampaignSlot* MakeSlot(const Campaign& campaign, engine::SceneObject& parent) override;
    // The reference points into the slot, so it's valid only as long as the slot lives.
    const Campaign& RecordOf(const WorkshopCampaignSlot& slot) const override { return slot.m_Campaign; }
    // The cache is static, so its pages outlive this grid.
    WorkshopPageCache<ResponseData::Campaign>& Cache() const override {
        return WorkshopCaches::m_CachedCampaignSlots;
    }
};
