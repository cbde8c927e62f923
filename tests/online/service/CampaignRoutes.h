#pragma once

#include <list>
#include <string>
#include <vector>

#include "tests/online/service/ItemRoutes.h"

// The workshop's campaigns on the service. Their levels are those of the ItemRoutes.
class CampaignRoutes {
  public:
    struct Campaign : Published {
        std::string winMessage;
        std::vector<std::string> itemIds;
    };

    explicit CampaignRoutes(WebService& service);

    // With the ids "c1", "c2"..., each newer than the one before.
    Campaign& Add(const WebService::Account& owner, const std::string& title,
                  std::vector<std::string> itemIds);
    Campaign* Find(const std::string& id);

    std::list<Campaign> campaigns;

  private:
    using Request = WebService::Request;
    using Reply = WebService::Reply;

    engine::Json ToJson(const Campaign& campaign) const;
    // A route whose "{}" is a campaign's id: 404 without that campaign.
    void RouteOfCampaign(const std::string& pattern, std::function<Reply(Campaign&, const Request&)> answer);
    Reply Write(Campaign& campaign, const Request& request);
    Reply Search(const Request& request);

    WebService& m_Service;
    ItemRoutes& m_Levels;
    int m_LastNumber = 0;
};
