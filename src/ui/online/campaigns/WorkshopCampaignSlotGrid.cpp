/*
 * Fills the campaign list from the web or from local records, and keeps the item panel in step
 * with the selected campaign. MakeSlot turns a campaign into a slot, and SelectSlot marks a slot,
 * scrolls to it and opens its campaign in the panel. Clicks, keys and deletions all go through
 * SelectSlot. Update hides the panel while there is nothing to show, and reads the keys that move
 * between campaigns while Shift is held.
 */
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"
#include "engine/ui/Element.h"
#include "engine/ui/controls/ScrollView.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/common/EmptyListMessage.h"
#include "ui/online/common/PageFooter.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "view/audio/InterfaceAudio.h"

using engine::KeyCode;

FIELDS_OF_DERIVED(WorkshopCampaignSlotGrid, WorkshopGrid, m_SlotPrefab)

Panel_WorkshopCampaign& WorkshopCampaignSlotGrid::Tab() const {
    return *GameUI::m_Instance->m_Workshop->m_WorkshopCampaignPanel;
}

void WorkshopCampaignSlotGrid::Enabled() {
    SetCampaignItemPanelActive(IsShown(*GameUI::m_Instance->m_Gallery));
}

void WorkshopCampaignSlotGrid::Disabled() {
    SetCampaignItemPanelActive(false);
}

void WorkshopCampaignSlotGrid::Update() {
    WorkshopGrid::Update();
    // Checked every frame, because loading can start or a list can turn out empty while the panel
    // is already open.
    if (IsLoadingScreenShown() || IsShown(*m_ZeroItemsMessage)) SetCampaignItemPanelActive(false);
    if (!m_PaginationKeysDisabled && AreArrowKeysForCampaigns()) ProcessInput();
}

bool WorkshopCampaignSlotGrid::AreArrowKeysForCampaigns() {
    return engine::Input::IsHeld(KeyCode::LeftShift) || engine::Input::IsHeld(KeyCode::RightShift);
}

void WorkshopCampaignSlotGrid::ProcessInput() {
    using engine::Input::WentDown;
    if (WentDown(KeyCode::UpArrow) || WentDown(engine::LetterKey('W'))) OnPreviousCampaign();
    // D, not S, is the key for the next campaign; this isn't a mistake.
    if (WentDown(KeyCode::DownArrow) || WentDown(engine::LetterKey('D'))) OnNextCampaign();
}

void WorkshopCampaignSlotGrid::SetCampaignItemPanelActive(bool isActive) {
    // This is also called while the whole interface is being destroyed.
    const Panel_Workshop* window = GameUI::m_Instance ? GameUI::m_Instance->m_Workshop.Get() : nullptr;
    if (window && window->m_WorkshopCampaignItemPanel)
        SetShown(*window->m_WorkshopCampaignItemPanel, isActive);
}

void WorkshopCampaignSlotGrid::Download(const WorkshopFilterParameters& parameters, bool isExtra) {
    if (isExtra)
        WorkshopCampaign::DownloadExtraPageAsync(*this, parameters);
    else
        WorkshopCampaign::DownloadAsync(*this, parameters);
}

void WorkshopCampaignSlotGrid::DownloadSingleCampaignAsync(const std::string& id) {
    // A request made during a download is dropped, not queued.
    if (m_DownloadInProgress) return;
    StartSingleDownload();
    WorkshopCampaign::ReadAsync(id, IfCurrent([this](const Campaign& campaign, long responseCode) {
                                    OnReadComplete(campaign, responseCode);
                                }));
}

void WorkshopCampaignSlotGrid::OnReadComplete(const Campaign& campaign, long responseCode) {
    if (!campaign) return SingleDownloadFailed(responseCode);
    // A single campaign is wrapped in a list of one, so that the code for whole lists can process
    // it.
    ResponseData::CampaignList list;
    list.data.push_back(campaign);
    WorkshopCampaign::ProcessCampaignList(list, *this);
}

