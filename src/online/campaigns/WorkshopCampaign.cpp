/*
 * Fetches campaigns for the workshop's grid and keeps the player's endorsements in step with the
 * web service. Requests go out as Commands through TnManager, and lists and single campaigns that
 * come back get their endorsement counts adjusted before the grid or the caller sees them.
 * Endorsements live in two sets in the profile: the player's choice, which changes at once, and
 * what the service has confirmed. UpdateManual compares the two at intervals and sends the
 * differences, and the confirmations then bring the second set closer to the first. Init has to
 * run before UpdateManual, because it sets the first due time.
 */
#include "online/campaigns/WorkshopCampaign.h"

#include <algorithm>
#include <limits>

#include "engine/core/Time.h"
#include "engine/core/Utf8.h"
#include "online/client/TnManager.h"
#include "online/workshop/BackEndSync.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "online/workshop/WorkshopLevelDownload.h"
#include "progress/Profile.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"

namespace {

using CampaignPage = std::shared_ptr<ResponseData::CampaignList>;

// Takes both sets because the service's count can differ from what the player has chosen on this
// device. It overwrites the count in place, so call it once for each record received.
void AdjustEndorsementCount(ResponseData::Campaign& campaign) {
    campaign.endorsments =
        BackEndSync::AdjustCount(campaign.endorsments, campaign.id, Profile::m_EndorsedCampaignIds,
                                 Profile::m_EndorsedCampaignIdsBackEnd);
}

// Shared by first pages and extra pages. A failed request still reaches `onResponse`, with a null
// list, so each caller has to handle null.
void RequestCampaignPage(const WorkshopFilterParameters& parameters,
                         std::function<void(const CampaignPage&)> onResponse) {
    Command command(Command::Action::CampaignDownload);
    command.AppendToUrl(Workshop::FormatDownloadPageParameters(parameters));
    command.OnResponse<ResponseData::CampaignList>([onResponse](const CampaignPage& list, long) {
        if (list)
            for (const auto& campaign : list->data) AdjustEndorsementCount(*campaign);
        onResponse(list);
    });
    TnManager::Send(std::move(command));
}

// A failure while the service is reachable leaves the tab as it is, and so does a tab that shows
// the classic campaigns.
void ShowDownloadedCampaignsIfOffline(const WorkshopCampaignSlotGrid& grid) {
    if (TnManager::IsOffline() && !Panel_WorkshopCampaign::m_ShowClassicCampaigns)
        grid.Tab().SwitchToOfflineAndPopulate();
}

}  // namespace

void WorkshopCampaign::Init() {
    // The first synchronisation is due one full interval after the start: if the clock reads 5
    // here, it is due after 65.
    m_NextSyncEndorsementsTime = engine::Time::UnscaledNow() + SYNC_ENDORSEMENTS_INTERVAL_SECONDS;
}

void WorkshopCampaign::UpdateManual() {
    if (engine::Time::UnscaledNow() <= m_NextSyncEndorsementsTime) return;
    BackEndSync::SendNextDifferences(Profile::m_EndorsedCampaignIds, Profile::m_EndorsedCampaignIdsBackEnd,
                                     EndorseCampaignAsync, UnEndorseCampaignAsync);
    // Counted anew after each round, whether or not there was anything to send, so a difference
    // that remains is tried again in a later round.
    m_NextSyncEndorsementsTime = BackEndSync::GetNextTimeWithJitter(SYNC_ENDORSEMENTS_INTERVAL_SECONDS);
}

void WorkshopCampaign::DownloadAsync(WorkshopCampaignSlotGrid& grid,
                                     const WorkshopFilterParameters& parameters) {
    // The lambda holds the grid by reference and runs when the reply arrives, so it is passed
    // through the grid's IfCurrent instead of being handed over directly.
    RequestCampaignPage(parameters, grid.IfCurrent([&grid](const CampaignPage& list) {
        if (list) return ProcessCampaignList(*list, grid);
        grid.DownloadFailedSilent();
        ShowDownloadedCampaignsIfOffline(grid);
    }));
}

void WorkshopCampaign::DownloadExtraPageAsync(WorkshopCampaignSlotGrid& grid,
                                              const WorkshopFilterParameters& parameters) {
    // Unlike DownloadAsync, a reply here leaves the slots and page totals to the grid's
    // ProcessExtraPage and doesn't go through ProcessCampaignList.
    RequestCampaignPage(parameters, grid.IfCurrent([&grid](const CampaignPage& list) {
        if (list) return grid.ProcessExtraPage(list->data);
        grid.ExtraPageFailed();
        ShowDownloadedCampaignsIfOffline(grid);
    }));
}

void WorkshopCampaign::ProcessCampaignList(const ResponseData::CampaignList& list,
                                           WorkshopCampaignSlotGrid& grid) {
    // The old slots have to go before the new ones are created. The pending slots are counted only
    // after that, since CreatePendingSlots fills them.
    grid.DestroySlots();
    grid.CreatePendingSlots(list.data);
    const int numSlots = static_cast<int>(grid.m_PendingSlots.size());

    constexpr int PerPage = WorkshopCampaignSlotGrid::DEFAULT_ITEMS_PER_PAGE;
    // With a PerPage of 20, for instance, a total of 45 gives 45 / 20 + 1 = 3 pages, and a total
    // of 0 gives 1. A page without slots reports a total of 0. Without meta, the list counts as a
    // single page that holds everything.
    if (list.meta)
        // If the total is a multiple of PerPage, the last page is empty.
        grid.DownloadCompleted(list.meta->total / PerPage + 1, numSlots > 0 ? list.meta->total : 0, PerPage);
    else
        grid.DownloadCompleted(1, numSlots, numSlots);
    // Undoes the switch that ShowDownloadedCampaignsIfOffline may have made after an earlier
    // failure.
    grid.Tab().SwitchToOnline();
}

