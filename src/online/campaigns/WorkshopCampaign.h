#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/core/Files.h"
#include "online/client/ResponseData.h"

class WorkshopCampaignSlotGrid;
struct WorkshopFilterParameters;

// The web service's campaigns. Every request answers its own caller, once.
class WorkshopCampaign {
  public:
    using OnReadDelegate =
        std::function<void(const std::shared_ptr<ResponseData::Campaign>&)>;  // none: failed
    using OnSubscribeDelegate = std::function<void(int64_t responseCode)>;
    using OnDeleteDelegate = std::function<void(const std::string& failureMessage)>;   // empty: done
    using OnDownloadPayloadDelegate = std::function<void(const engine::Bytes* data)>;  // none: failed

    static constexpr int MAX_LEVELS_PER_CAMPAIGN = 16;

    static void Init();
    static void UpdateManual();  // tells the service of the player's endorsements, one at a time

    static void ReadAsync(const std::string& id, OnReadDelegate callback);
    static void SubscribeCampaignAsync(const std::string& id, OnSubscribeDelegate callback);
    static void DeleteAsync(const std::string& id, OnDeleteDelegate callback);
    static void DownloadPayloadAsync(const ResponseData::Item& item, OnDownloadPayloadDelegate callback);

    static bool IsCampaignEndorsed(const std::string& id);
    static void EndorseCampaign(const std::string& id);
    static void UnEndorseCampaign(const std::string& id);
    static void ToggleEndorsement(ResponseData::Campaign& campaign);  // with its count
    static void EndorseCampaignAsync(const std::string& id);
    static void UnEndorseCampaignAsync(const std::string& id);

    static bool AllLevelsHaveLatestPayloadDownloaded(const ResponseData::Campaign* campaign);
    static bool SomeLevelsNeedToUpdate(const ResponseData::Campaign* campaign);
    static std::string StripNumberPrefixFromTitle(const std::string& title);
};
