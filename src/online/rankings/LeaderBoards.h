#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/core/Files.h"
#include "online/client/LeaderboardRecords.h"

struct LeaderboardsUploadBody {
    int m_Value = 0;  // the score
    std::string m_Platform;
    engine::Bytes m_SaveFile;  // the bridge, zipped
};

// The cheapest bridges of all players. A score is what a bridge cost, so lower is better. Each level has two
// lists: "any" for every run that passed, and "unbroken" for those in which nothing broke.
class LeaderBoards {
  public:
    using Best = std::optional<ResponseData::LeaderboardRankAndScore>;
    // By level. A missing key means that nothing is known; an empty entry, that the player has no score
    // there.
    using Scores = std::map<std::string, Best>;
    // Both get no response when the request has failed.
    using OnUploaded =
        std::function<void(const std::string& levelId, const ResponseData::LeaderboardSubmitScoreResponse*)>;
    using OnOwnRank = std::function<void(const std::string& levelId,
                                         const ResponseData::LeaderboardDownloadOwnRankResponse*)>;

    static constexpr int TOP_LIST_SIZE = 1000;

    static inline Scores m_CachedBestScores;
    static inline Scores m_CachedBestUnbrokenScores;

    // Sends the first request of each queue, unless it is on its way already.
    static void UpdateManual();

    static bool CurrentLevelAllowsLeaderboards() { return false; }  // this edition offers them nowhere
    static bool CurrentLevelAllowsUploadToLeaderboards();

    static void UploadScoreAsync(LeaderboardsUploadBody body, const std::string& levelId, bool didBreak,
                                 OnUploaded callback);
    static void DownloadLeaderboard(const std::string& levelId);  // into LeaderboardCaches
    static void DownloadOwnRank(const std::string& levelId, OnOwnRank callback);
    static void DownloadFriendsAsync(const std::string& /*levelId*/) {}  // no platform here has friends
    static bool IsDownloading(const std::string& levelId);
    static bool IsDownloading();

    static bool LeaderboardCacheIsEmpty(const std::string& levelId);
    static bool ScoreInTop1000(int score, const std::string& levelId, bool unbreaking);
    static void CacheFriendsResults(const std::string& levelId, bool unbreaking,
                                    const ResponseData::LeaderboardFriendsDownloadReponse& response);

    static Best GetBestScoreFromCache(const std::string& levelId);
    static Best GetBestUnbrokenScoreFromCache(const std::string& levelId);
    // The better of what is stored and of the player's row in the level's top list, which may come from
    // another device.
    static Best GetCachedPersonalBest(const std::string& levelId, bool unbreaking);
    static bool HasACachedScoreThatCanBeInjected(const std::string& levelId, bool unbreakingOnly);
    static bool PlayerKnownToNotBeOnLeaderboard(const std::string& levelId);
    static bool ScoreBetterThanCachedBestScore(const std::string& levelId, int score);
    static bool ScoreBetterThanCachedBestUnbrokenScore(const std::string& levelId, int score);

    // Both save the profile. A score that was sent replaces a worse one only; what the service says holds.
    static void CacheSubmitScoreResponse(const std::string& levelId,
                                         const ResponseData::LeaderboardSubmitScoreResponse& response);
    static void CacheOwnRankResponse(const std::string& levelId,
                                     ResponseData::LeaderboardDownloadOwnRankResponse& response);
};
