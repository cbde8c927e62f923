/*
 * Shows a single workshop campaign and keeps its stored definition and its levels up to date. The
 * campaign on display is the shared CampaignWorkshop::m_CampaignData. Open sets it, reads it again
 * from the service if the stored one is stale, stores it, and starts a download if levels need an
 * update; levels are fetched one after the other. Update redraws the panel in each frame, so a
 * change of state shows without a further call. Replies can arrive after the panel is gone or
 * shows another campaign, so the callbacks test a reference and carry their own id or campaign.
 */
#include "ui/online/campaigns/Panel_WorkshopCampaignItem.h"

#include <algorithm>

#include "engine/content/FieldValues.h"
#include "engine/core/DateText.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/ScrollView.h"
#include "foundation/Localize.h"
#include "input/PointerEvents.h"
#include "online/campaigns/CampaignWorkshop.h"
#include "online/campaigns/ClassicCampaigns.h"
#include "online/campaigns/WorkshopCampaign.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/Panel_FileLoader.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"
#include "ui/online/common/WebPanelHelpers.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopSearch.h"
#include "ui/popups/Panel_Status.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/popups/PopUpWarning.h"
#include "view/audio/InterfaceAudio.h"

namespace {

// 30 minutes of 60 seconds, in the unit of Time::LocalTicks.
constexpr int64_t TicksUntilCampaignIsStale = 30 * 60 * engine::TicksPerSecond;

Panel_WorkshopCampaign& CampaignTab() {
    return *GameUI::m_Instance->m_Workshop->m_WorkshopCampaignPanel;
}

// Replaces the stored definition with the author's latest one, and keeps what the player has achieved.
void StoreCampaign(const std::shared_ptr<ResponseData::Campaign>& campaign) {
    PersistentWorkshopCampaign* record = PersistentWorkshopCampaigns::Get(campaign->id);
    if (!record) return PersistentWorkshopCampaigns::Create(campaign);
    record->definition = campaign;
    PersistentWorkshopCampaigns::Save(*record);
}

void OnCampaignDeleteComplete(const std::string& id, const std::string& failureMessage) {
    // An empty message stands for success.
    const bool isDeleted = failureMessage.empty();
    GameUI::m_Instance->m_Status->Complete(
        Localize::Get(isDeleted ? "UI_STATUS_DELETE_CAMPAIGN_SUCCESS" : "UI_STATUS_DELETE_CAMPAIGN_FAILED"));
    if (!isDeleted) engine::LogWarning("Campaign Delete Failure: " + failureMessage);
    CampaignTab().m_WorkshopCampaignSlotGrid->HideSlot(id);
    CampaignTab().m_WorkshopSearchPanel->ForceSearch();  // the deleted campaign may be on any cached page
}

}  // namespace

FIELDS_OF(Panel_WorkshopCampaignItem, m_CampaignName, m_CampaignNameSystemFont, m_ByName, m_ByNameSystemFont,
          m_CampaignDescription, m_CampaignDescriptionSystemFont, m_EndorsementsText, m_LevelIDText,
          m_NumDownloadsText, m_Progress, m_EndorseIcon, m_CancelButton, m_DuckingButton, m_EndorseButton,
          m_CopyToClipboardButton, m_TrashButton, m_DownloadButton, m_PlayButton, m_DownloadingText,
          m_DownloadedText, m_PanelWaitAnimation, m_CampaignDescriptionFrame, m_FileLoader, m_LevelInfoPanel,
          m_ThumbnailWaitAnimation, m_ThumbnailHover, m_RawImage, m_ThumbnailButton, m_InfoButton,
          m_ThumbnailPointerEvents, m_LevelName, m_LevelNameSystemFont, m_LevelDescription,
          m_LevelDescriptionSystemFont, m_LevelBudget, m_LevelDescriptionFrame, m_Materials, m_RoadIcon,
          m_WoodIcon, m_SteelIcon, m_HydraulicIcon, m_RopeIcon, m_CableIcon, m_SpringIcon)

