#include "tests/ui/online/rankings/LeaderboardRows.h"

#include "engine/platform/Window.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "tests/online/service/WebService.h"
#include "tests/ui/UiScene.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/online/rankings/Panel_LevelCompleteLeaderboard.h"

namespace {

// LeaderboardSlots, which chooses the rows of a leaderboard when not all of them fit.
class LeaderboardRows : public UiScene {
  protected:
    using Score = LeaderboardSlots::Score;
    using Scores = LeaderboardSlots::Scores;

    static Scores Listed(const std::vector<int>& values, int firstRank = 0) {
        Scores scores;
        for (const int value : values) {
            const int rank = firstRank + static_cast<int>(scores.size());
            scores.push_back(
                std::make_shared<Score>(Score{"p" + std::to_string(rank), "s", "Bo", value, false, rank}));
        }
        return scores;
    }
    static Scores Tens(int count) {  // scores of 10, 20, 30...
        std::vector<int> values;
        for (int i = 1; i <= count; i++) values.push_back(10 * i);
        return Listed(values);
    }
    std::string RanksOf(const Scores& scores, bool unbreaking = false) {
        m_Panel.Slots().DestroyAll();
        // At most 13 rows, or 7 of the best scores and then the player's neighbours.
        m_Panel.Slots().AddSlots("level", unbreaking, scores, 13, 7);
        return RanksOn(m_Panel);
    }

    Panel_LevelCompleteLeaderboard& m_Panel = *GameUI::m_Instance->m_LevelComplete->m_LeaderboardPanel;
};

TEST_F(LeaderboardRows, ShowTheBestTheMilestonesAndThePlayer) {
    WebService service;
    const std::string ownId = service.SignIn("Ada").id;
    EXPECT_EQ(RanksOf(Listed({500, 600, 600, 700})), "1 2 2 4");
    LeaderboardBuckets::Level buckets;
    // Ranks and scores of a bucket, each from the first to the last.
    buckets.m_Any = {{{1, 900, 0, 10010}}, {{1234, 1234, 20000, 20000}}};
    LeaderboardBuckets::Cache("level", buckets);

    const struct {
        Scores scores;
        int best;
        const char* ranks;
        // The other players' scores, the player's best one, and the rows to show. The lists from the service
        // end at 1,000 players; beyond that, the buckets tell the rank.
    } cases[] = {
        {{}, 600, "[1]"},
        {Listed({500, 600, 700}), 600, "1 [2] 2 4"},
        {Listed({500, 600}), 900, "1 2 [3]"},
        {Tens(40), 125, "1 2 3 4 5 6 7 8 9 10 11 12 [13]"},
        {Tens(39), 135, "1 2 3 4 5 6 7 8 ... 11 12 13 [14]"},
        {Tens(199), 1025, "1 2 3 4 5 6 7 8 ... 100 101 102 [103]"},
        {Tens(199), 1035, "1 2 3 4 5 6 7 ... 100 101 102 103 [104]"},
        {Tens(1000), 9995, "1 2 3 4 5 6 ... 100 ... 997 998 999 [1,000]"},
        {Tens(1000), 10005, "1 2 3 4 5 6 7 ... 100 ... 1000 [1,001]"},
        {Tens(1000), 20000, "1 2 3 4 5 6 7 ... 100 ... 1000 ... [1,234]"},
    };
    for (const auto& [scores, best, ranks] : cases) {
        LeaderBoards::m_CachedBestScores["level"] = {0, best, false};
        EXPECT_EQ(RanksOf(scores), ranks) << best;
    }

    // The list still has the player's old score, which doesn't count beside the new one.
    const Scores outdated = Listed({500, 600, 700});
    outdated[2]->ownerId = ownId;
    LeaderBoards::m_CachedBestScores["level"] = {0, 550, false};
    EXPECT_EQ(RanksOf(outdated), "1 [2] 3");
    EXPECT_EQ(RanksOf(outdated, true), "1 2 [3]");
    LeaderBoards::m_CachedBestScores["other"] = {0, 20000, false};
    m_Panel.Slots().DestroyAll();
    m_Panel.Slots().AddSlots("other", false, Tens(1001), 13, 7);
    EXPECT_TRUE(RanksOn(m_Panel).ends_with("1000 [1000+]"));
}

TEST_F(LeaderboardRows, RepliesThatChooseTheirPlacesAreSortedAndNobodyOwnsAGap) {
    const Scores top = Listed({100, 200}, 1);
    m_Panel.PopulateLeaderboard(Score(), 50, 20, top, Listed({900}, 9), {top[1], Listed({800}, 8)[0]});
    EXPECT_EQ(RanksOn(m_Panel), "1 2 ... 8 9");
    m_Panel.PopulateLeaderboard({"me", "s", "Me", 300, false, 3}, 50, 20, top, {}, {});
    EXPECT_EQ(RanksOn(m_Panel), "1 2 3");
    EXPECT_EQ(LeaderboardSlots::ClampPlayerRankToValidValue({"me", "s", "Me", 300, false, 0}, top), 3);

    const ResponseData::LeaderboardFriendsDownloadReponse friends{Listed({450, 300, 300})};
    m_Panel.OnDownloadFriendsComplete(&friends);
    EXPECT_EQ(RanksOn(m_Panel), "1 1 2");
    m_Panel.Slots().m_Slots.back()->OnUserID();
    EXPECT_EQ(engine::Window::ClipboardText(), "p0");
}

}  // namespace
