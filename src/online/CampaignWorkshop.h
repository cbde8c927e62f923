/*
 * Gives fixed answers that amount to no campaign being played, and keeps no state; FormatTitle()
 * alone depends on its argument.
 */
#pragma once

#include <string>

#include "online/ResponseData.h"

// Campaigns made by players. None can be played yet.
class CampaignWorkshop {
  public:
    static bool IsPlayingACampaign() { return false; }
    static bool IsPlayingAClassicCampaignLevel() { return false; }
    static bool HasCompletedAllLevels(const ResponseData::Campaign*) { return false; }
    // Tells callers that no level follows, which agrees with LoadNextLevel() doing nothing.
    static bool IsLastLevel(const std::string& /*itemId*/) { return true; }
    static void LoadNextLevel(const std::string& /*currentItemId*/) {}
    static bool WinMessageHasBeenShown() { return false; }
    static void MarkWinMessageAsShown() {}
    static std::string FormatTitle(const ResponseData::Item* item) { return item ? item->title : ""; }
};
