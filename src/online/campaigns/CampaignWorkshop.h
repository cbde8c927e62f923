#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "online/client/ResponseData.h"

// Plays the levels of a workshop campaign, one after the other. The campaign and the level being played are
// `Workshop::m_LastPlayedCampaign` and `Workshop::m_LastPlayedWorkshopItem`.
class CampaignWorkshop {
  public:
    // The campaigns of the first game, see ClassicCampaigns.
    static constexpr std::array<std::string_view, 7> m_ClassicCampaignIDs = {
        "5VlRA", "aVeaV", "JbOmn", "0A5Zn", "Bbm2A", "NAgrb", "mAp2V"};

    // The campaign that Panel_WorkshopCampaignItem shows.
    static inline std::shared_ptr<ResponseData::Campaign> m_CampaignData;

    static bool IsPlayingACampaign();
    static bool IsPlayingAClassicCampaignLevel();
    static bool IsClassic(const std::string& campaignId);
    static bool IsCampaignEndorsed(const std::string& campaignId);

    static int GetNumCompletedLevels(const ResponseData::Campaign& campaign);
    static bool HasCompletedAllLevels(const ResponseData::Campaign& campaign);

    // The following functions refer to the campaign that is being played.
    static bool WinMessageHasBeenShown();
    static void MarkWinMessageAsShown();
    static void SaveProgress();
    static bool IsLastLevel(const std::string& itemId);  // also true when no campaign is being played
    static int GetItemIndex(const std::string& itemId);  // -1 if the level isn't in the campaign
    static std::shared_ptr<ResponseData::Item> GetNextItem(const std::string& itemId);
    static std::string FormatTitle(const ResponseData::Item* item);
    static std::string FormatTitle(int index, const std::string& title);  // "1: Title" for index 0

    // Only beeps if the next level isn't downloaded.
    static void LoadNextLevel(const std::string& currentItemId);
    static void PlayLevel(const std::shared_ptr<ResponseData::Item>& item);
    // Loads `item` as a level of `campaign`. Returns false if the level isn't on the device; then the loaded
    // level stays.
    [[nodiscard]] static bool StartLevel(const std::shared_ptr<ResponseData::Item>& item,
                                         std::shared_ptr<ResponseData::Campaign> campaign);
    static void PostLoadStateTransition();  // switches to the building mode
};
