/*
 * Plain records for levels, campaigns and scores. Lists and campaigns hold their levels through
 * shared_ptr, so one Item can belong to several of them, and a change to it shows in all.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/Fields.h"

namespace engine {
// A declaration is enough here, because a shared_ptr may point to an incomplete type.
class Texture;
}

// What the web service answers. Nothing reads these from a reply yet.
namespace ResponseData {

struct Item {
    std::string id;
    std::string leaderboardId;
    std::string title;
    std::string description;
    std::string payload;  // the address of the level itself
    int lastUpdate = 0;
    int endorsments = 0;
    std::shared_ptr<const engine::Texture> m_PreviewTexture;
    bool m_PreviewLoading = false;

    void LoadPreviewImageAsync() {}
};

struct PaginationMeta {
    // Pages count from 1, so the defaults describe a single page.
    int current_page = 1;
    int last_page = 1;
};

struct ItemList {
    std::vector<std::shared_ptr<Item>> data;
    PaginationMeta meta;
};

struct Campaign {
    std::string id;
    std::string title;
    std::string winMessage;
    std::vector<std::shared_ptr<Item>> items;
};

struct LeaderboardRankAndScore {
    int rank = 0;
    int score = 0;
    bool did_break = false;
    FIELDS(LeaderboardRankAndScore)
};

struct LeaderboardSubmitScoreResponse {
    // Either score may be absent without the other, so test each before reading it.
    std::optional<LeaderboardRankAndScore> any;
    std::optional<LeaderboardRankAndScore> unbroken;
};

}  // namespace ResponseData