void Panel_WorkshopCampaignItem::Created() {
    using Self = Panel_WorkshopCampaignItem;
    Connect(*m_CancelButton, this, &Self::OnCancel);
    Connect(*m_DuckingButton, this, &Self::OnCancel);
    Connect(*m_EndorseButton, this, &Self::OnEndorse);
    Connect(*m_CopyToClipboardButton, this, &Self::OnCopyToClipboard);
    Connect(*m_TrashButton, this, &Self::OnTrash);
    Connect(*m_DownloadButton, this, &Self::OnDownload);
    Connect(*m_PlayButton, this, &Self::OnPlay);
    Connect(*m_ThumbnailButton, this, &Self::OnInfo);
    Connect(*m_InfoButton, this, &Self::OnInfo);
    m_ThumbnailPointerEvents->RegisterOnHoverChangeDelegate(
        [this](bool hover) { m_ThumbnailHover->SetActive(hover); });
}

// When the player returns from a level, this panel is shown without Open, possibly for a campaign whose
// levels aren't listed yet.
void Panel_WorkshopCampaignItem::Enabled() {
    // A hover that began before the panel was hidden may not have been reported as ended.
    m_ThumbnailHover->SetActive(false);
    if (m_ShownCampaign != CampaignWorkshop::m_CampaignData) PopulateSlots();
    RefreshSlotStatus();
    ShowCampaign();
}

void Panel_WorkshopCampaignItem::Update() {
    if (CampaignTab().ReadsKeys()) ProcessInput();
    ShowCampaign();
}

void Panel_WorkshopCampaignItem::Open(Campaign campaignData) {
    // Has to be set before the panel is shown, because Enabled and ShowCampaign work on it.
    CampaignWorkshop::m_CampaignData = campaignData;
    m_LastClickTime.Reset();
    SetShown(*this, true);
    PopulateSlots();
    m_CampaignDescriptionFrame->ScrollToTop();

    const std::string id = campaignData->id;
    const bool needsRefresh = CampaignNeedsRefreshed(*campaignData);
    m_PanelWaitAnimation->SetActive(needsRefresh);
    if (needsRefresh) {
        GameUI::m_Instance->m_Status->Open(Localize::Get("UI_WORKSHOPITEM_DOWNLOADING"));
        // The rest of the opening waits for the reply: OnReadComplete closes the status, stores
        // the campaign and goes on to OpenInternal.
        return WorkshopCampaign::ReadAsync(id,
                                           [self = engine::Ref(this), id](const Campaign& campaign, long) {
                                               if (self) self->OnReadComplete(id, campaign);
                                           });
    }
    const PersistentWorkshopCampaign* record = PersistentWorkshopCampaigns::Get(id);
    // Stores the campaign if it has no record yet or if the given definition is newer than the
    // stored one. Opening an unchanged campaign leaves its record alone.
    if (!record || record->definition->lastUpdate < campaignData->lastUpdate) StoreCampaign(campaignData);
    OpenInternal();
}

// A campaign is read again only if it is stored, the tab shows the recently played ones, and its
// record was last saved at least 30 minutes ago. Saved at 12:00, it opens directly at 12:29 and is
// read again from 12:30 on.
bool Panel_WorkshopCampaignItem::CampaignNeedsRefreshed(const ResponseData::Campaign& campaignData) {
    const PersistentWorkshopCampaign* record = PersistentWorkshopCampaigns::Get(campaignData.id);
    return record && CampaignTab().ShowsRecentlyPlayed() &&
           record->m_LastSaved <= engine::Time::LocalTicks() - TicksUntilCampaignIsStale;
}

void Panel_WorkshopCampaignItem::OnReadComplete(const std::string& id, const Campaign& campaign) {
    // Comes before the test below, because Open showed the status for this request, whichever
    // campaign is on display now.
    GameUI::m_Instance->m_Status->Close();
    Campaign& shown = CampaignWorkshop::m_CampaignData;
    // The player may have opened another campaign during the read; the reply is dropped then.
    if (!shown || shown->id != id) return;
    // Assigned in place, because the campaign's tile points to the same record.
    if (campaign && campaign->id == id && !campaign->items.empty()) *shown = *campaign;
    // If the read failed or brought no levels, this is still the definition that was shown before,
    // and the campaign opens with that.
    StoreCampaign(shown);
    m_PanelWaitAnimation->SetActive(false);
    // The new definition may list other levels, so the rows are built again.
    PopulateSlots();
    OpenInternal();
}

void Panel_WorkshopCampaignItem::OpenInternal() {
    // Levels that need an update are fetched without a press of the download button.
    if (WorkshopCampaign::SomeLevelsNeedToUpdate(CampaignWorkshop::m_CampaignData.get())) OnDownload();
    ShowCampaign();
}

