/*
 * Plays the campaign part of the web service from a list in memory. The constructor registers the
 * routes, and those with an id in their path first look up the campaign, so their handlers can
 * rely on having one. Creating and updating share Write, and replies with a campaign are built by
 * ToJson. A campaign holds just the ids of its levels, which are looked up in ItemRoutes anew for
 * each reply.
 */
#include "tests/online/service/CampaignRoutes.h"

#include <algorithm>
#include <sstream>

#include "foundation/utils/Utils.h"
#include "tests/online/service/JsonWith.h"

// The routes keep a pointer to this object, so it has to stay where it is for as long as the
// service may call them.
CampaignRoutes::CampaignRoutes(WebService& service)
    : m_Service(service), m_Levels(service.GetRoutes<ItemRoutes>()) {
    service.Route("GET /v1/campaigns/search", [this](const Request& request) { return Search(request); });
    // Add makes an empty campaign with an id and an owner, and Write fills it from the form. This
    // needs a signed-in user.
    service.Route("POST /v1/campaign/create",
                  [this](const Request& request) { return Write(Add(*request.user, "", {}), request); });
    AddCampaignRoute("GET /v1/campaign/{}/read",
                     [this](Campaign& campaign, const Request&) { return Reply::Of(ToJson(campaign)); });
    // Owners are compared by address, so an account must stay the same object between requests.
    AddCampaignRoute("POST /v1/campaign/{}/update", [this](Campaign& campaign, const Request& request) {
        return campaign.owner == request.user ? Write(campaign, request) : Reply{403};
    });
    AddCampaignRoute("DELETE /v1/campaign/{}/delete", [this](Campaign& campaign, const Request& request) {
        if (campaign.owner != request.user) return Reply{403};
        // Compares with the id from the request and not with campaign.id, because campaign refers
        // to the very element that is removed here.
        campaigns.remove_if([&](const Campaign& each) { return each.id == request.parameters[0]; });
        return Reply{};
    });

    // Endorsing and taking it back work on the same set, so one handler serves all three routes.
    const std::pair<const char*, Published::Users Published::*> lists[] = {
        {"POST /v1/campaign/{}/subscribe", &Published::subscribers},
        {"POST /v1/campaign/{}/endorse", &Published::endorsers},
        {"DELETE /v1/campaign/{}/endorsment/remove", &Published::endorsers}};
    for (const auto& list : lists) {
        // The user is taken out first and put back for a POST, so subscribing twice counts once,
        // and a DELETE without an earlier POST does nothing. The member pointer is copied because
        // the array ends with the constructor.
        AddCampaignRoute(list.first, [this, users = list.second](Campaign& campaign, const Request& request) {
            (campaign.*users).erase(request.user->id);
            if (request.method == "POST") (campaign.*users).insert(request.user->id);
            return Reply::Of(ToJson(campaign));
        });
    }
}

// The reference stays valid while other campaigns come and go, since they are in a std::list. The
// owner is kept as a pointer and has to outlive the campaign.
CampaignRoutes::Campaign& CampaignRoutes::Add(const WebService::Account& owner, const std::string& title,
                                              std::vector<std::string> itemIds) {
    Campaign& campaign = campaigns.emplace_back();
    // The number isn't taken from the size of the list, so an id isn't given out again after a
    // deletion.
    campaign.id = "c" + std::to_string(++m_LastNumber);
    campaign.owner = &owner;
    campaign.title = title;
    campaign.itemIds = std::move(itemIds);
    return campaign;
}

// Returns null for an unknown id, which AddCampaignRoute turns into a 404.
CampaignRoutes::Campaign* CampaignRoutes::Find(const std::string& id) {
    const auto campaign = std::ranges::find(campaigns, id, &Campaign::id);
    return campaign == campaigns.end() ? nullptr : &*campaign;
}

engine::Json CampaignRoutes::ToJson(const Campaign& campaign) const {
    engine::Json items = engine::Json::NewArray();
    // A level that ItemRoutes doesn't know is left out, so the reply can have fewer items than the
    // campaign has ids.
    for (const std::string& id : campaign.itemIds)
        if (const ItemRoutes::Item* item = m_Levels.Find(id)) items.Add(item->ToJson());

    return JsonWith({{"id", campaign.id},
                     {"ownedBy", campaign.owner->ToJson()},
                     {"lastUpdate", campaign.lastUpdate},
                     {"subscribers", static_cast<int>(campaign.subscribers.size())},
                     {"endorsments", static_cast<int>(campaign.endorsers.size())},
                     {"title", campaign.title},
                     {"description", campaign.description},
                     {"winMessage", campaign.winMessage},
                     {"items", items}});
}

void CampaignRoutes::AddCampaignRoute(const std::string& pattern,
                                      std::function<Reply(Campaign&, const Request&)> answer) {
    // The handler is captured by value, because the route is called long after this method has
    // returned.
    m_Service.Route(pattern, [this, answer](const Request& request) {
        Campaign* campaign = Find(request.parameters[0]);
        return campaign ? answer(*campaign, request) : Reply{404};
    });
}

WebService::Reply CampaignRoutes::Write(Campaign& campaign, const Request& request) {
    campaign.title = request.Field("title");
    campaign.description = request.Field("description");
    campaign.winMessage = request.Field("win_message");
    campaign.lastUpdate++;
    // The new ids replace the old ones. Without this, each update would append its levels to those
    // from before.
    campaign.itemIds.clear();
    std::istringstream ids(request.Field("item_ids"));
    // "a, b" gives "a" and "b", as the blank after the comma is trimmed. An empty field gives no
    // ids at all.
    for (std::string id; std::getline(ids, id, ',');) campaign.itemIds.push_back(Utils::Trim(id));
    return Reply::Of(ToJson(campaign));
}

WebService::Reply CampaignRoutes::Search(const Request& request) {
    // ItemRoutes searches anything that is Published, so the campaigns are handed over as their
    // base type. The cast back below is valid because all of the pointers come from campaigns.
    std::vector<const Published*> all;
    for (const Campaign& campaign : campaigns) all.push_back(&campaign);
    std::vector<engine::Json> found;
    for (const Published* campaign : m_Levels.Search(request, all))
        found.push_back(ToJson(*static_cast<const Campaign*>(campaign)));
    return WebService::Page(request, found);
}