void WorkshopCampaignSlotGrid::PopulateRecentlyPlayedCampaigns(bool includeUnplayed) {
    Page campaigns = PersistentWorkshopCampaigns::m_Campaigns.RecentlyPlayed(includeUnplayed);
    // The minimum matters because resize can also grow the page: 75 campaigns are cut to 60, but
    // 12 stay 12 instead of being filled up with empty entries.
    campaigns.resize(std::min(campaigns.size(), MAX_RECENTLY_PLAYED_CAMPAIGNS));
    ShowLocalList(campaigns);
    WorkshopCaches::ClearCampaignCache();
}

void WorkshopCampaignSlotGrid::PopulateClassicCampaigns() {
    Page campaigns;
    // The page keeps the order of the ID list. An ID without a stored record is skipped.
    for (const std::string_view id : CampaignWorkshop::m_ClassicCampaignIDs)
        if (const auto* record = PersistentWorkshopCampaigns::Get(std::string(id)))
            campaigns.push_back(record->definition);
    ShowLocalList(campaigns);
}

WorkshopCampaignSlot* WorkshopCampaignSlotGrid::MakeSlot(const Campaign& campaign,
                                                         engine::SceneObject& parent) {
    // The picture comes from the first item, and front() on an empty list is undefined, so a
    // campaign without items gets no slot.
    if (campaign->items.empty()) return nullptr;
    auto* slot = engine::SceneObject::Copy(*m_SlotPrefab, &parent).Get<WorkshopCampaignSlot>();
    slot->m_Campaign = campaign;
    slot->m_SlotGrid = this;
    campaign->items.front()->LoadPreviewImageAsync();
    slot->UpdateBody();
    return slot;
}

void WorkshopCampaignSlotGrid::SelectSlot(WorkshopCampaignSlot* slot) {
    // Callers rely on this check: they pass on what GetSlotForIndex returns, even when the page
    // may be empty.
    if (!slot) return;
    // Visiting every slot clears the old selection in the same pass that sets the new one.
    for (const auto& each : m_Slots) each->SetSelected(each.Get() == slot);
    m_ScrollRect->ScrollTo(*slot->Object().Get<engine::Element>());
    // The reply may arrive while another tab is shown.
    if (IsActiveAndEnabled())
        GameUI::m_Instance->m_Workshop->m_WorkshopCampaignItemPanel->Open(slot->m_Campaign);
}

void WorkshopCampaignSlotGrid::OnSlotClicked(WorkshopCampaignSlot* slot) {
    if (!slot) return;
    SelectSlot(slot);
    // The sound belongs to the click, not to SelectSlot, which also runs when a page is shown or a
    // campaign is deleted.
    InterfaceAudio::Play("ui_menu_select");
}

// Tries the neighbour of the selected slot, and turns the page if there is none. On a page of 10,
// a step of 1 from index 9 gives 10, which has no slot, so the next page is shown if the footer
// allows it. A step of -1 from index 0 gives -1 and leads to the previous page in the same way.
// Does nothing if no slot is selected.
void WorkshopCampaignSlotGrid::MoveSelection(int direction) {
    const auto selected = std::ranges::find_if(m_Slots, [](const auto& slot) { return slot->IsSelected(); });
    if (selected == m_Slots.end()) return;
    if (WorkshopCampaignSlot* next =
            GetSlotForIndex(static_cast<int>(selected - m_Slots.begin()) + direction))
        SelectSlot(next);
    else if (direction < 0 ? m_Footer->CanGoToPreviousPage() : m_Footer->CanGoToNextPage())
        TurnPageWithSound(direction);
}

void WorkshopCampaignSlotGrid::TurnPageWithSound(int direction) {
    // TurnPage reports whether it did anything, so a refused turn stays silent.
    if (TurnPage(direction)) InterfaceAudio::Play("ui_menu_select");
}

void WorkshopCampaignSlotGrid::HandleCampaignDeletion(const std::string& id) {
    RemoveRecord(id);
    // While a download runs, the list may still get slots, so it's too early to call it empty.
    if (m_Slots.empty() && !m_DownloadInProgress) m_ZeroItemsMessage->Show(EmptyListMessage::Reason::Empty);
    SelectSlot(GetSlotForIndex(0));
}

void WorkshopCampaignSlotGrid::HideSlot(const std::string& campaignId) {
    // Only the object is hidden. The slot stays in m_Slots, so the indices of the others don't
    // change.
    if (const WorkshopCampaignSlot* slot = FindSlot(campaignId)) SetShown(*slot, false);
}