// Plays the sound but doesn't hide the panel. That is left to OnAnimationEventTransitionedOut,
// which OnCancel calls directly.
void Panel_WorkshopCampaignItem::Close() {
    InterfaceAudio::Play("ui_window_close");
}

void Panel_WorkshopCampaignItem::OnAnimationEventTransitionedOut() {
    SetShown(*this, false);
}

// The cancel and ducking buttons are visible only while this panel covers another tab.
void Panel_WorkshopCampaignItem::OnCancel() {
    Close();
    OnAnimationEventTransitionedOut();
}

void Panel_WorkshopCampaignItem::ShowCampaign() {
    // The methods below dereference the campaign without a test of their own.
    if (!CampaignWorkshop::m_CampaignData) return;
    UpdateHeader();
    UpdateFooter();
    UpdateLevelInfoPanel();
}

void Panel_WorkshopCampaignItem::UpdateHeader() {
    const ResponseData::Campaign& campaign = *CampaignWorkshop::m_CampaignData;
    GameUI::SetAndEnableText(*m_CampaignName, m_CampaignNameSystemFont, campaign.title);
    GameUI::SetAndEnableText(*m_ByName, m_ByNameSystemFont,
                             Localize::Get("UI_WORKSHOP_BY", campaign.ownedBy.displayName));
    GameUI::SetAndEnableText(*m_CampaignDescription, m_CampaignDescriptionSystemFont, campaign.description);

    // Without a stored record, no level counts as solved: a campaign of 10 levels shows 0 and 10.
    const int solved = PersistentWorkshopCampaigns::Exists(campaign.id)
                           ? CampaignWorkshop::GetNumCompletedLevels(campaign)
                           : 0;
    m_Progress->SetText(Localize::Get("UI_WORKSHOP_CAMPAIGN_PROGRESS", std::to_string(solved),
                                      std::to_string(campaign.items.size())));
    m_EndorsementsText->SetText(Workshop::FormatNumEndorsements(campaign.endorsments));
    // The count is tested too, so that the icon doesn't look endorsed beside a count of 0.
    m_EndorseIcon->m_Color = Workshop::GetEndorsementIconColor(
        CampaignWorkshop::IsCampaignEndorsed(campaign.id) && campaign.endorsments > 0);

    // Campaigns by an author of the classic ones can't be endorsed here, and only the player's own
    // can be deleted.
    SetShown(*m_EndorseButton, !ClassicCampaigns::IsAuthor(campaign.ownedBy));
    SetShown(*m_TrashButton, IsLocalPlayer(campaign.ownedBy));
    SetButtonsShown(!CampaignTab().IsActiveAndEnabled(), {m_CancelButton, m_DuckingButton});
}

void Panel_WorkshopCampaignItem::UpdateFooter() {
    const ResponseData::Campaign& campaign = *CampaignWorkshop::m_CampaignData;
    // Over another tab this panel can show any campaign, whatever `m_ShowClassicCampaigns` says.
    const bool isFromWeb =
        !Panel_WorkshopCampaign::m_ShowClassicCampaigns || !CampaignWorkshop::IsClassic(campaign.id);
    m_NumDownloadsText->SetText(
        isFromWeb ? Localize::Get("UI_NUM_DOWNLOADS", std::to_string(campaign.subcribers)) : "");
    m_LevelIDText->SetText(Localize::Get("UI_CAMPAIGN_ID_COLON", campaign.id));
    SetShown(*m_LevelIDText, isFromWeb);
    SetShown(*m_CopyToClipboardButton, isFromWeb);

    // While a level is loading, the downloading text replaces both the downloaded text and the
    // download button; afterwards hasAll chooses between those two. The play button depends on the
    // levels alone, so a campaign in the classic list gets it too once its levels are there.
    const bool hasAll = WorkshopCampaign::AllLevelsHaveLatestPayloadDownloaded(&campaign);
    m_DownloadingText->SetActive(m_PendingPayload != nullptr);
    m_DownloadedText->SetActive(isFromWeb && !m_PendingPayload && hasAll);
    SetShown(*m_DownloadButton, isFromWeb && !m_PendingPayload && !hasAll);
    SetShown(*m_PlayButton, hasAll);
}

void Panel_WorkshopCampaignItem::OnDownload() {
    // One chain of downloads runs at a time. A second one would overwrite m_PendingPayload while
    // the first still waits for its level.
    if (!m_PendingPayload) DownloadNextItem(CampaignWorkshop::m_CampaignData);
}

