#pragma once

#include <limits>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/content/Fields.h"

// Leaderboards as the web service and the content endpoint send them. A score is the budget used, so lower is
// better. Each level has two lists: "any" with all runs, and "unbroken" with those in which nothing broke.
// The parameter `unbreaking` selects the second one.
namespace ResponseData {

inline constexpr int MISSING_SCORE = std::numeric_limits<int>::max();
inline constexpr int MISSING_LAST_SCORE = -MISSING_SCORE;  // what GetLastScore returns for an empty list

// One row of a top list.
struct LeaderboardScoreItem {
    std::string ownerId;
    std::string scoreId;
    std::string displayName;
    int score = 0;
    bool didBreak = false;
    int rank = 0;  // not in the reply; set by the code that shows the row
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

// The player's place in both lists of a level. Each is empty if the player isn't in that list.
struct LeaderboardSubmitScoreResponse {
    std::optional<LeaderboardRankAndScore> any;
    std::optional<LeaderboardRankAndScore> unbroken;
    void Populate(const engine::Json& json);
};
using LeaderboardDownloadOwnRankResponse = LeaderboardSubmitScoreResponse;

// The two top lists of one level, best score first. What is computed from them is in
// rankings/RankArithmetic.cpp, as is the arithmetic of the buckets below.
struct LeaderboardDownloadReponse {
    using ByOwnerId = std::map<std::string, std::shared_ptr<LeaderboardScoreItem>>;

    LeaderboardScoreItems any;
    int anyUniqueRankCounts = 0;
    LeaderboardScoreItems unbroken;
    int unbrokenUniqueRankCounts = 0;
    float m_CachedTime = 0.0f;  // when LeaderboardCaches stored the lists, in unscaled game time
    ByOwnerId anyByOwnerId, unbrokenByOwnerId;

    void Populate(const engine::Json& json);
    const LeaderboardScoreItems& List(bool unbreaking) const { return unbreaking ? unbroken : any; }
    int CountRanks(bool unbreaking) const {
        return unbreaking ? unbrokenUniqueRankCounts : anyUniqueRankCounts;
    }
    // The number of ranks, plus one if `score` would enter the list and its owner isn't in it yet.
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

// A range of ranks and the range of scores that belong to them, both ends included.
struct LeaderboardBucket {
    int m_StartRank = 0;
    int m_EndRank = 0;
    int m_StartScore = 0;
    int m_EndScore = 0;
    void Populate(const engine::Json& json);
    bool IsDifferentFrom(const LeaderboardBucket& other) const;
};

// Both lists of a level, each with one bucket for every percent of the players, best first. An entry is empty
// where the service sends no bucket.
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

// The buckets of all weekly challenges. Populate stores them in LeaderboardBuckets instead of in this record.
struct LeaderboardBucketsCollated {
    void Populate(const engine::Json& json);
};

}  // namespace ResponseData
