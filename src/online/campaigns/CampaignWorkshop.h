#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "online/client/ResponseData.h"

// Playing a campaign of the workshop. Which one that is, and which of its levels, `Workshop` remembers.
class CampaignWorkshop {
  public:
    static constexpr std::array<std::string_view, 7> m_ClassicCampaignIDs = {
        "5VlRA", "aVeaV", "JbOmn", "0A5Zn", "Bbm2A", "NAgrb", "mAp2V"};

    static inline std::shared_ptr<ResponseData::Campaign> m_CampaignData;  // the one that the workshop shows

    static bool IsPlayingACampaign();
    static bool IsPlayingAClassicCampaignLevel();
    static bool IsClassic(const std::string& campaignId);
    static bool IsCampaignEndorsed(const std::string& campaignId);

    static int GetNumCompletedLevels(const ResponseData::Campaign& campaign);
    static bool HasCompletedAllLevels(const ResponseData::Campaign& campaign);

    // These are about the campaign that is being played.
    static bool WinMessageHasBeenShown();
    static void MarkWinMessageAsShown();
    static void SaveProgress();
    static bool IsLastLevel(const std::string& itemId);  // true without a campaign
    static int GetItemIndex(const std::string& itemId);  // -1 for a level of another
    static std::shared_ptr<ResponseData::Item> GetNextItem(const std::string& itemId);
    static std::string FormatTitle(const ResponseData::Item* item);
    static std::string FormatTitle(int index, const std::string& title);  // "1: Title" for index 0

    static void LoadNextLevel(const std::string& currentItemId);  // beeps at one that isn't downloaded
    static void PlayLevel(const std::shared_ptr<ResponseData::Item>& item);
    // Loads it as a level of that campaign. False, with nothing changed, when it is not on the device.
    [[nodiscard]] static bool StartLevel(const std::shared_ptr<ResponseData::Item>& item,
                                         std::shared_ptr<ResponseData::Campaign> campaign);
    static void PostLoadStateTransition();
};
