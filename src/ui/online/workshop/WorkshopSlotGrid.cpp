/*
 * Fills the grid with levels from the service or from this device, and opens Panel_WorkshopItem
 * for a chosen tile. Requests go through Workshop, whose records come back as pending tiles. What
 * has to wait for those tiles is noted in m_ForceShowPanel or m_SlotIndexToPlayAfterDownload, and
 * OnPageShown acts on it once they are in m_Slots.
 */
#include "ui/online/workshop/WorkshopSlotGrid.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopFeatured.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(WorkshopSlotGrid, WorkshopGrid, m_WorkshopItemSlotPrefab, m_IsFeaturedRow)

namespace {

// Null as long as the game's UI or its workshop panel is missing; HideItemPanel then does nothing.
Panel_WorkshopItem* GetItemPanel() {
    const GameUI* ui = GameUI::m_Instance;
    return ui && ui->m_Workshop ? ui->m_Workshop->m_WorkshopItemPanel.Get() : nullptr;
}

void HideItemPanel() {
    if (const Panel_WorkshopItem* view = GetItemPanel()) SetShown(*view, false);
}

}  // namespace

void WorkshopSlotGrid::Enabled() {
    HideItemPanel();
}

void WorkshopSlotGrid::Disabled() {
    HideItemPanel();
}

int WorkshopSlotGrid::PageSize() const {
    return m_IsFeaturedRow ? Panel_WorkshopFeatured::MAX_POPULAR_ITEMS : DEFAULT_ITEMS_PER_PAGE;
}

bool WorkshopSlotGrid::ShouldShowFooter() const {
    return !IsShown(*GetItemPanel());
}

void WorkshopSlotGrid::Download(const WorkshopFilterParameters& parameters, bool isExtra) {
    isExtra ? Workshop::DownloadExtraItemsAsync(*this, parameters)
            : Workshop::DownloadItemsAsync(*this, parameters);
}

void WorkshopSlotGrid::DownloadSingleItemAsync(const std::string& id) {
    if (m_DownloadInProgress) return;
    StartSingleDownload();
    // IfCurrent notes the request number as it stands after StartSingleDownload, and the reply is
    // dropped if another list has been requested since.
    Workshop::ReadItemAsync(
        id, IfCurrent([this](const Item& item, long responseCode) { OnReadSingleItem(item, responseCode); }));
}

void WorkshopSlotGrid::OnReadSingleItem(const Item& item, long responseCode) {
    if (!item) return SingleDownloadFailed(responseCode);
    // Wrapped in a list of one, so that the level takes the same path as a page. There may still
    // be no tile, as MakeSlot can refuse it.
    ResponseData::ItemList list;
    list.data = {item};
    Workshop::ProcessItemList(list, *this);
    if (HasPendingSlots()) m_PendingSlots.front()->m_ForceShowPanel = true;
}

void WorkshopSlotGrid::PopulateRecentlyPlayedLevels(bool includeUnplayed, int maxShown) {
    Page levels = PersistentWorkshopItems::m_Items.RecentlyPlayed(includeUnplayed);
    // Weekly challenges are removed before the list is cut, so they use up no places: of 10 levels
    // with 3 weekly ones, a maximum of 8 shows the other 7.
    std::erase_if(levels,
                  [](const Item& item) { return item->id.starts_with(WeeklyChallenges::LEVEL_ID_PREFIX); });
    if (std::ssize(levels) > maxShown) levels.resize(static_cast<size_t>(maxShown));
    ShowLocalList(levels);
    WorkshopCaches::ClearLevelCache();
}

// Returns null if the prefab is unusable, or if the search is for unsolved levels and this one is
// solved.
WorkshopItemSlot* WorkshopSlotGrid::MakeSlot(const Item& item, engine::SceneObject& parent) {
    if (!m_WorkshopItemSlotPrefab || !m_WorkshopItemSlotPrefab->Get<WorkshopItemSlot>()) return nullptr;
    // The service may not know yet that the player has solved the level.
    if (m_SearchFilter && m_SearchFilter->m_UnsolvedByMe && Workshop::m_SolvedLevelIds.contains(item->id))
        return nullptr;
    WorkshopItemSlot* slot =
        engine::SceneObject::Copy(*m_WorkshopItemSlotPrefab, &parent).Get<WorkshopItemSlot>();
    slot->m_Item = item;
    slot->m_SlotGrid = this;
    item->LoadPreviewImageAsync();
    // Has to follow the assignment of m_Item, without which UpdateFooter returns at once.
    slot->UpdateFooter();
    return slot;
}

void WorkshopSlotGrid::OnPageShown() {
    for (const auto& slot : m_Slots)
        if (std::exchange(slot->m_ForceShowPanel, false))
            GetItemPanel()->Open(this, slot, slot->m_Item, 0, 1);

    // Reset before use, so that a later page doesn't open a tile again.
    const int slotIndex = std::exchange(m_SlotIndexToPlayAfterDownload, -1);
    if (slotIndex == -1) return;
    if (WorkshopItemSlot* slot = GetSlotForIndex(slotIndex)) return OnSlotClicked(slot);
    engine::LogWarning("Invalid m_SlotIndexToPlayAfterDownload " + std::to_string(slotIndex));
}

void WorkshopSlotGrid::OnNextPage() {
    // The sound is for a turned page; if there is none, TurnPage has already beeped.
    if (TurnPage(1)) InterfaceAudio::Play("ui_menu_select");
}

// The index counts from 0 on the new page, so the last tile of a full page of 12 is 11.
void WorkshopSlotGrid::PageForwardAndLoadSlotIndex(int slotIndex) {
    OnNextPage();
    m_SlotIndexToPlayAfterDownload = slotIndex;
}

void WorkshopSlotGrid::PageBackwardAndLoadSlotIndex(int slotIndex) {
    OnPreviousPage();
    m_SlotIndexToPlayAfterDownload = slotIndex;
}

void WorkshopSlotGrid::SelectSlot(WorkshopItemSlot* slot) {
    if (!slot) return;
    const auto found = std::ranges::find_if(m_Slots, [&](const auto& each) { return each.Get() == slot; });
    // Both factors come from the service, so their product may not fit into an int.
    const int64_t itemIndex = found - m_Slots.begin() + int64_t{m_CurrentPageIndex} * m_ItemsPerPage;
    GetItemPanel()->Open(this, slot, slot->m_Item, static_cast<int>(itemIndex), m_TotalItems);
}

// SelectSlot opens the panel silently; the sound belongs to the click.
void WorkshopSlotGrid::OnSlotClicked(WorkshopItemSlot* slot) {
    if (!slot) return;
    SelectSlot(slot);
    InterfaceAudio::Play("ui_menu_select");
}

void WorkshopSlotGrid::HandleLevelDeletion(const std::string& id) {
    // Removed first, so that index 0 is a remaining tile. If none is left, SelectSlot gets null
    // and the panel isn't opened anew.
    RemoveRecord(id);
    SelectSlot(GetSlotForIndex(0));
}
