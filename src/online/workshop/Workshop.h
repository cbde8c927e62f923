#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "online/client/ResponseData.h"
#include "progress/CampaignLevelStatus.h"

namespace engine {
struct Picture;
}  // namespace engine
struct WorkshopFilterParameters;
class WorkshopSlotGrid;

// Levels made by players. Requests them from the web service, loads them, and records which ones the player
// has solved and endorsed.
class Workshop {
  public:
    using Item = std::shared_ptr<ResponseData::Item>;
    using OnDeleteItemDelegate = std::function<void(const std::string& failureMessage)>;  // empty on success
    // `item` is null if the request failed.
    using OnReadItemDelegate = std::function<void(const Item& item, long responseCode)>;
    using OnSubscribeItemDelegate = std::function<void(long responseCode)>;
    using OnSetTitleDelegate = std::function<void(const Item& item)>;
    using OnSetDescriptionDelegate = OnSetTitleDelegate;

    static constexpr const char* DISPLAY_NAME_LOC_ID = "UI_WORKSHOP";
    static constexpr const char* AUTOPLAY_TAG = "autoplay";
    static constexpr const char* HYDRAULICS_TAG = "hydraulics";
    static constexpr const char* UNLIMITED_BUDGET_TAG = "unlimited-budget";
    static constexpr const char* UNBREAKING_TAG = "unbreaking";
    static constexpr const char* HYDRAULIC_CONTROLLER_TAG = "hydraulic-controller";
    static constexpr const char* m_WorkshopCache = "workshopCache";  // the folder of downloads
    static constexpr int MAX_ENDORSEMENTS_DIPSLAY = 999999;
    static constexpr int SYNC_ENDORSEMENTS_INTERVAL_SECONDS = 60;

    static inline std::map<std::string, CampaignLevelStatus> m_SolvedLevelIds;
    // The level and campaign that were played last. They stay set after the player has left them, so check
    // the game mode first.
    static inline Item m_LastPlayedWorkshopItem;
    static inline std::shared_ptr<ResponseData::Campaign> m_LastPlayedCampaign;

    static void Init();
    static void UpdateManual();

    static void SetLocalUser(const ResponseData::User& user) { m_LocalUser = user; }
    static std::string GetLocalPlayerId();  // both are empty while nobody is signed in
    static std::string GetLocalPlayerDisplayName();

    // Requests to the web service, in WorkshopRequests.cpp.
    // Fetch a page of levels for a grid. An extra page is one fetched ahead, before the player turns to it.
    static void DownloadItemsAsync(WorkshopSlotGrid& slotGrid, const WorkshopFilterParameters& parameters);
    static void DownloadExtraItemsAsync(WorkshopSlotGrid& slotGrid,
                                        const WorkshopFilterParameters& parameters);
    static std::string FormatDownloadPageParameters(const WorkshopFilterParameters& parameters);
    // Show a page that has arrived, or keep an extra one for later.
    static void ProcessItemList(const ResponseData::ItemList& list, WorkshopSlotGrid& grid);
    static void ProcessExtraItemList(const ResponseData::ItemList& list, WorkshopSlotGrid& grid);

    static void DeleteItemAsync(const std::string& itemId, OnDeleteItemDelegate callback);
    static void SubscribeItemAsync(const std::string& itemId, OnSubscribeItemDelegate callback);
    static void SetTitleAsync(const std::string& itemId, const std::string& title,
                              OnSetTitleDelegate callback);
    static void SetDescriptionAsync(const std::string& itemId, const std::string& description,
                                    OnSetDescriptionDelegate callback);
    // ReadItemInternalAsync is for LeaderboardValidate on the service's own machines, where nobody is signed
    // in.
    static void ReadItemAsync(const std::string& itemId, OnReadItemDelegate callback);
    static void ReadItemInternalAsync(const std::string& itemId, OnReadItemDelegate callback);

    // Endorsements are kept in the profile. UpdateManual sends them to the service, through the two functions
    // that end in Async.
    static bool IsItemEndorsed(const std::string& itemId);
    static void EndorseItem(const std::string& itemId);
    static void UnEndorseItem(const std::string& itemId);
    static void ToggleEndorsement(ResponseData::Item& item);  // also changes the item's count
    static void EndorseItemAsync(const std::string& itemId);
    static void UnEndorseItemAsync(const std::string& itemId);

    static std::string FormatNumEndorsements(int count);
    static engine::Color GetEndorsementIconColor(bool endorsedByPlayer);
    static std::shared_ptr<const engine::Picture> GetSpriteForWinRate(float winRate);
    static std::string GetTooltipForWinRate(float winRate);

    static void AddToSolvedLevelIds(const std::string& itemId, CampaignLevelStatus status);
    static CampaignLevelStatus GetStatusOfSolvedLevel(const std::string& itemId);
    static int GetNumSolvedLevelsInList(const std::vector<Item>& items);

    // These work only for downloaded levels. For any other, the loaded level stays.
    static bool PlayLevel(Item item);
    static bool LoadLevel(const ResponseData::Item& item, bool loadBridge);
    static void EditLevel(Item item);

  private:
    static inline std::string m_WorkshopCachePath;
    static inline ResponseData::User m_LocalUser;
    static inline float m_NextSyncEndorsementsTime = 0.0f;
};
