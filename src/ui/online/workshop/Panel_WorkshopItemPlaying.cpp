/*
 * Starts the shown level, downloading it first if necessary. OnPlay either calls Play at once or
 * remembers the wish in m_PlayAfterDownload, and the end of the download then continues with Play.
 * Play checks that the level is stored, starts it, marks it as played and closes the windows that
 * led to it.
 */
#include "online/campaigns/CampaignWorkshop.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopLevelDownload.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "ui/online/gallery/Panel_Gallery.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopItem.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

// The part of Panel_WorkshopItem that downloads the level and plays it.

void Panel_WorkshopItem::OnImage() {
    // The detector is asked first, so that it also sees clicks made during a download, when the
    // buttons are hidden.
    if (m_LastClickTime.DetectDoubleClick() && m_PlayEditButtons->IsActive()) OnPlay();
}

void Panel_WorkshopItem::OnPlay() {
    InterfaceAudio::Play("ui_menu_select");
    if (!PersistentWorkshopItems::NeedsDownload(*m_Item)) return Play();
    m_PlayAfterDownload = true;
    DownloadItem();
}

// The download continues when this panel is closed or shows another level, and its level is stored in any
// case.
void Panel_WorkshopItem::DownloadItem() {
    SetWaiting(true);
    WorkshopLevelDownload::Start(m_Item,
                                 [self = engine::Ref(this), item = m_Item](const std::string& failure) {
                                     if (self) self->OnPayloadDownloadComplete(item, failure);
                                 });
}

void Panel_WorkshopItem::OnPayloadDownloadComplete(const Item& item, const std::string& failure) {
    WorkshopLevelDownload::LogOutcome(failure);
    // The panel shows another level by now, whose waiting state and buttons must not be touched.
    if (item != m_Item) return;
    SetWaiting(false);
    if (!failure.empty()) return DisplayDownloadFailedPopup();
    // A level must not start by itself after the player has closed the window.
    if (m_PlayAfterDownload && IsActiveAndEnabled() && !IsClosing()) Play();
}

void Panel_WorkshopItem::DisplayDownloadFailedPopup() {
    WarnOfFailedLevelDownload();
    PopUpWarning::UseCancelButtonInsteadOfOK();
}

void Panel_WorkshopItem::Play() {
    if (!PersistentWorkshopItems::Exists(m_Item->id)) return DisplayDownloadFailedPopup();
    // With a tile the level is played on its own, without one as part of the current campaign. If
    // it doesn't start, nothing is marked as played and the window stays open.
    if (!CampaignWorkshop::StartLevel(m_Item, m_Slot ? nullptr : CampaignWorkshop::m_CampaignData)) return;
    PersistentWorkshopItems::SetItemAsPlayed(m_Item->id);
    Close();

    const GameUI& ui = *GameUI::m_Instance;
    // Without a tile the level was opened from a campaign. The campaign counts as played too, and
    // the workshop is hidden without calling its Close.
    if (!m_Slot) {
        if (CampaignWorkshop::IsPlayingACampaign())
            Panel_WorkshopCampaignItem::SetPersistentCampaignAsPlayed(Workshop::m_LastPlayedCampaign->id);
        return SetShown(*ui.m_Workshop, false);
    }
    CampaignWorkshop::m_CampaignData = nullptr;
    ui.m_Workshop->Close(true);
    // Otherwise the gallery would reopen the window from which it was opened, above the level.
    ui.m_Gallery->m_ReturnToWorkshop = ui.m_Gallery->m_ReturnToMainMenu = false;
    ui.m_Gallery->Close();
}
