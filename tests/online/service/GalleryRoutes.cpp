/*
 * Plays the gallery part of the web service from entries in memory, newest first. The constructor
 * registers the routes and stores a default video and picture. Tests put entries in with Add, and
 * uploads reach the same method through Create. Searching filters with Matches, may sort by budget
 * and returns a page, while ReadSome returns the entries of others for one place.
 */
#include "tests/online/service/GalleryRoutes.h"

#include <algorithm>

#include "engine/render/Texture.h"
#include "progress/CampaignWorlds.h"
#include "tests/online/service/JsonWith.h"

using engine::Json;

namespace {

// Gives an empty id if no campaign world has the level, as for an entry that belongs to a workshop
// item.
std::string WorldOfEntry(const GalleryRoutes::Entry& entry) {
    const CampaignWorld* world = CampaignWorlds::GetWorldWithLevelId(entry.levelId);
    return world ? world->m_Id : "";
}

}  // namespace

// The video is read from a relative path, so the tests depend on the directory they are started
// in.
GalleryRoutes::GalleryRoutes(WebService& service)
    : m_Service(service),
      m_Video(service.Store(engine::ReadFile("tests/engine/net/dawn.mp4").value())),
      m_Picture(service.Store(engine::Texture(16, 9, engine::Color::White()).ToPng())) {
    service.Route("GET /v1/gallery/entries/search",
                  [this](const Request& request) { return Search(request); });
    service.Route("GET /v1/gallery/entries/read/some/in/{}/{}/for/me",
                  [this](const Request& request) { return ReadSome(request); });
    service.Route("POST /v1/gallery/entry/create",
                  [this](const Request& request) { return Create(request); });
    service.Route("DELETE /v1/gallery/entry/{}/delete",
                  [this](const Request& request) { return Delete(request); });
}

// Overwrites any id that the caller has set with the next of "g1", "g2"... Entries go to the
// front, which gives the searches their order from new to old.
GalleryRoutes::Entry& GalleryRoutes::Add(Entry entry) {
    entry.id = "g" + std::to_string(++m_NumAdded);
    // An entry without media of its own shares the stored defaults, so each has something to load.
    if (entry.video.empty()) entry.video = m_Video;
    if (entry.videoPreview.empty()) entry.videoPreview = m_Picture;
    return entries.emplace_front(std::move(entry));
}

bool GalleryRoutes::Matches(const Entry& entry, const Request& request) const {
    const std::pair<const char*, std::string> places[] = {
        {"leaderboard_id", entry.levelId},
        {"item_id", entry.itemId},
        {"weekly_challenge_item_id", entry.weeklyChallengeId},
        {"world_id", WorldOfEntry(entry)}};
    // The entry's own id is the fallback for a missing parameter, so a filter that isn't in the
    // query can't exclude anything.
    for (const auto& [name, id] : places)
        if (request.Query(name, id) != id) return false;
    if (entry.result != "win" && request.Query("include_fails") != "true") return false;
    // Takes "friends", "mine" or the id of an owner. Without the parameter it is the entry's own
    // owner, who matches himself. The user is needed just for "mine".
    const std::string ownership = request.Query("ownership", entry.ownerId);
    if (ownership == "friends") return friends.contains(entry.ownerId);
    return entry.ownerId == (ownership == "mine" ? request.user->id : ownership);
}

GalleryRoutes::Reply GalleryRoutes::Search(const Request& request) const {
    std::vector<const Entry*> found;
    for (const Entry& entry : entries)
        if (Matches(entry, request)) found.push_back(&entry);
    // The sort is stable, so entries with the same budget stay in order from new to old. Any other
    // sort leaves that order as it is.
    if (request.Query("sort") == "budget") std::ranges::stable_sort(found, {}, &Entry::budgetUsed);
    std::vector<Json> all;
    for (const Entry* entry : found) all.push_back(ToJson(*entry));
    return WebService::Page(request, all);
}

GalleryRoutes::Reply GalleryRoutes::ReadSome(const Request& request) const {
    const std::string& kind = request.parameters[0];
    // The kind in the path chooses the member to compare. Anything but "items" and "leaderboard"
    // is taken for a weekly challenge.
    const auto place = kind == "items"         ? &Entry::itemId
                       : kind == "leaderboard" ? &Entry::levelId
                                               : &Entry::weeklyChallengeId;
    Json data = Json::NewArray();
    // The player's own entries are left out. Unlike in Search, failed attempts are included and
    // there are no pages.
    for (const Entry& entry : entries)
        if (entry.*place == request.parameters[1] && entry.ownerId != request.user->id)
            data.Add(ToJson(entry));
    return Reply::Of(JsonWith({{"data", data}}));
}

GalleryRoutes::Reply GalleryRoutes::Create(const Request& request) {
    // Both files are required, and checking them first means that a refused request stores
    // nothing.
    if (!request.files.contains("video") || !request.files.contains("video_preview")) return {422};
    Entry entry;
    entry.ownerId = request.user->id;
    entry.levelId = request.Field("leaderboard_id");
    entry.itemId = request.Field("item_id");
    entry.weeklyChallengeId = request.Field("weekly_challenge_item_id");
    entry.result = request.Field("result");
    // Both fields must hold numbers, since std::stof and std::stoi throw on other text.
    entry.maxStress = std::stof(request.Field("max_stress"));
    entry.budgetUsed = std::stoi(request.Field("budget_used"));
    // The files are stored before Add is called, so that the entry already has its own media and
    // doesn't get the defaults.
    entry.video = m_Service.Store(request.files.at("video").bytes);
    entry.videoPreview = m_Service.Store(request.files.at("video_preview").bytes);
    return Reply::Of(ToJson(Add(entry)));
}

GalleryRoutes::Reply GalleryRoutes::Delete(const Request& request) {
    const auto found = std::ranges::find(entries, request.parameters[0], &Entry::id);
    // Has to come before the check of the owner, which reads the entry that was found.
    if (found == entries.end()) return {404};
    if (found->ownerId != request.user->id) return {403};
    entries.erase(found);
    return {204};
}

Json GalleryRoutes::ToJson(const Entry& entry) const {
    Json json = JsonWith({{"id", entry.id},
                          {"result", entry.result},
                          {"maxStress", entry.maxStress},
                          {"budgetUsed", entry.budgetUsed},
                          {"video", entry.video},
                          {"videoPreview", entry.videoPreview},
                          {"createdAt", entry.createdAt}});
    // An entry may belong to an id without an account. The reply then has no owner, but is still
    // sent.
    if (const WebService::Account* owner = m_Service.FindAccount(entry.ownerId))
        json.Add("ownedBy", owner->ToJson());
    // The places are optional: one whose id is empty is missing from the reply and not sent as an
    // empty object.
    if (!entry.levelId.empty())
        json.Add("leaderboard",
                 JsonWith({{"id", entry.levelId}, {"world", JsonWith({{"id", WorldOfEntry(entry)}})}}));
    if (!entry.itemId.empty()) json.Add("item", JsonWith({{"id", entry.itemId}, {"title", entry.itemTitle}}));
    // The week is 3 for any challenge, so a test can't tell challenges apart by it.
    if (!entry.weeklyChallengeId.empty())
        json.Add("weeklyChallenge", JsonWith({{"id", entry.weeklyChallengeId}, {"week", 3}}));
    return json;
}
