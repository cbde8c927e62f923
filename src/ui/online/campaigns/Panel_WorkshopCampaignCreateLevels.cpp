/*
 * Fetches the player's published levels page by page and shows the campaign's levels as rows to
 * add, remove, move and select. PopulateSlots starts the download, OnMyItemsDownloaded requests
 * the further pages, and DisplayLevelsInCampaign builds the rows at the end. m_ItemIds is the
 * campaign itself, and m_Slots holds its visible rows. Both keep the same order, but an id may
 * lack a row, so a row's index must go through IdOfSlot before it is used on the ids.
 */
#include "ui/online/campaigns/Panel_WorkshopCampaignCreate.h"

#include <algorithm>
#include <span>
#include <utility>

#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/Localize.h"
#include "input/GameInput.h"
#include "input/PointerEvents.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/client/TnManager.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopFilterParameters.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/menus/campaign/FileSlotCampaign.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignPickLevel.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_WorkshopCampaignCreate for its two lists: the player's levels in the workshop, and those
// that are in the campaign.

void Panel_WorkshopCampaignCreate::PopulateSlots() {
    DestroySlots();
    // A download already under way is left to finish. It builds the rows from m_ItemIds as it is
    // at the end, so it also serves a campaign opened in the meantime.
    if (std::exchange(m_Downloading, true)) return;
    m_MyItems.clear();
    DownloadMyItemsAsync(1);
}

void Panel_WorkshopCampaignCreate::DownloadMyItemsAsync(int page) {
    Command command(Command::Action::WorkshopDownload);
    command.AppendToUrl(Workshop::FormatDownloadPageParameters(WorkshopFilterParameters::OwnItems(page)));
    command.OnResponse<ResponseData::ItemList>([self = engine::Ref(this), page](const auto& list, long) {
        if (self) self->OnMyItemsDownloaded(page, list.get());
    });
    TnManager::Send(std::move(command));
}

void Panel_WorkshopCampaignCreate::OnMyItemsDownloaded(int page, const ResponseData::ItemList* list) {
    const bool hasLevels = list && !list->data.empty();
    // Without page counts, a page that has levels is taken for the last one. A missing list gives
    // 0, which matches no page number.
    int lastPage = list && list->meta ? list->meta->last_page : hasLevels ? page : 0;
    // Some services count no pages for an empty list.
    if (list && list->meta && !hasLevels) lastPage = std::max(lastPage, 1);
    if (hasLevels) m_MyItems.insert(m_MyItems.end(), list->data.begin(), list->data.end());
    // An empty page ends the download even if more pages were announced.
    if (hasLevels && page < lastPage) return DownloadMyItemsAsync(page + 1);

    m_Downloading = false;
    // If page 2 of 3 fails, lastPage is 0, and 2 != 0 marks the list as incomplete. If page 1 is
    // empty and the service counts 0 pages, lastPage was raised to 1 and the list is complete.
    m_DownloadFailed = page != lastPage;  // after an incomplete list, nobody knows which levels are gone
    DisplayLevelsInCampaign();
    const Panel_WorkshopCampaignPickLevel& picker = *GameUI::m_Instance->m_Workshop->m_PickLevelPanel;
    if (IsShown(picker) && picker.m_FileLoader->NumSlots() == 0) OpenLevelPicker();  // it waits for the list
}

void Panel_WorkshopCampaignCreate::DisplayLevelsInCampaign() {
    DestroySlots();
    // After an incomplete download, a level that isn't found may still exist, so it gets no row
    // instead of one that calls it gone. Its id stays in m_ItemIds and is saved with the campaign.
    for (const std::string& id : m_ItemIds) {
        if (const ResponseData::Item* item = GetMyItem(id))
            AddSlot(*m_SlotPrefab, id, item->title);
        else if (!m_DownloadFailed)
            AddSlot(*m_GoneSlotPrefab, id, Localize::Get("UI_WORKSHOP_CAMPAIGN_LEVEL_GONE"));
    }
    RenumberSlotDisplayNames();
    m_LevelList->ScrollToTop();
}

const ResponseData::Item* Panel_WorkshopCampaignCreate::GetMyItem(const std::string& id) const {
    const auto item = std::ranges::find_if(m_MyItems, [&](const auto& each) { return each->id == id; });
    return item == m_MyItems.end() ? nullptr : item->get();
}

// Counts the campaign's levels without those that are known to be gone.
size_t Panel_WorkshopCampaignCreate::CountLevelsLeft() const {
    if (m_DownloadFailed) return m_ItemIds.size();
    return std::ranges::count_if(m_ItemIds, [&](const std::string& id) { return GetMyItem(id) != nullptr; });
}

void Panel_WorkshopCampaignCreate::DestroySlots() {
    for (const auto& slot : std::exchange(m_Slots, {})) slot->Object().Discard();
}

void Panel_WorkshopCampaignCreate::AddSlot(engine::SceneObject& prefab, const std::string& levelId,
                                           const std::string& title) {
    auto* slot = engine::SceneObject::Copy(prefab, m_SlotsParent).Get<FileSlotCampaign>();
    // The row's file name holds the level's id here; IdOfSlot searches for it.
    slot->m_FileName = levelId;
    slot->m_DisplayName->SetText(title);
    m_Slots.emplace_back(slot);
}

void Panel_WorkshopCampaignCreate::AddLevelToCampaign(const std::string& levelId, const std::string& title) {
    // The id and the row both go to the end of their lists, so the common order holds even if
    // earlier ids have no row.
    m_ItemIds.push_back(levelId);
    AddSlot(*m_SlotPrefab, levelId, title);
    RenumberSlotDisplayNames();
}

