#pragma once

#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/Fields.h"

// What the service and the content endpoint say of leaderboards. A score is the budget used, so lower is
// better. Each level has two lists: all runs, and with `unbreaking` those in which nothing broke.
namespace ResponseData {

inline constexpr int MISSING_SCORE = std::numeric_limits<int>::max();
inline constexpr int MISSING_LAST_SCORE = -MISSING_SCORE;

struct LeaderboardScoreItem {
    std::string ownerId;
    std::string scoreId;
    std::string displayName;
    int score = 0;
    bool didBreak = false;
    int rank = 0;  // set by who shows the row
    void Populate(const engine::Json& json);
};
using LeaderboardScoreItems = std::vector<std::shared_ptr<LeaderboardScoreItem>>;

struct LeaderboardRankAndScore {
    int rank = 0;
    int score = 0;
    bool did_break = false;
    void Populate(const engine::Json& json);
    FIELDS(LeaderboardRankAndScore)
};

struct LeaderboardSubmitScoreResponse {
    std::optional<LeaderboardRankAndScore> any;
    std::optional<LeaderboardRankAndScore> unbroken;
    void Populate(const engine::Json& json);
};
using LeaderboardDownloadOwnRankResponse = LeaderboardSubmitScoreResponse;

// A level's top lists, best first.
struct LeaderboardDownloadReponse {
    using ByOwnerId = std::map<std::string, std::shared_ptr<LeaderboardScoreItem>>;

    LeaderboardScoreItems any;
    int anyUniqueRankCounts = 0;
    LeaderboardScoreItems unbroken;
    int unbrokenUniqueRankCounts = 0;
    float m_CachedTime = 0.0f;
    ByOwnerId anyByOwnerId, unbrokenByOwnerId;

    void Populate(const engine::Json& json);
    const LeaderboardScoreItems& List(bool unbreaking) const { return unbreaking ? unbroken : any; }
    int CountRanks(bool unbreaking) const {
        return unbreaking ? unbrokenUniqueRankCounts : anyUniqueRankCounts;
    }
    // One more for a score that would enter the list, of an owner who isn't in it yet.
    int CountRanksWith(int score, const std::string& ownerId, bool unbreaking) const;
    int GetLastScore(bool unbreaking) const;
    bool ScoreInTop1000(int score, bool unbreaking) const;
    int GetScoreForOwnerId(const std::string& ownerId, bool unbreaking) const;
    int GetRankForScore(int score, bool unbreaking) const;
    int GetPercentileForRank(int rank, int score, const std::string& ownerId, bool unbreaking) const;
};

struct LeaderboardFriendsDownloadReponse {
    LeaderboardScoreItems friends;
    float m_CachedTime = 0.0f;
    void Populate(const engine::Json& json);
};

// These ranks hold these scores, both ends included.
struct LeaderboardBucket {
    int m_StartRank = 0;
    int m_EndRank = 0;
    int m_StartScore = 0;
    int m_EndScore = 0;
    void Populate(const engine::Json& json);
    bool IsDifferentFrom(const LeaderboardBucket& other) const;
};

// One bucket for each percent of the players. An entry may be empty, and so are those past a list's end.
struct LeaderboardBucketsForLevel {
    using Buckets = std::vector<std::optional<LeaderboardBucket>>;

    Buckets m_Any, m_Unbroken;
    int m_FirstStartScorePastRank1000Any = MISSING_SCORE;
    int m_FirstStartScorePastRank1000Unbroken = MISSING_SCORE;

    void Populate(const engine::Json& json);
    int GetInterpolatedRank(int score, bool unbreaking) const;
    int GetPercentile(int score, bool unbreaking) const;
    int GetFirstScorePastRank1000(bool unbreaking) const;
    void ComputeFirstStartScoresPastRank1000();
};

// The buckets of all weekly challenges. It keeps nothing: they go straight into their cache.
struct LeaderboardBucketsCollated {
    void Populate(const engine::Json& json);
};

}  // namespace ResponseData
