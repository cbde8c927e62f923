#pragma once

#include <list>
#include <string>
#include <vector>

#include "tests/online/service/ItemRoutes.h"

// The part of WebService for the workshop's campaigns. Their levels are those of ItemRoutes.
class CampaignRoutes {
  public:
    struct Campaign : Published {
        std::string winMessage;
        std::vector<std::string> itemIds;
    };

    explicit CampaignRoutes(WebService& service);

    // Adds a campaign with the next of the ids "c1", "c2"... Each is newer than the one before.
    Campaign& Add(const WebService::Account& owner, const std::string& title,
                  std::vector<std::string> itemIds);
    Campaign* Find(const std::string& id);

    std::list<Campaign> campaigns;

  private:
    using Request = WebService::Request;
    using Reply = WebService::Reply;

    engine::Json ToJson(const Campaign& campaign) const;
    // Adds a route whose "{}" is a campaign's id. Without that campaign, the reply is 404.
    void AddCampaignRoute(const std::string& pattern, std::function<Reply(Campaign&, const Request&)> answer);
    Reply Write(Campaign& campaign, const Request& request);
    Reply Search(const Request& request);

    WebService& m_Service;
    ItemRoutes& m_Levels;
    int m_LastNumber = 0;
};
