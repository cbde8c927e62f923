#pragma once

#include <functional>
#include <memory>
#include <string>

#include "online/client/ResponseData.h"

class WorkshopCampaignSlotGrid;
struct WorkshopFilterParameters;

// Requests campaigns from the web service and endorses them there. Each callback is called exactly once.
class WorkshopCampaign {
  public:
    using OnReadDelegate = std::function<void(const std::shared_ptr<ResponseData::Campaign>&,
                                              long responseCode)>;  // null if the request failed
    using OnSubscribeDelegate = std::function<void(long responseCode)>;
    using OnDeleteDelegate = std::function<void(const std::string& failureMessage)>;  // empty on success
    using OnDownloadPayloadDelegate = std::function<void(bool isStored)>;

    static constexpr int MAX_LEVELS_PER_CAMPAIGN = 16;
    static constexpr int SYNC_ENDORSEMENTS_INTERVAL_SECONDS = 60;

    static void Init();
    static void UpdateManual();  // sends endorsements that the service hasn't confirmed yet

    // Fetch a page of campaigns for `grid`. An extra page is one fetched ahead, before the player turns to
    // it.
    static void DownloadAsync(WorkshopCampaignSlotGrid& grid, const WorkshopFilterParameters& parameters);
    static void DownloadExtraPageAsync(WorkshopCampaignSlotGrid& grid,
                                       const WorkshopFilterParameters& parameters);
    static void ProcessCampaignList(const ResponseData::CampaignList& list, WorkshopCampaignSlotGrid& grid);

    static void ReadAsync(const std::string& id, OnReadDelegate callback);
    // Reports a download, which the service counts.
    static void SubscribeCampaignAsync(const std::string& id, OnSubscribeDelegate callback);
    static void DeleteAsync(const std::string& id, OnDeleteDelegate callback);
    // Downloads the payload of a level, which is its zipped layout, and stores it on this device.
    static void DownloadPayloadAsync(const std::shared_ptr<ResponseData::Item>& item,
                                     OnDownloadPayloadDelegate callback);

    // An endorsement is kept in the profile. The functions that end in Async also tell the service.
    static bool IsCampaignEndorsed(const std::string& id);
    static void EndorseCampaign(const std::string& id);
    static void UnEndorseCampaign(const std::string& id);
    static void ToggleEndorsement(ResponseData::Campaign& campaign);  // also changes the campaign's count
    static void EndorseCampaignAsync(const std::string& id);
    static void UnEndorseCampaignAsync(const std::string& id);

    static bool AllLevelsHaveLatestPayloadDownloaded(const ResponseData::Campaign* campaign);
    static bool SomeLevelsNeedToUpdate(const ResponseData::Campaign* campaign);
    static std::string StripNumberPrefixFromTitle(const std::string& title);

  private:
    static inline float m_NextSyncEndorsementsTime = 0.0f;
};
