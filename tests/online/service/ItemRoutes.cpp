/*
 * Serves the workshop's levels: it reads, changes and searches them, and records who follows whom.
 * Routes for a single level go through AddItemRoute, which looks the level up by its id, applies a
 * change and replies with the new state. A search runs in stages: SearchItems keeps the levels
 * that pass the filters only levels have, Search applies the common filters of Fits and sorts, and
 * WebService::Page builds the reply. All this works directly on the public `items` and
 * `followedBy`, so what a test changes there shows in the next reply.
 */
#include "tests/online/service/ItemRoutes.h"
#include "tests/online/service/JsonWith.h"

#include <algorithm>
#include <cctype>
#include <cstdio>

namespace {

bool HoldsInAnyCase(std::string_view text, std::string_view part) {
    // The parameters are unsigned because std::tolower is undefined for negative values, which a
    // plain char can give for bytes beyond ASCII.
    const auto same = [](unsigned char a, unsigned char b) { return std::tolower(a) == std::tolower(b); };
    // An empty part is found as an empty range, which would look like no match, so it is tested
    // first.
    return part.empty() || !std::ranges::search(text, part, same).empty();
}

bool IsWithinTimeframe(int daysOld, const std::string& timeframe) {
    const std::map<std::string, int> days = {
        {"TODAY", 1}, {"THIS_WEEK", 7}, {"THIS_MONTH", 31}, {"THIS_YEAR", 365}};
    // A timeframe that is not in the map sets no limit. The bound itself is excluded: for
    // THIS_WEEK, 6 days fit and 7 do not.
    return !days.contains(timeframe) || daysOld < days.at(timeframe);
}

bool FitsAsLevel(const ItemRoutes::Item& item, const WebService::Request& request) {
    // A flag counts by its presence, whatever its value.
    const auto asks = [&](const char* flag) { return request.query.contains(flag); };
    int least = 0, most = 100;
    // What sscanf cannot read keeps its default: "40" gives 40 to 100, and unreadable text 0 to
    // 100.
    std::sscanf(request.Query("win_rate_range").c_str(), "%d,%d", &least, &most);
    // In whole percent, so 1 solver among 3 subscribers gives 33. Solvers need not be subscribers:
    // 3 solvers and 2 subscribers give 150, which is capped at 100 below so that it still fits the
    // default range.
    const int winRate =
        item.subscribers.empty() ? 0 : static_cast<int>(100 * item.solvers.size() / item.subscribers.size());
    return !asks(item.autoplay ? "exclude_autoplay" : "only_autoplay") &&
           !(asks("unsolved") && !item.solvers.empty()) &&
           !(asks("unsolved_by_me") && item.solvers.contains(request.user->id)) && winRate >= least &&
           std::min(winRate, 100) <= most;
}

}  // namespace

// Sends the sets of users as counts. The owner is dereferenced, so a level must have one.
engine::Json ItemRoutes::Item::ToJson() const {
    engine::Json tagList = engine::Json::NewArray(), pairs = engine::Json::NewObject();
    for (const std::string& tag : tags) tagList.Add(tag);
    for (const auto& [key, value] : metadata) pairs.Add(key, value);

    return JsonWith({{"id", id},
                     {"leaderboardId", LeaderboardId()},
                     {"ownedBy", owner->ToJson()},
                     {"lastUpdate", lastUpdate},
                     {"scoreCount", static_cast<int>(solvers.size())},
                     {"subscribers", static_cast<int>(subscribers.size())},
                     {"endorsments", static_cast<int>(endorsers.size())},
                     {"title", title},
                     {"description", description},
                     {"payload", payload},
                     {"autoplay", autoplay},
                     {"preview", JsonWith({{"type", "image"}, {"payload", preview}})},
                     {"tags", tagList},
                     {"metadata", pairs}});
}

