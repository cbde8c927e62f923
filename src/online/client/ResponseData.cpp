/*
 * Fills the records of the workshop, the gallery and the player's account from JSON, and answers
 * simple questions about them. A page or list reads its elements with the templates of
 * ReplyReaders, and each element passes nested objects on to the Populate of the matching record.
 * Names and titles go through ShortLine, since they are shown in one line, while descriptions keep
 * their line breaks. Weekly challenges take a path of their own but end up as an Item, so later
 * code can treat them like workshop levels. The getters at the end of a record's part choose
 * between the game's own localized names and those from the reply.
 */
#include "online/client/ResponseData.h"

#include <algorithm>

#include "engine/math/Numbers.h"
#include "foundation/CommaList.h"
#include "foundation/Localize.h"
#include "online/client/ReplyReaders.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/workshop/Workshop.h"
#include "progress/CampaignWorlds.h"

namespace ResponseData {

using engine::Json;

namespace {

// Reads what all paged lists have in common. Find tests whether the member is there, so a reply
// without "links" or "meta" leaves the optional empty, and callers can tell that from a page whose
// values are zero.
template <class Record>
void PopulatePage(PageOf<Record>& page, const Json& json) {
    page.data = ReadList(json["data"], ReadShared<Record>);
    if (json.Find("links")) page.links = Read<PaginationLinks>(json["links"]);
    if (json.Find("meta")) page.meta = Read<PaginationMeta>(json["meta"]);
}

std::string TitleOfWeek(int week) {
    return Localize::Get("UI_WEEKLY_CHALLENGE_OLD", std::to_string(week));
}

}  // namespace

// ExtractString takes only texts, so an id sent as a number leaves the field empty.
void User::Populate(const Json& json) {
    id = ExtractString(json, "id");
    displayName = ShortLine(ExtractString(json, "display_name"));
}

void PaginationLinks::Populate(const Json& json) {
    first = ExtractString(json, "first");
    last = ExtractString(json, "last");
    prev = ExtractString(json, "prev");
    next = ExtractString(json, "next");
}

void PaginationMeta::Populate(const Json& json) {
    current_page = ParseIntSafe(json, "current_page");
    from = ParseIntSafe(json, "from");
    last_page = ParseIntSafe(json, "last_page");
    path = ExtractString(json, "path");
    per_page = ParseIntSafe(json, "per_page");
    to = ParseIntSafe(json, "to");
    total = ParseIntSafe(json, "total");
}

// The entry is the user object itself, without a member around it.
void FollowedUser::Populate(const Json& json) {
    user.Populate(json);
}

// Here `links` and `meta` aren't optional as in PageOf. If the reply lacks them, they keep empty
// addresses and zeros.
void UsersList::Populate(const Json& json) {
    data = ReadList(json["data"], Read<FollowedUser>);
    links.Populate(json["links"]);
    meta.Populate(json["meta"]);
}

void UserRank::Populate(const Json& json) {
    levelId = ExtractString(json["leaderboard"], "id");
    score = ParseIntSafe(json, "value");
    rank = ParseIntSafe(json, "rank");
    rankPercentile = ParseIntSafe(json, "rankPercentile");
}

void UserRanks::Populate(const Json& json) {
    m_Ranks = ReadList(json["data"], Read<UserRank>);
}

void ItemPreview::Populate(const Json& json) {
    type = ParseStringSafe(json, "type");
    payload = ParsePathSafe(json, "payload");
}

void ItemTags::Populate(const Json& json) {
    for (const Json& tag : json.Items()) tags.push_back(ShortLine(tag.AsText()));
    // A level with a hydraulic controller always has hydraulics, so the tag for hydraulics would add nothing.
    const auto hydraulics = std::find(tags.begin(), tags.end(), Workshop::HYDRAULICS_TAG);
    // HasTag only reads the list, so the iterator is still valid for the erase. Only the first tag
    // for hydraulics is removed.
    if (hydraulics != tags.end() && HasTag(Workshop::HYDRAULIC_CONTROLLER_TAG)) tags.erase(hydraulics);
}

bool ItemTags::HasTag(std::string_view tag) const {
    return std::find(tags.begin(), tags.end(), tag) != tags.end();
}

std::string ItemTags::FormatAsCommaDelimited() const {
    // WorkshopUploadBody writes "none" for a level without tags.
    if (tags.size() == 1 && tags[0] == "none") return {};
    return CommaList(tags);
}

void ItemMetadata::Populate(const Json& json) {
    // Keeps the order of the reply. If a key occurs twice, both entries are stored and GetValue
    // finds the first.
    for (const auto& [key, value] : json.Members())
        items.emplace_back(ShortLine(key), ShortLine(value.AsText()));
}

// An empty result means either that the key is missing or that its text is empty.
std::string ItemMetadata::GetValue(std::string_view key) const {
    for (const auto& [name, value] : items)
        if (name == key) return value;
    return {};
}

void Item::Populate(const Json& json) {
    id = ParseStringSafe(json, "id");
    // Where two names are given, replies spell the member in either way. The second name is used
    // only if the first is absent, so a first one that holds 0 still counts.
    leaderboardId = ParseStringSafe(json, "leaderboardId", "leaderboard_id");
    isPending = ParseBoolSafe(json, "isPending");
    ownedBy.Populate(json["ownedBy"]);
    lastUpdate = ParseIntSafe(json, "lastUpdate", "created_at");
    scoreCount = ParseIntSafe(json, "scoreCount", "score_count");
    subcribers = ParseIntSafe(json, "subscribers", "raw_subscribers_count");
    endorsments = ParseIntSafe(json, "endorsments");
    visibility = ParseStringSafe(json, "visibility");
    title = ShortLine(ParseStringSafe(json, "title"));
    description = ParseStringSafe(json, "description");
    payload = ParsePathSafe(json, "payload");
    autoplay = ParseBoolSafe(json, "autoplay");
    preview.Populate(json["preview"]);
    tags.Populate(json["tags"]);
    metadata.Populate(json["metadata"]);
}

void Item::PopulateWeeklyChallenge(const Json& json) {
    // Both ids are the same text, made of the prefix and the id in the reply. That id may be a
    // number: 12 gives the prefix followed by "12".
    id = leaderboardId = std::string(WeeklyChallenges::LEVEL_ID_PREFIX) + ParseStringSafe(json, "id");
    week = ParseIntSafe(json, "week");
    title = TitleOfWeek(week);
    payload = ParsePathSafe(json, "payload");
    // In this reply "preview" is the address itself, not an object with "type" and "payload" as in
    // Populate.
    preview.payload = ParsePathSafe(json, "preview");
    ownedBy = {"tnid", "Tarnwick"};  // the makers of the game, who have no account with the service
}

// The title of a weekly challenge is built anew at each call, so it follows a change of language
// after the download. The stored title keeps the language in use when the reply was read.
std::string Item::GetTitle() const {
    return week > 0 ? TitleOfWeek(week) : title;
}

float Item::CalculateWinRate() const {
    // Avoids a division by zero for a level that nobody has downloaded. Otherwise 30 scores and
    // 120 downloads give 0.25, and 150 scores with 100 downloads are clamped to 1.
    if (subcribers == 0) return 0.0f;
    return engine::Clamp01(static_cast<float>(scoreCount) / static_cast<float>(subcribers));
}

std::string Item::GetFormattedBudget() const {
    const std::string budget = metadata.GetValue("budget");
    // "Unlimited" is a fixed word in the metadata and has to be translated; other budgets are
    // shown as sent. A level without a budget entry gives an empty text.
    return budget == "Unlimited" ? Localize::Get("UI_UNLIMITED_BUDGET") : budget;
}

void ItemList::Populate(const Json& json) {
    PopulatePage(*this, json);
}

void Campaign::Populate(const Json& json) {
    id = ParseStringSafe(json, "id");
    ownedBy.Populate(json["ownedBy"]);
    lastUpdate = ParseIntSafe(json, "lastUpdate");
    subcribers = ParseIntSafe(json, "subscribers");
    endorsments = ParseIntSafe(json, "endorsments");
    visibility = ParseStringSafe(json, "visibility");
    title = ShortLine(ParseStringSafe(json, "title"));
    description = ParseStringSafe(json, "description");
    winMessage = ParseStringSafe(json, "winMessage");
    items = ReadList(json["items"], ReadShared<Item>);
    // Protects against huge replies, because each level gets a row and a picture. Authors can add 16 at most.
    constexpr size_t MaxLevels = 100;
    // The first levels stay, in their order, and the rest are released.
    if (items.size() > MaxLevels) items.resize(MaxLevels);
}

void CampaignList::Populate(const Json& json) {
    PopulatePage(*this, json);
}

void WorldItem::Populate(const Json& json) {
    id = json["id"].AsText();
    name = ShortLine(json["name"].AsText());
}

void LeaderboardItem::Populate(const Json& json) {
    id = json["id"].AsText();
    name = ShortLine(json["name"].AsText());
    // Stays empty if the level has no world, and GetWorldName then returns an empty text.
    world = ReadUnlessNull<WorldItem>(json["world"]);
}

void GalleryItem::Populate(const Json& json) {
    id = ParseStringSafe(json, "id");
    result = ParseStringSafe(json, "result");
    maxStress = ParseFloatSafe(json, "maxStress");
    budget_used = ParseIntSafe(json, "budgetUsed");
    video = ParsePathSafe(json, "video");
    videoPreview = ParsePathSafe(json, "videoPreview");
    createdAt = ParseStringSafe(json, "createdAt");
    ownedBy.Populate(json["ownedBy"]);
    // The first member that isn't null wins, which keeps at most one of the two fields set.
    // GetLevelName and GetWorldName rely on that.
    if (!json["leaderboard"].IsNull()) {
        leaderboard = Read<LeaderboardItem>(json["leaderboard"]);
    } else if (!json["item"].IsNull()) {
        workshopItem = ReadShared<Item>(json["item"]);
    } else if (!json["weeklyChallenge"].IsNull()) {
        // ReadShared would call Populate, which expects the members of a workshop level, so the
        // record is made first and filled by the other method.
        workshopItem = std::make_shared<Item>();
        workshopItem->PopulateWeeklyChallenge(json["weeklyChallenge"]);
    }
}

std::string GalleryItem::GetLevelName() const {
    if (workshopItem) return workshopItem->GetTitle();
    if (!leaderboard) return {};
    // A level that the game knows gets its localized name with prefix. For an id that it doesn't
    // know, the name from the reply has to do.
    const CampaignLevel* level = CampaignWorlds::GetLevelFromId(leaderboard->id);
    return level ? level->GetLocalizedDisplayNameWithPrefix() : leaderboard->name;
}

std::string GalleryItem::GetWorldName() const {
    if (!leaderboard || !leaderboard->world) return {};
    const CampaignWorld* world = CampaignWorlds::GetWorldById(leaderboard->world->id);
    return world ? Localize::Get(world->m_DisplayNameLocID) : Localize::Get("UI_WORKSHOP");
}

void GalleryItemList::Populate(const Json& json) {
    PopulatePage(*this, json);
}

void LinkToKeloTwitch::Populate(const Json& json) {
    twitch_username = ShortLine(ExtractString(json, "twitch_username"));
}

}  // namespace ResponseData
