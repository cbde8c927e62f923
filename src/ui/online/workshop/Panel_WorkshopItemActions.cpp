/*
 * Carries out the window's actions on the stored level: endorsing, following, opening the gallery,
 * copying the ID, editing, deleting and moving to a neighbour. Changes are also passed on to the
 * tile or the grid if there is one, as both may be null. Next and previous stay on the grid's page
 * as long as they can; at its edge they ask the grid for another page and close this window.
 */
#include "engine/core/Log.h"
#include "foundation/Localize.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopFollowing.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopBrowse.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/Panel_WorkshopSearch.h"
#include "ui/online/workshop/Panel_WorkshopUpdateItem.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpMessage.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_WorkshopItem for all buttons that neither download nor play the level.

void Panel_WorkshopItem::OnDuckingClicked() {
    // The update dialog and the gallery can be open together with this panel. A click beside it
    // must not close it then.
    if (!IsEditing() && !IsShown(*GameUI::m_Instance->m_Gallery)) Close();
}

void Panel_WorkshopItem::OnEndorse() {
    Workshop::ToggleEndorsement(*m_Item);
    InterfaceAudio::Play("ui_settings_toggle");
    // Read again after toggling, so that the window and the tile show the same resulting state.
    const bool isEndorsed = Workshop::IsItemEndorsed(m_Item->id);
    UpdateEndorsements(m_Item->endorsments, isEndorsed);
    if (m_Slot) m_Slot->UpdateEndorsements(m_Item->endorsments, isEndorsed);
}

void Panel_WorkshopItem::OnFollow() {
    const ResponseData::User& author = m_Item->ownedBy;
    if (WorkshopFollowing::IsFollowingUserId(author.id))
        WorkshopFollowing::UnFollowUserId(author.id);
    else
        WorkshopFollowing::FollowUserId(author);
    InterfaceAudio::Play("ui_settings_toggle");
    RefreshFollowButtonIcon();
}

void Panel_WorkshopItem::OnGallery() {
    const GameUI& ui = *GameUI::m_Instance;
    Close();
    // If the gallery is already open, closing this window is enough to get back to it.
    if (IsShown(*ui.m_Gallery)) return;
    ui.m_Workshop->Close(true);
    ui.m_Gallery->OpenWorkshopItem(m_Item);
    ui.m_Gallery->m_ReturnToWorkshop = true;
}

void Panel_WorkshopItem::OnCopyToClipboard() {
    CopyWithSound(m_Item->id);
}

void Panel_WorkshopItem::OnEdit() {
    if (m_Item) m_WorkshopUpdateItemPanel->Open(m_Slot, m_Item);
}

void Panel_WorkshopItem::OnTrash() {
    // While the question is open, a new page may arrive and open this panel for another level.
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_WORKSHOP_DELETE"), [this, item = m_Item] {
        if (item == m_Item) OnTrashConfirm();
    });
}

void Panel_WorkshopItem::OnTrashConfirm() {
    const std::string id = m_Item->id;
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_STATUS_DELETING_WORKSHOP_ITEM"));
    // The callback keeps the tile instead of this panel, which may show another level by the time
    // the reply arrives.
    Workshop::DeleteItemAsync(id, [slot = m_Slot](const std::string& failureMessage) {
        OnWorkshopDeleteComplete(failureMessage, slot);
    });
    if (m_SlotGrid) m_SlotGrid->HandleLevelDeletion(id);
    Close();
}

void Panel_WorkshopItem::OnWorkshopDeleteComplete(const std::string& failureMessage, WorkshopItemSlot* slot) {
    const GameUI& ui = *GameUI::m_Instance;
    if (failureMessage.empty()) {
        ui.m_Status->Complete(Localize::Get("UI_STATUS_DELETE_WORKSHOP_ITEM_SUCCESS"));
        if (slot) SetShown(*slot, false);
    } else {
        ui.m_Status->Complete(Localize::Get("UI_STATUS_DELETE_WORKSHOP_ITEM_FAILED"));
        engine::LogWarning("Workhop Item Delete Failure: " + failureMessage);
    }
    // Also searches again after a failure, because OnTrashConfirm has told the grid about the
    // deletion without waiting for the reply.
    ui.m_Workshop->m_WorkshopBrowsePanel->m_WorkshopSearchPanel->ForceSearch();
}

// With 20 levels per page, level 45 is at index 5 of its page. Without a grid, or with a page size
// of 0, the index is returned unchanged, which also avoids a division by zero.
int Panel_WorkshopItem::SlotIndexFromVideoIndex(int videoIndex) const {
    const int perPage = m_SlotGrid ? m_SlotGrid->m_ItemsPerPage : 0;
    return perPage > 0 ? videoIndex % perPage : videoIndex;
}

bool Panel_WorkshopItem::IsLastSlot(int slotIndex) const {
    return m_SlotGrid && m_SlotGrid->m_ItemsPerPage == slotIndex + 1;
}

void Panel_WorkshopItem::OnNext() {
    // With 20 per page, level 19 is in the last slot, so the next page is loaded and its slot 0
    // requested. Without a grid IsLastSlot returns false, so the grid isn't dereferenced.
    if (!IsLastSlot(SlotIndexFromVideoIndex(m_ItemIndex)) || m_SlotGrid->OnLastPage())
        return OpenNeighbour(1);
    m_SlotGrid->PageForwardAndLoadSlotIndex(0);
    Close();
}

void Panel_WorkshopItem::OnPrev() {
    if (!m_SlotGrid || SlotIndexFromVideoIndex(m_ItemIndex) != 0 || m_SlotGrid->OnFirstPage())
        return OpenNeighbour(-1);
    // From level 20, which is slot 0 of its page, this leads to slot 19 of the page before.
    m_SlotGrid->PageBackwardAndLoadSlotIndex(m_SlotGrid->m_ItemsPerPage - 1);
    Close();
}

// Opens the next or previous level of the same page. If there is none, this panel stays as it is.
void Panel_WorkshopItem::OpenNeighbour(int step) {
    const int slotIndex = SlotIndexFromVideoIndex(m_ItemIndex) + step;
    // Without a grid there are no neighbours, and the player just hears the beep.
    WorkshopItemSlot* slot = m_SlotGrid ? m_SlotGrid->GetSlotForIndex(slotIndex) : nullptr;
    if (!slot) return InterfaceAudio::PlayErrorBeep();
    Open(m_SlotGrid, slot, slot->m_Item, m_ItemIndex + step, m_NumItems);
}
