#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "online/client/ResponseData.h"
#include "online/workshop/WorkshopStore.h"

// A downloaded campaign, as stored in its file.
struct PersistentWorkshopCampaign {
    std::shared_ptr<ResponseData::Campaign> definition;
    bool m_WinMessageHasBeenShown = false;
    int64_t m_LastPlayed = 0;   // time of the first play, in ticks of local time; 0 if never played
    int64_t m_LastSaved = 0;    // in local ticks
    bool m_Subscribed = false;  // the service has counted this download

    engine::Bytes SerializeBinary() const;
    // Throws if the file is damaged.
    static PersistentWorkshopCampaign DeserializeBinary(const engine::Bytes& bytes);
};

// The workshop campaigns stored on this device. Their levels are stored in PersistentWorkshopItems.
class PersistentWorkshopCampaigns {
  public:
    static constexpr float UPDATE_SUBSCRIBER_INTERVAL_SECONDS = 100.0f;

    static inline WorkshopStore<PersistentWorkshopCampaign> m_Campaigns{"Campaign",
                                                                        UPDATE_SUBSCRIBER_INTERVAL_SECONDS};

    static void Init(const std::string& parentWorkshopCachePath);
    static void LoadAll();
    static void UpdateManual();

    static bool Exists(const std::string& campaignId) { return Get(campaignId) != nullptr; }
    static PersistentWorkshopCampaign* Get(const std::string& campaignId) {
        return m_Campaigns.Get(campaignId);
    }
    static std::shared_ptr<ResponseData::Campaign> GetWorkshopCampaignForLevel(
        const ResponseData::Item& levelItem);

    // Replaces an earlier download, in memory even if the file can't be written.
    static void Create(const std::shared_ptr<ResponseData::Campaign>& campaign);
    static engine::AsyncSave Save(PersistentWorkshopCampaign& campaign);
    static void Delete(const std::string& campaignId) { m_Campaigns.Delete(campaignId); }
};