bool Panel_WorkshopCampaignCreate::SlotsContainLevelId(const std::string& levelId) const {
    // Searches the ids and not the rows, so a level that has no row is found too.
    return std::ranges::find(m_ItemIds, levelId) != m_ItemIds.end();
}

void Panel_WorkshopCampaignCreate::RenumberSlotDisplayNames() {
    // The old number is stripped before the new one is added, or titles would gather prefixes.
    // Rows are counted, not ids: if the first id has no row, the row of the second id still gets
    // index 0.
    int index = 0;
    for (const auto& slot : m_Slots) {
        const std::string title = WorkshopCampaign::StripNumberPrefixFromTitle(slot->m_DisplayName->Text());
        GameUI::SetAndEnableText(*slot->m_DisplayName, slot->m_DisplayNameSystemFont,
                                 CampaignWorkshop::FormatTitle(index++, title));
    }
}

void Panel_WorkshopCampaignCreate::SelectSlotUnderPointer() {
    if (!GameInput::GetMouseButtonDown(0)) return;
    const auto slot =
        std::ranges::find_if(m_Slots, [](const auto& each) { return each->m_PointerEvents->m_IsHovering; });
    if (slot != m_Slots.end()) SelectSlot(**slot);
}

void Panel_WorkshopCampaignCreate::SelectSlot(const FileSlotCampaign& selectedSlot) {
    // The highlights are the only record of the selection, and SelectedIndex reads them back.
    // Setting each of them keeps one row selected at most.
    for (const auto& slot : m_Slots) slot->m_SelectedHighlight->SetActive(slot.Get() == &selectedSlot);
    InterfaceAudio::Play("ui_menu_select");
}

int Panel_WorkshopCampaignCreate::SelectedIndex() const {
    const auto slot =
        std::ranges::find_if(m_Slots, [](const auto& each) { return each->m_SelectedHighlight->IsActive(); });
    return slot == m_Slots.end() ? -1 : static_cast<int>(slot - m_Slots.begin());
}

// Finds the id that belongs to a row. Ids without a row may lie in between, and an id may occur twice.
std::vector<std::string>::iterator Panel_WorkshopCampaignCreate::IdOfSlot(int index) {
    // Each search starts behind the previous match, so equal ids are paired with their rows in
    // order. With ids A, B, A and no row for B, index 1 matches position 0 first, goes on from
    // position 1 and ends at position 2. The index must be that of an existing row.
    auto next = m_ItemIds.begin();
    for (const auto& slot : std::span(m_Slots).first(static_cast<size_t>(index) + 1))
        next = std::find(next, m_ItemIds.end(), slot->m_FileName) + 1;
    return next - 1;
}

void Panel_WorkshopCampaignCreate::OnAddLevel() {
    // After a failed download, adding a level also tries again. The picker then opens with the
    // loading text, and OnMyItemsDownloaded opens it again once the list has ended.
    if (m_DownloadFailed) PopulateSlots();
    OpenLevelPicker();
    InterfaceAudio::Play("ui_window_open");
}

void Panel_WorkshopCampaignCreate::OpenLevelPicker() {
    // The picker offers only the player's own levels. After an outage, the game may not know yet who plays.
    const bool isUnknown = m_DownloadFailed || Workshop::GetLocalPlayerId().empty();
    // Loading is tested first, because m_DownloadFailed keeps its old value until the new download
    // ends.
    const char* whyEmpty = m_Downloading ? "UI_LOADING"
                           : isUnknown   ? "UI_WEB_FAILED_HINT"
                                         : "UI_WORKSHOP_CAMPAIGN_NOTHING_TO_PICK";
    GameUI::m_Instance->m_Workshop->m_PickLevelPanel->Open(*this, m_MyItems,
                                                           static_cast<int>(m_ItemIds.size()), whyEmpty);
}

void Panel_WorkshopCampaignCreate::RemoveSelectedSlot() {
    const int index = SelectedIndex();
    if (index < 0) return InterfaceAudio::PlayErrorBeep();
    const auto removed = m_Slots.begin() + index;
    // The id must be found while the row is still in m_Slots, since IdOfSlot walks the rows up to
    // and including this one.
    m_ItemIds.erase(IdOfSlot(index));
    (*removed)->Object().Discard();
    const auto next = m_Slots.erase(removed);
    RenumberSlotDisplayNames();
    if (m_Slots.empty()) return InterfaceAudio::Play("ui_menu_select");
    // Selects the row that moved into the gap, or the new last row if the last one was removed, so
    // further presses go on removing.
    SelectSlot(next == m_Slots.end() ? *m_Slots.back() : **next);
}

void Panel_WorkshopCampaignCreate::MoveSelectedLevel(int direction) {
    const int from = SelectedIndex(), to = from + direction;
    // A missing selection needs its own test: from is -1 then, and a move down would give a valid
    // target of 0.
    if (from < 0 || to < 0 || to >= std::ssize(m_Slots)) return InterfaceAudio::PlayErrorBeep();
    const FileSlotCampaign& neighbour = *m_Slots[static_cast<size_t>(to)];
    m_LevelList->ScrollTo(*neighbour.Object().Get<engine::Element>());  // the moved row takes this place

    // The ids are swapped before the rows, because IdOfSlot relies on both having the same order.
    // With ids A, X, B and no row for X, moving B up gives B, X, A, and X keeps its place.
    std::iter_swap(IdOfSlot(from), IdOfSlot(to));
    std::iter_swap(m_Slots.begin() + from, m_Slots.begin() + to);
    // The scene objects don't follow the order of the vector by themselves.
    for (size_t i = 0; i < m_Slots.size(); i++) m_Slots[i]->Object().SetSiblingIndex(i);
    RenumberSlotDisplayNames();
    InterfaceAudio::Play("ui_menu_select");
}
