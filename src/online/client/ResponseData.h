#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/ui/Listeners.h"
#include "online/client/LeaderboardRecords.h"

namespace engine {
class Json;
class Texture;
}  // namespace engine

// The records that the web service sends, with names spelt as in its replies. A record is created empty and
// filled once by Populate, which never fails: what the reply lacks stays empty.
namespace ResponseData {

struct User {
    std::string id;
    std::string displayName;
    void Populate(const engine::Json& json);
};

struct PaginationLinks {
    std::string first, last, prev, next;
    void Populate(const engine::Json& json);
};

struct PaginationMeta {
    int current_page = 0;  // counted from 1
    int from = 0;
    int last_page = 0;
    std::string path;
    int per_page = 0;
    int to = 0;
    int total = 0;
    void Populate(const engine::Json& json);
};

// One page of a list.
template <class Record>
struct PageOf {
    std::vector<std::shared_ptr<Record>> data;
    std::optional<PaginationLinks> links;
    std::optional<PaginationMeta> meta;
};

struct FollowedUser {
    User user;
    void Populate(const engine::Json& json);
};

struct UsersList {
    std::vector<FollowedUser> data;
    PaginationLinks links;
    PaginationMeta meta;
    void Populate(const engine::Json& json);
};

struct UserRank {
    std::string levelId;
    int score = 0;
    int rank = 0;
    int rankPercentile = 0;
    void Populate(const engine::Json& json);
};

struct UserRanks {
    std::vector<UserRank> m_Ranks;
    void Populate(const engine::Json& json);
};

struct ItemPreview {
    std::string type;
    std::string payload;  // the address of the picture
    void Populate(const engine::Json& json);
};

// Properties of a level, such as Workshop::AUTOPLAY_TAG.
struct ItemTags {
    std::vector<std::string> tags;
    void Populate(const engine::Json& json);
    bool HasTag(std::string_view tag) const;
    std::string FormatAsCommaDelimited() const;
};

// Texts by key, such as a level's "budget" and "resources".
struct ItemMetadata {
    std::vector<std::pair<std::string, std::string>> items;
    void Populate(const engine::Json& json);
    std::string GetValue(std::string_view key) const;
};

// A level of the workshop, or a weekly challenge.
struct Item : std::enable_shared_from_this<Item> {
    std::string id;
    std::string leaderboardId;
    bool isPending = false;
    User ownedBy;
    int lastUpdate = 0;  // grows with each change; a download with a smaller number is outdated
    int scoreCount = 0;
    int subcribers = 0;  // number of downloads
    int endorsments = 0;
    int week = 0;  // only of a weekly challenge
    std::string visibility;
    std::string title;
    std::string description;
    std::string payload;  // the address of the level itself
    bool autoplay = false;
    ItemPreview preview;
    ItemTags tags;
    ItemMetadata metadata;

    // The preview picture isn't part of the reply; LoadPreviewImageAsync downloads it.
    std::vector<uint8_t> m_PreviewData;
    std::shared_ptr<const engine::Texture> m_PreviewTexture;
    bool m_PreviewLoading = false;
    bool m_PreviewLoaded = false;

    void Populate(const engine::Json& json);
    void PopulateWeeklyChallenge(const engine::Json& json);
    float CalculateWinRate() const;
    std::string GetFormattedBudget() const;

    // Shows the stored picture at once, if there is one, and downloads the current one. That download needs a
    // record owned by a shared_ptr.
    void LoadPreviewImageAsync();
    std::string GetTitle() const;  // a weekly challenge's title is in the player's language
    bool LoadPreviewFailed() const { return m_PreviewLoaded && !m_PreviewTexture; }
};

struct ItemList : PageOf<Item> {
    void Populate(const engine::Json& json);
};

// A campaign of the workshop, with its levels.
struct Campaign {
    std::string id;
    User ownedBy;
    int lastUpdate = 0;
    int subcribers = 0;
    int endorsments = 0;
    std::string visibility;
    std::string title;
    std::string description;
    std::string winMessage;
    std::vector<std::shared_ptr<Item>> items;
    void Populate(const engine::Json& json);
};

struct CampaignList : PageOf<Campaign> {
    void Populate(const engine::Json& json);
};

// A world of the campaign, as an entry of the gallery names it.
struct WorldItem {
    std::string id;
    std::string name;
    void Populate(const engine::Json& json);
};

// A campaign level, as an entry of the gallery names it.
struct LeaderboardItem {
    std::string id;
    std::string name;
    std::optional<WorldItem> world;
    void Populate(const engine::Json& json);
};

// A replay that a player has shared.
struct GalleryItem : std::enable_shared_from_this<GalleryItem> {
    std::string id;
    std::string result;
    float maxStress = 0.0f;  // in percent; 100 means that something broke
    int budget_used = 0;
    std::string video;
    std::string videoPreview;
    std::string createdAt;
    User ownedBy;
    // At most one of `leaderboard` (a campaign level) and `workshopItem` is set.
    std::optional<LeaderboardItem> leaderboard;
    std::shared_ptr<Item> workshopItem;

    std::shared_ptr<const engine::Texture> previewTexture;
    bool loadingPreviewTexture = false;
    engine::Listeners<> EventPreviewLoaded;  // also invoked if the download failed

    void Populate(const engine::Json& json);
    std::string GetLevelName() const;
    std::string GetWorldName() const;  // that of the workshop for a world that the campaign lacks
    void AsyncLoadPreviewTexture();    // needs a record owned by a shared_ptr
};

struct GalleryItemList : PageOf<GalleryItem> {
    void Populate(const engine::Json& json);
};

struct LinkToKeloTwitch {
    std::string twitch_username;
    void Populate(const engine::Json& json);
};

}  // namespace ResponseData