void Panel_WorkshopCampaignItem::DownloadNextItem(const Campaign& campaign) {
    Panel_Status& status = *GameUI::m_Instance->m_Status;
    // The search starts from the first level each time, so no position has to be kept and a later
    // attempt resumes where a failed one stopped. If levels 1 and 3 of 3 are needed, the first
    // call fetches 1, the second fetches 3, and the third finds none and ends the chain.
    const auto next = std::ranges::find_if(
        campaign->items, [](const Item& item) { return PersistentWorkshopItems::NeedsDownload(*item); });
    if (next == campaign->items.end()) {
        status.Close();
        // A campaign that was deleted while its levels were loading has no record any more, and
        // StoreCampaign would create a new one.
        if (PersistentWorkshopCampaigns::Exists(campaign->id)) StoreCampaign(campaign);
        return;
    }
    // The status stays open from one level to the next, so it is opened only if it isn't shown.
    if (!IsShown(status)) status.Open(Localize::Get("UI_WORKSHOPITEM_DOWNLOADING"));
    // Set before the request, so that a reply can't come first and leave the download marked as
    // running.
    m_PendingPayload = *next;
    // The callback carries the campaign, because another one may be on display when the level
    // arrives. The chain goes on with the campaign it began with.
    WorkshopCampaign::DownloadPayloadAsync(*next, [self = engine::Ref(this), campaign](bool isStored) {
        if (self) self->OnPayloadDownloadComplete(campaign, isStored);
    });
}

void Panel_WorkshopCampaignItem::OnPayloadDownloadComplete(const Campaign& campaign, bool isStored) {
    // Cleared in both cases. DownloadNextItem sets it again if another level is needed, and after
    // a failure OnDownload can start a new chain.
    m_PendingPayload = nullptr;
    if (isStored) return DownloadNextItem(campaign);

    // A failed level ends the chain. The levels stored so far are kept and won't be fetched again
    // by the next attempt.
    GameUI::m_Instance->m_Status->Close();
    WarnOfFailedLevelDownload();
    // Changes the warning that was just displayed, so it has to come after it.
    PopUpWarning::UseCancelButtonInsteadOfOK();
}

void Panel_WorkshopCampaignItem::OnEndorse() {
    WorkshopCampaign::ToggleEndorsement(*CampaignWorkshop::m_CampaignData);
}

void Panel_WorkshopCampaignItem::OnCopyToClipboard() {
    CopyWithSound(CampaignWorkshop::m_CampaignData->id);
}

void Panel_WorkshopCampaignItem::OnTrash() {
    // The id is taken when the question is asked, since another campaign may be on display when
    // the player answers.
    PopUpMessage::AskBeforeLoss(Localize::Get("POPUP_WORKSHOP_CAMPAIGN_WORKSHOP_ONLY_DELETE"),
                                [this, id = CampaignWorkshop::m_CampaignData->id] { OnTrashConfirm(id); });
}

void Panel_WorkshopCampaignItem::OnTrashConfirm(const std::string& campaignId) {
    SetShown(*this, false);  // until the list selects another campaign
    DeleteCampaign(campaignId);
    Close();
}

// Works without a panel, because the editor also calls it after deleting the file of a published
// campaign. The status opened here is completed by OnCampaignDeleteComplete.
void Panel_WorkshopCampaignItem::DeleteCampaign(const std::string& campaignId) {
    GameUI::m_Instance->m_Status->Open(Localize::Get("UI_STATUS_DELETING_CAMPAIGN"));
    WorkshopCampaign::DeleteAsync(campaignId, [campaignId](const std::string& failureMessage) {
        OnCampaignDeleteComplete(campaignId, failureMessage);
    });
    // The record and the list on this device don't wait for the reply of the service.
    PersistentWorkshopCampaigns::Delete(campaignId);
    CampaignTab().m_WorkshopCampaignSlotGrid->HandleCampaignDeletion(campaignId);
}

void Panel_WorkshopCampaignItem::SetPersistentCampaignAsPlayed(const std::string& campaignId) {
    PersistentWorkshopCampaign* record = PersistentWorkshopCampaigns::Get(campaignId);
    // A time of 0 means that the campaign hasn't been played. The first call sets the time, and
    // later ones keep it and save nothing. A campaign without a record doesn't get one here.
    if (!record || record->m_LastPlayed != 0) return;
    record->m_LastPlayed = engine::Time::LocalTicks();
    PersistentWorkshopCampaigns::Save(*record);
}
