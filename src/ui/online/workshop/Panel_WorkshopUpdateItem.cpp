/*
 * Sends the edited texts of one level as up to two independent requests and waits for their
 * replies. OnUpdate compares the texts with the record, sets a flag for each upload and counts
 * them in m_AutoCloseWhenZero. Each reply goes through ApplyUpdate, which writes the confirmed
 * text into the shared record and lowers the count, and Update closes the dialog at 0. Every
 * request keeps the record it was sent for, so a late reply can't be mistaken for one about the
 * level shown now.
 */
#include "ui/online/workshop/Panel_WorkshopUpdateItem.h"

#include "engine/content/FieldValues.h"
#include "foundation/Localize.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/online/workshop/WorkshopItemSlot.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_WorkshopUpdateItem, WorkshopTextsDialog, m_UpdateButton, m_WaitingAnimation)

void Panel_WorkshopUpdateItem::Created() {
    WorkshopTextsDialog::Created();
    ConnectEntry(*m_UpdateButton, &Panel_WorkshopUpdateItem::OnUpdate);
}

void Panel_WorkshopUpdateItem::Update() {
    WorkshopTextsDialog::Update();
    RefreshWaitingState();
    // Close sets the count back to NoChangeExpected, so this happens once even if Update still
    // runs during the fade.
    if (m_AutoCloseWhenZero == 0) Close();
}

void Panel_WorkshopUpdateItem::Open(WorkshopItemSlot* slot, Item item) {
    FadeIn();
    m_Item = std::move(item);
    m_Slot = slot;
    ShowTexts(m_Item->title, m_Item->description);
    // Uploads for the level shown before may still be running, but they must not block the button
    // for this one.
    m_UploadingTitle = m_UploadingDescription = false;
    m_AutoCloseWhenZero = NoChangeExpected;
    RefreshWaitingState();
    SetShown(*GameUI::m_Instance->m_WorkshopItemPanel, false);
}

void Panel_WorkshopUpdateItem::Close() {
    m_AutoCloseWhenZero = NoChangeExpected;
    FadeOut();
    InterfaceAudio::Play("ui_window_close");
    SetShown(*GameUI::m_Instance->m_WorkshopItemPanel, true);
}

void Panel_WorkshopUpdateItem::RefreshWaitingState() const {
    const bool isWaiting = m_UploadingTitle || m_UploadingDescription;
    m_WaitingAnimation->SetActive(isWaiting);
    // Hiding the button keeps a second OnUpdate from resetting the flags and the count while
    // replies are due.
    SetShown(*m_UpdateButton, !isWaiting);
}

void Panel_WorkshopUpdateItem::OnUpdate() {
    InterfaceAudio::Play("ui_menu_select");
    const std::string title = TrimmedTitle(), description = TrimmedDescription();
    if (title.empty()) return PopUpWarning::Display(Localize::Get("WARN_WORKSHOP_NO_TITLE"));
    m_UploadingTitle = title != m_Item->title;
    m_UploadingDescription = description != m_Item->description;
    const int numChanges = int{m_UploadingTitle} + int{m_UploadingDescription};
    // A new title with an old description gives 1, two new texts give 2. With no change the count
    // must not be 0, or the next Update would close the dialog.
    m_AutoCloseWhenZero = numChanges > 0 ? numChanges : NoChangeExpected;
    if (numChanges == 0) return PopUpWarning::Display(Localize::Get("WARN_WORKSHOP_UPDATE_SKIPPED"));

    if (m_UploadingTitle)
        Workshop::SetTitleAsync(m_Item->id, title,
                                [self = engine::Ref(this), changed = m_Item](const Item& reply) {
                                    if (self) self->OnSetTitleComplete(changed, reply);
                                });
    if (m_UploadingDescription)
        Workshop::SetDescriptionAsync(m_Item->id, description,
                                      [self = engine::Ref(this), changed = m_Item](const Item& reply) {
                                          if (self) self->OnSetDescriptionComplete(changed, reply);
                                      });
}

void Panel_WorkshopUpdateItem::OnSetTitleComplete(const Item& changed, const Item& reply) {
    // Compares pointers, not contents. The flag is cleared on failure too, which brings the button
    // back for another try.
    if (changed == m_Item) m_UploadingTitle = false;
    ApplyUpdate(changed, reply, &ResponseData::Item::title, "WARN_WORKSHOP_UPDATE_FAIL");
}

void Panel_WorkshopUpdateItem::OnSetDescriptionComplete(const Item& changed, const Item& reply) {
    if (changed == m_Item) m_UploadingDescription = false;
    ApplyUpdate(changed, reply, &ResponseData::Item::description, "WARN_WORKSHOP_UPDATE_DESC_FAIL");
}

// Each change is shown at once, because the other one may fail, or the player may close the dialog before its
// reply.
void Panel_WorkshopUpdateItem::ApplyUpdate(const Item& changed, const Item& reply,
                                           std::string ResponseData::Item::*text, const char* failureKey) {
    // A failure leaves the count as it is: of two changes with one confirmed, 1 remains and the
    // dialog stays open.
    if (!reply || reply->id != changed->id) {
        if (!PopUpWarning::IsActive()) PopUpWarning::Display(Localize::Get(failureKey));
        return;
    }
    (*changed).*text = (*reply).*text;
    // The record is updated even if the dialog has moved on; only the count and the views are
    // skipped.
    if (changed != m_Item) return;
    m_AutoCloseWhenZero--;
    Panel_WorkshopItem& view = *GameUI::m_Instance->m_WorkshopItemPanel;
    view.UpdateFooter();
    view.UpdateHeader();
    // The tile may be gone by the time the reply arrives.
    if (m_Slot) m_Slot->UpdateFooter();
}
