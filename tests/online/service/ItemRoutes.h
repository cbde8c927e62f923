#pragma once

#include <list>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "tests/online/service/WebService.h"

// What levels and campaigns have in common on the service, and how lists of them are searched.
struct Published {
    using Users = std::set<std::string>;

    std::string id, title, description;
    const WebService::Account* owner = nullptr;
    int lastUpdate = 1;
    int daysOld = 0;
    Users subscribers, endorsers;
};

// The workshop's levels on the service, and who follows whom.
class ItemRoutes {
  public:
    struct Item : Published {
        std::string payload, preview;  // addresses
        bool autoplay = false;
        std::vector<std::string> tags;
        std::map<std::string, std::string> metadata;
        Users solvers;

        std::string LeaderboardId() const { return "lb-" + id; }
        engine::Json ToJson() const;
    };

    explicit ItemRoutes(WebService& service);

    // With the ids "i1", "i2"..., each newer than the one before. Without bytes it has no such file.
    Item& Add(const WebService::Account& owner, const std::string& title, const engine::Bytes& payload = {},
              const engine::Bytes& preview = {});
    Item* Find(const std::string& id);
    void Remove(const std::string& id);
    // A route whose first "{}" is a level's id. It answers with that level, or with 404.
    void RouteOfItem(const std::string& pattern,
                     std::function<void(Item&, const WebService::Request&)> change);

    // Of a list from old to new, what the query asks for, in its order.
    std::vector<const Published*> Search(const WebService::Request& request,
                                         std::vector<const Published*> all);

    std::list<Item> items;
    std::map<std::string, Published::Users> followedBy;  // a user's id, and whom that one follows

  private:
    bool Fits(const Published& published, const WebService::Request& request);
    WebService::Reply SearchItems(const WebService::Request& request);

    WebService& m_Service;
    int m_LastNumber = 0;
};