ItemRoutes::ItemRoutes(WebService& service) : m_Service(service) {
    using Request = const WebService::Request&;
    service.Route("GET /v1/items/search", [this](Request request) { return SearchItems(request); });
    // Reading changes nothing, so the change is empty and AddItemRoute just replies with the
    // level.
    AddItemRoute("GET /v1/item/{}/read", [](Item&, Request) {});
    AddItemRoute("GET /v1/internal/item/{}/read", [](Item&, Request) {});
    AddItemRoute("POST /v1/item/{}/subscribe",
                 [](Item& item, Request request) { item.subscribers.insert(request.user->id); });
    AddItemRoute("POST /v1/item/{}/endorse",
                 [](Item& item, Request request) { item.endorsers.insert(request.user->id); });
    AddItemRoute("DELETE /v1/item/{}/endorsment/remove",
                 [](Item& item, Request request) { item.endorsers.erase(request.user->id); });

    const auto follow = [this](Request request) {
        const WebService::Account* author = m_Service.FindAccount(request.parameters[0]);
        if (!author) return WebService::Reply{404};
        Published::Users& followed = followedBy[request.user->id];
        // The casts to void give both branches one type, as insert and erase return different
        // ones.
        request.method == "POST" ? void(followed.insert(author->id)) : void(followed.erase(author->id));
        return WebService::Reply::Of(author->ToJson());
    };
    service.Route("POST /v1/user/{}/follow", follow);
    service.Route("DELETE /v1/user/{}/unfollow", follow);
}

void ItemRoutes::AddItemRoute(const std::string& pattern,
                              std::function<void(Item&, const WebService::Request&)> change) {
    // The level is looked up at each request, not here, so levels added later are found and
    // removed ones give 404.
    m_Service.Route(pattern, [this, change](const WebService::Request& request) {
        Item* item = Find(request.parameters[0]);
        if (!item) return WebService::Reply{404};
        change(*item, request);
        return WebService::Reply::Of(item->ToJson());
    });
}

ItemRoutes::Item& ItemRoutes::Add(const WebService::Account& owner, const std::string& title,
                                  const engine::Bytes& payload, const engine::Bytes& preview) {
    Item& item = items.emplace_back();
    // The number only grows, so an id is not used again after Remove. As `items` is a std::list,
    // the returned reference stays valid while other levels come and go.
    item.id = "i" + std::to_string(++m_LastNumber);
    item.title = title;
    item.owner = &owner;
    if (!payload.empty()) item.payload = m_Service.Store(payload);
    if (!preview.empty()) item.preview = m_Service.Store(preview);
    return item;
}

ItemRoutes::Item* ItemRoutes::Find(const std::string& id) {
    const auto item = std::ranges::find(items, id, &Item::id);
    return item == items.end() ? nullptr : &*item;
}

void ItemRoutes::Remove(const std::string& id) {
    // Captures a copy of the id, because the caller may pass the id of the very item that is
    // destroyed here.
    items.remove_if([id](const Item& item) { return item.id == id; });
}

bool ItemRoutes::Fits(const Published& published, const WebService::Request& request) {
    const auto asks = [&](const char* flag) { return request.query.contains(flag); };
    const std::string& me = request.user->id;
    const std::string& owner = published.owner->id;
    if (published.subscribers.contains(me) ? asks("exclude_subscribed")
                                           : asks("only_subscribed") || asks("only_downloaded"))
        return false;
    // Looking up a user who follows nobody adds an empty set, so this method cannot be const.
    if (asks("only_followed") && !followedBy[me].contains(owner)) return false;
    // Without either filter the owner is compared with itself, which always fits. The flag for
    // one's own levels wins over a given user id.
    if (owner != (asks("only_owned_by_me") ? me : request.Query("only_owned_by_user_id", owner)))
        return false;
    return HoldsInAnyCase(published.title, request.Query("query")) &&
           IsWithinTimeframe(published.daysOld, request.Query("timeframe"));
}

std::vector<const Published*> ItemRoutes::Search(const WebService::Request& request,
                                                 std::vector<const Published*> all) {
    std::erase_if(all, [&](const Published* each) { return !Fits(*each, request); });
    // Puts the newest first before the stable sort, so equal counts keep that order. With 2, 0 and
    // 2 endorsements, i1, i2 and i3 come out as i3, i1, i2. For other orders all keys are 0, and
    // the newest stay first.
    std::ranges::reverse(all);
    const std::string order = request.Query("order_by");
    std::ranges::stable_sort(all, std::greater{}, [&](const Published* each) {
        return order == "MOST_ENDORSED"     ? each->endorsers.size()
               : order == "MOST_SUBSCRIBED" ? each->subscribers.size()
                                            : 0;
    });
    return all;
}

WebService::Reply ItemRoutes::SearchItems(const WebService::Request& request) {
    std::vector<const Published*> levels;
    for (const Item& item : items)
        if (FitsAsLevel(item, request)) levels.push_back(&item);
    // The cast back to Item below is valid because each pointer in `levels` came from an Item.
    std::vector<engine::Json> found;
    for (const Published* level : Search(request, levels))
        found.push_back(static_cast<const Item*>(level)->ToJson());
    return WebService::Page(request, found);
}
