#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "tests/online/service/WebService.h"

// The part of WebService for leaderboards and weekly challenges: it takes scores, tells players their ranks,
// and publishes lists of what it has at that moment. A challenge's leaderboard has the name that the game
// gives it, such as "WC.c7".
class RankingRoutes {
  public:
    struct Score {
        std::string ownerId, name;
        int value = 0;
        bool didBreak = false;
    };

    explicit RankingRoutes(WebService& service);

    void AddScore(const std::string& levelId, Score score) { m_Scores[levelId].push_back(std::move(score)); }
    // Adds strangers. The first has this score, and the next ones have `step` more each. If `tie` is set, so
    // many of them share a score. Every third bridge broke.
    void AddCrowd(const std::string& levelId, int count, int firstScore, int step, int tie = 1);
    void AddChallenge(int week, engine::Bytes payload, engine::Bytes preview);  // its id is "c7" in week 7
    std::optional<int> BestOf(const std::string& levelId, const std::string& ownerId) const;

  private:
    // The best score of each player, the lowest first.
    std::vector<Score> Ranked(const std::string& levelId, bool unbroken) const;
    engine::Json TopLists(const std::string& levelId) const;
    engine::Json OwnRanks(const std::string& levelId, const std::string& ownerId) const;
    engine::Bytes CampaignBuckets() const;
    engine::Json ChallengeBuckets() const;

    WebService& m_Service;
    std::map<std::string, std::vector<Score>> m_Scores;
    engine::Json m_Challenges = engine::Json::NewArray();
};
