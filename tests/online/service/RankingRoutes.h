#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "tests/online/service/WebService.h"

// Leaderboards and weekly challenges: takes scores, tells players their ranks, and publishes the manifests
// from what it holds at that moment. A challenge's leaderboard is named as the game names it, "WC.c7".
class RankingRoutes {
  public:
    struct Score {
        std::string ownerId, name;
        int value = 0;
        bool didBreak = false;
    };

    explicit RankingRoutes(WebService& service);

    void AddScore(const std::string& levelId, Score score) { m_Scores[levelId].push_back(std::move(score)); }
    // Strangers, the first with this score. Each `tie` of them share one, and every third bridge broke.
    void AddCrowd(const std::string& levelId, int count, int firstScore, int step, int tie = 1);
    void AddChallenge(int week, engine::Bytes payload, engine::Bytes preview);  // its id is "c" and the week
    std::optional<int> BestOf(const std::string& levelId, const std::string& ownerId) const;

  private:
    std::vector<Score> Ranked(const std::string& levelId, bool unbroken) const;  // each player's best
    engine::Json TopLists(const std::string& levelId) const;
    engine::Json OwnRanks(const std::string& levelId, const std::string& ownerId) const;
    engine::Bytes CampaignBuckets() const;
    engine::Json ChallengeBuckets() const;

    WebService& m_Service;
    std::map<std::string, std::vector<Score>> m_Scores;
    engine::Json m_Challenges = engine::Json::NewArray();
};
