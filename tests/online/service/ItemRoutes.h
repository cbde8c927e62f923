#pragma once

#include <list>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "tests/online/service/WebService.h"

// What levels and campaigns have in common on the tests' service.
struct Published {
    using Users = std::set<std::string>;

    std::string id, title, description;
    const WebService::Account* owner = nullptr;
    int lastUpdate = 1;
    int daysOld = 0;
    Users subscribers, endorsers;
};

// The part of WebService for the workshop's levels, and for who follows whom.
class ItemRoutes {
  public:
    struct Item : Published {
        std::string payload, preview;  // addresses of these files
        bool autoplay = false;
        std::vector<std::string> tags;
        std::map<std::string, std::string> metadata;
        Users solvers;

        std::string LeaderboardId() const { return "lb-" + id; }
        engine::Json ToJson() const;
    };

    explicit ItemRoutes(WebService& service);

    // Adds a level with the next of the ids "i1", "i2"... Each is newer than the one before. Without bytes it
    // has no such file.
    Item& Add(const WebService::Account& owner, const std::string& title, const engine::Bytes& payload = {},
              const engine::Bytes& preview = {});
    Item* Find(const std::string& id);
    void Remove(const std::string& id);
    // Adds a route whose first "{}" is a level's id. It changes that level and replies with it, or with 404.
    void AddItemRoute(const std::string& pattern,
                      std::function<void(Item&, const WebService::Request&)> change);

    // From a list that goes from old to new, takes what the query asks for, in the order that it asks for.
    std::vector<const Published*> Search(const WebService::Request& request,
                                         std::vector<const Published*> all);

    std::list<Item> items;
    // For a user's id, the ids of those whom this user follows.
    std::map<std::string, Published::Users> followedBy;

  private:
    bool Fits(const Published& published, const WebService::Request& request);
    WebService::Reply SearchItems(const WebService::Request& request);

    WebService& m_Service;
    int m_LastNumber = 0;
};