void WorkshopCampaign::ReadAsync(const std::string& id, OnReadDelegate callback) {
    Command command(Command::Action::CampaignRead, id);
    command.OnResponse<ResponseData::Campaign>([callback](const auto& campaign, long responseCode) {
        if (campaign) AdjustEndorsementCount(*campaign);
        // A record without an id counts as no campaign. The response code is passed on unchanged,
        // so callers have to test the pointer and not just the code.
        if (callback) callback(campaign && !campaign->id.empty() ? campaign : nullptr, responseCode);
    });
    TnManager::Send(std::move(command));
}

// The campaign in the reply is ignored; success and failure differ only in the response code.
void WorkshopCampaign::SubscribeCampaignAsync(const std::string& id, OnSubscribeDelegate callback) {
    Command command(Command::Action::CampaignSubscribe, id);
    command.OnResponse<ResponseData::Campaign>([callback](const auto&, long responseCode) {
        if (callback) callback(responseCode);
    });
    TnManager::Send(std::move(command));
}

void WorkshopCampaign::DeleteAsync(const std::string& id, OnDeleteDelegate callback) {
    Command command(Command::Action::CampaignDelete, id);
    command.OnCompleted(std::move(callback));
    TnManager::Send(std::move(command));
}

// The outcome is logged even if there is no callback. An empty failure text means success, hence
// the conversion to true.
void WorkshopCampaign::DownloadPayloadAsync(const std::shared_ptr<ResponseData::Item>& item,
                                            OnDownloadPayloadDelegate callback) {
    WorkshopLevelDownload::Start(item, [callback](const std::string& failure) {
        WorkshopLevelDownload::LogOutcome(failure);
        if (callback) callback(failure.empty());
    });
}

// Asks the player's own set, so the answer changes at once and doesn't wait for the service.
bool WorkshopCampaign::IsCampaignEndorsed(const std::string& id) {
    return Profile::m_EndorsedCampaignIds.contains(id);
}

// `insert` reports whether the id is new, so endorsing twice doesn't save the profile again. The
// confirmed set stays untouched: the difference between the sets is what UpdateManual sends.
void WorkshopCampaign::EndorseCampaign(const std::string& id) {
    if (!id.empty() && Profile::m_EndorsedCampaignIds.insert(id).second) Profile::Save();
}

void WorkshopCampaign::UnEndorseCampaign(const std::string& id) {
    if (Profile::m_EndorsedCampaignIds.erase(id) > 0) Profile::Save();
}

// Changes the record and the profile but sends nothing itself. An endorsed campaign with a count
// of 5 goes to 4 and loses its id in the profile; toggling again restores both. At the largest int
// the count stays put, though the id is still added.
void WorkshopCampaign::ToggleEndorsement(ResponseData::Campaign& campaign) {
    if (IsCampaignEndorsed(campaign.id) && campaign.endorsments > 0) {
        campaign.endorsments--;
        return UnEndorseCampaign(campaign.id);
    }
    if (campaign.endorsments < std::numeric_limits<int>::max()) campaign.endorsments++;
    EndorseCampaign(campaign.id);
}

// The confirmed set changes only in the callback. Until then the id remains a difference between
// the two sets.
void WorkshopCampaign::EndorseCampaignAsync(const std::string& id) {
    BackEndSync::SendChange(Command::Action::CampaignEndorse, id, [](const std::string& confirmed) {
        BackEndSync::ConfirmAdded(Profile::m_EndorsedCampaignIdsBackEnd, confirmed,
                                  "ADDED endorsement for campaign ID " + confirmed);
    });
}

void WorkshopCampaign::UnEndorseCampaignAsync(const std::string& id) {
    BackEndSync::SendChange(Command::Action::CampaignUnEndorse, id, [](const std::string& confirmed) {
        BackEndSync::ConfirmRemoved(Profile::m_EndorsedCampaignIdsBackEnd, confirmed,
                                    "REMOVED endorsement for campaign ID " + confirmed);
    });
}

// True for a null campaign and for one without levels, as there is nothing left to download.
bool WorkshopCampaign::AllLevelsHaveLatestPayloadDownloaded(const ResponseData::Campaign* campaign) {
    return !campaign || std::ranges::none_of(campaign->items, [](const auto& item) {
        return PersistentWorkshopItems::NeedsDownload(*item);
    });
}

// Not the opposite of the function above: a level counts only if this device already has it, so a
// campaign that was never downloaded has nothing to update. Null gives false.
bool WorkshopCampaign::SomeLevelsNeedToUpdate(const ResponseData::Campaign* campaign) {
    return campaign && std::ranges::any_of(campaign->items, [](const auto& item) {
               return PersistentWorkshopItems::Exists(item->id) &&
                      PersistentWorkshopItems::NeedsDownload(*item);
           });
}

// Cuts at the first colon, whatever stands before it: "3: Caves" has its colon at 1, so the result
// starts at 3 and is "Caves". After a two-byte no-break space, colon + 2 falls inside that
// character, and the loop moves on to the next one.
std::string WorkshopCampaign::StripNumberPrefixFromTitle(const std::string& title) {
    const size_t colon = title.find(':');
    if (colon == std::string::npos) return title;
    // Also removes the character after the colon, usually a space, which may take several bytes.
    size_t start = std::min(colon + 2, title.size());
    while (start < title.size() && !engine::BeginsCharacter(title[start])) start++;
    // For a title that ends with its colon, `start` was limited to the size, so this gives an
    // empty string and doesn't throw.
    return title.substr(start);
}
