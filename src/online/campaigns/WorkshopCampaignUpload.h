#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "online/client/Command.h"
#include "online/client/ResponseData.h"

// The fields that are sent when a campaign is published.
struct WorkshopCampaignUploadBody {
    std::string m_Title, m_Description, m_WinMessage;
    std::string m_Visibility = "public";
    std::string m_ItemIds;  // "4, 8, 15", or "none"

    WorkshopCampaignUploadBody(const std::string& title, const std::string& description,
                               const std::string& winMessage, const std::vector<std::string>& itemIds);
};

// Publishes a campaign: as a new one if `campaignId` is empty, otherwise in place of the campaign with that
// id.
class WorkshopCampaignUpload {
  public:
    // Receives the campaign as the service now holds it, or null and the reason why publishing failed.
    using OnUploadDelegate = std::function<void(const std::shared_ptr<ResponseData::Campaign>&,
                                                const std::string& failureMessage)>;

    static void UploadAsync(const std::string& campaignId, const WorkshopCampaignUploadBody& body,
                            OnUploadDelegate callback);
    static Command CreateCommand(const std::string& campaignId, const WorkshopCampaignUploadBody& body);
    static engine::HttpForm CreateUploadForm(const WorkshopCampaignUploadBody& body);
};
