#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/core/Files.h"
#include "online/client/LeaderboardRecords.h"

// The fields that are sent with a score.
struct LeaderboardsUploadBody {
    int m_Value = 0;  // the score
    std::string m_Platform;
    engine::Bytes m_SaveFile;  // the bridge, zipped
};

// The leaderboards: the cheapest bridges of all players. A score is what a bridge cost, so lower is better.
// Each level has two lists: "any" for every run that passed, and "unbroken" for those in which nothing broke.
class LeaderBoards {
  public:
    using BestScore = std::optional<ResponseData::LeaderboardRankAndScore>;
    // The player's best scores by level id. If a key is missing, nothing is known yet; if its entry is empty,
    // the player has no score in that level.
    using Scores = std::map<std::string, BestScore>;
    // In both callbacks, the response is null if the request failed.
    using OnUploaded =
        std::function<void(const std::string& levelId, const ResponseData::LeaderboardSubmitScoreResponse*)>;
    using OnOwnRank = std::function<void(const std::string& levelId,
                                         const ResponseData::LeaderboardDownloadOwnRankResponse*)>;

    static constexpr int TOP_LIST_SIZE = 1000;

    static inline Scores m_CachedBestScores;
    static inline Scores m_CachedBestUnbrokenScores;

    // Sends the next request of each kind (upload, top lists, own rank), unless one of that kind is in
    // flight.
    static void UpdateManual();

    static bool CurrentLevelAllowsLeaderboards() { return false; }  // this edition has no leaderboards
    static bool CurrentLevelAllowsUploadToLeaderboards();

    // Requests to the web service, in LeaderBoardsRequests.cpp, as is UpdateManual.
    static void UploadScoreAsync(LeaderboardsUploadBody body, const std::string& levelId, bool didBreak,
                                 OnUploaded callback);
    static void DownloadLeaderboard(const std::string& levelId);  // stored in LeaderboardCaches
    static void DownloadOwnRank(const std::string& levelId, OnOwnRank callback);
    // No supported platform has a list of friends.
    static void DownloadFriendsAsync(const std::string& /*levelId*/) {}
    static bool IsDownloading(const std::string& levelId);
    static bool HasFailedToDownload(
        const std::string& levelId);  // the last time; false if there is no list yet
    static bool IsDownloading();

    static bool LeaderboardCacheIsEmpty(const std::string& levelId);
    static bool ScoreInTop1000(int score, const std::string& levelId, bool unbreaking);
    static void CacheFriendsResults(const std::string& levelId, bool unbreaking,
                                    const ResponseData::LeaderboardFriendsDownloadReponse& response);

    static BestScore GetBestScoreFromCache(const std::string& levelId);
    static BestScore GetBestUnbrokenScoreFromCache(const std::string& levelId);
    // The better of the stored best score and the player's row in the level's top list, which may come from
    // another device.
    static BestScore GetCachedPersonalBest(const std::string& levelId, bool unbreaking);
    // Whether LeaderboardSlots can add the player's own best score to the published list.
    static bool HasACachedScoreThatCanBeInjected(const std::string& levelId, bool unbreakingOnly);
    static bool PlayerKnownToNotBeOnLeaderboard(const std::string& levelId);
    static bool ScoreBetterThanCachedBestScore(const std::string& levelId, int score);
    static bool ScoreBetterThanCachedBestUnbrokenScore(const std::string& levelId, int score);

    // Both save the profile. CacheSubmitScoreResponse replaces only a worse score; CacheOwnRankResponse
    // always replaces what is stored, because the service knows the player's scores from all devices.
    static void CacheSubmitScoreResponse(const std::string& levelId,
                                         const ResponseData::LeaderboardSubmitScoreResponse& response);
    static void CacheOwnRankResponse(const std::string& levelId,
                                     ResponseData::LeaderboardDownloadOwnRankResponse& response);
};
