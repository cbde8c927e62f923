#pragma once

#include <functional>
#include <memory>
#include <string>

#include "online/client/ResponseData.h"

class WorkshopCampaignSlotGrid;
struct WorkshopFilterParameters;

// The web service's campaigns. Every request answers its own caller, once.
class WorkshopCampaign {
  public:
    using OnReadDelegate = std::function<void(const std::shared_ptr<ResponseData::Campaign>&,
                                              long responseCode)>;  // none: failed
    using OnSubscribeDelegate = std::function<void(long responseCode)>;
    using OnDeleteDelegate = std::function<void(const std::string& failureMessage)>;  // empty: done
    using OnDownloadPayloadDelegate = std::function<void(bool isStored)>;

    static constexpr int MAX_LEVELS_PER_CAMPAIGN = 16;
    static constexpr int SYNC_ENDORSEMENTS_INTERVAL_SECONDS = 60;

    static void Init();
    static void UpdateManual();  // tells the service of the player's endorsements, one at a time

    // Pages for the grid. An extra one is fetched ahead.
    static void DownloadAsync(WorkshopCampaignSlotGrid& grid, const WorkshopFilterParameters& parameters);
    static void DownloadExtraPageAsync(WorkshopCampaignSlotGrid& grid,
                                       const WorkshopFilterParameters& parameters);
    static void ProcessCampaignList(const ResponseData::CampaignList& list, WorkshopCampaignSlotGrid& grid);

    static void ReadAsync(const std::string& id, OnReadDelegate callback);
    static void SubscribeCampaignAsync(const std::string& id, OnSubscribeDelegate callback);
    static void DeleteAsync(const std::string& id, OnDeleteDelegate callback);
    static void DownloadPayloadAsync(const std::shared_ptr<ResponseData::Item>& item,
                                     OnDownloadPayloadDelegate callback);

    static bool IsCampaignEndorsed(const std::string& id);
    static void EndorseCampaign(const std::string& id);
    static void UnEndorseCampaign(const std::string& id);
    static void ToggleEndorsement(ResponseData::Campaign& campaign);  // with its count
    static void EndorseCampaignAsync(const std::string& id);
    static void UnEndorseCampaignAsync(const std::string& id);

    static bool AllLevelsHaveLatestPayloadDownloaded(const ResponseData::Campaign* campaign);
    static bool SomeLevelsNeedToUpdate(const ResponseData::Campaign* campaign);
    static std::string StripNumberPrefixFromTitle(const std::string& title);

  private:
    static inline float m_NextSyncEndorsementsTime = 0.0f;
};
