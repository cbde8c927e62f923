#pragma once

#include <functional>
#include <map>
#include <string>

#include "engine/core/Files.h"
#include "online/client/ResponseData.h"

struct LeaderboardsUploadBody {
    int m_Score = 0;
    engine::Bytes m_SaveData;  // the bridge, zipped
};

// The cheapest bridges of all players. Nothing is sent or fetched yet.
class LeaderBoards {
  public:
    using Scores = std::map<std::string, ResponseData::LeaderboardRankAndScore>;  // by leaderboard
    using OnUploaded =
        std::function<void(const std::string& levelId, const ResponseData::LeaderboardSubmitScoreResponse*)>;

    static inline Scores m_CachedBestScores;
    static inline Scores m_CachedBestUnbrokenScores;

    static bool CurrentLevelAllowsLeaderboards() { return false; }
    static bool CurrentLevelAllowsUploadToLeaderboards() { return false; }
    static bool ScoreBetterThanCachedBestScore(const std::string& /*levelId*/, int /*score*/) { return true; }
    static bool ScoreBetterThanCachedBestUnbrokenScore(const std::string& /*levelId*/, int /*score*/) {
        return true;
    }
    static void UploadScoreAsync(const LeaderboardsUploadBody&, const std::string& /*levelId*/,
                                 bool /*didBreak*/, const OnUploaded&) {}
};
