#pragma once

#include <map>
#include <memory>
#include <string>

#include "engine/math/Color.h"
#include "online/client/ResponseData.h"
#include "progress/CampaignLevelStatus.h"

struct WorkshopFilterParameters;

// Levels made by players. None can be fetched yet, so there is nothing to solve or endorse.
class Workshop {
  public:
    static inline std::shared_ptr<ResponseData::Item> m_LastPlayedWorkshopItem;
    static inline std::shared_ptr<ResponseData::Campaign> m_LastPlayedCampaign;
    static inline std::map<std::string, CampaignLevelStatus> m_SolvedLevelIds;

    static void AddToSolvedLevelIds(const std::string& /*itemId*/, CampaignLevelStatus) {}
    static std::string FormatDownloadPageParameters(const WorkshopFilterParameters&) { return {}; }
    static void EditLevel(const std::shared_ptr<ResponseData::Item>&) {}
    static bool IsItemEndorsed(const std::string& /*itemId*/) { return false; }
    static void EndorseItem(const std::string& /*itemId*/) {}
    static void UnEndorseItem(const std::string& /*itemId*/) {}
    static std::string FormatNumEndorsements(int count) { return std::to_string(count); }
    static engine::Color GetEndorsementIconColor(bool /*endorsedByPlayer*/) { return engine::Color::White(); }
};
