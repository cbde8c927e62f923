/*
 * Checks how ranks and percentiles come out of downloaded lists and buckets, and how scores and
 * lists travel to and from the service. The RankArithmetic tests fill records by hand or from
 * reply text and question them directly. The Leaderboards tests queue a reply in a WebService,
 * start an upload or a download, let the requests run, and then look at the caches, the log and
 * the lines that were sent. A lower score is the better one throughout.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <climits>

#include "engine/core/Log.h"
#include "foundation/ByteSerializer.h"
#include "online/client/ReplyReaders.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/LeaderboardCaches.h"
#include "progress/Profile.h"
#include "tests/online/service/RankingRoutes.h"

namespace {

using namespace ResponseData;

// Goes through the readers for the service's replies, so a part that the text leaves out stays
// empty in the record.
template <class Record>
Record RecordOf(std::string_view text) {
    return Read<Record>(ParseReply(text));
}

// The percentile is the rank divided by the number of ranks, which is 3. A player who isn't in the list yet
// adds a rank if his score is good enough for the list.
TEST(RankArithmetic, TiesShareAPlaceAndANewScoreAddsARank) {
    auto lists =
        RecordOf<LeaderboardDownloadReponse>(R"({"any": {"metadata": {"uniqueRanksCount": 3}, "top1000": [
        {"value": 100, "owner": {"id": "a"}}, {"value": 200}, {"value": 200}, {"value": 300}]}})");
    // The rank is the place of the first entry that isn't better, counted over entries and not
    // over distinct scores: both 200s share place 2, and 250 comes before the 300 in place 4. 400
    // is past the end and still gets 4, not 5.
    for (const auto& [score, rank] : {std::pair(50, 1), {200, 2}, {250, 4}, {400, 4}})
        EXPECT_EQ(lists.GetRankForScore(score, false), rank) << score;
    // A tie with the last entry is still in the list.
    EXPECT_TRUE(lists.ScoreInTop1000(300, false));
    EXPECT_FALSE(lists.ScoreInTop1000(301, false));
    // The result is rounded up: 2 of 3 is 66.7 and gives 67, 4 of 3 is 133.3 and gives 134. The
    // new player with 200 makes it 2 of 4, but with 400 he is outside the list and the count stays
    // 3.
    EXPECT_EQ(lists.GetPercentileForRank(2, 200, "new", false), 50);
    EXPECT_EQ(lists.GetPercentileForRank(2, 200, "a", false), 67);
    EXPECT_EQ(lists.GetPercentileForRank(4, 400, "new", false), 134);
    // Even a count that is no use as a divisor has to give a number: 1 for a count of zero, 0 for
    // a negative one.
    for (const auto& [count, percentile] : {std::pair(0, 1), {-5, 0}}) {
        lists.anyUniqueRankCounts = count;
        EXPECT_EQ(lists.GetPercentileForRank(2, 200, "a", false), percentile);
    }

    // The reply had no list for unbroken bridges. An empty list has room for any score, at rank 1,
    // although 999 is worse than its last score of -INT_MAX. An owner without a score gets
    // INT_MAX, the worst one.
    EXPECT_EQ(lists.GetLastScore(true), -INT_MAX);
    EXPECT_EQ(lists.GetScoreForOwnerId("a", true), INT_MAX);
    EXPECT_TRUE(lists.ScoreInTop1000(999, true));
    EXPECT_EQ(lists.GetRankForScore(999, true), 1);
}

TEST(RankArithmetic, BucketsEstimateRankAndPercentile) {
    // A bucket has its first and last rank, and its first and last score.
    LeaderboardBucketsForLevel level{.m_Any = {{{1, 1000, 450, 450}}, {}, {{1001, 2000, 500, 700}}, {}},
                                     .m_Unbroken = {}};
    // The lists were filled by hand, so this has to run before GetFirstScorePastRank1000 is asked
    // below.
    level.ComputeFirstStartScoresPastRank1000();
    // The rank is interpolated within the bucket: 600 is halfway from 500 to 700, which gives 1001
    // + 0.5 * 999 = 1500.5, and the half goes to the even 1500. The bucket from 450 to 450 has no
    // width and gives its first rank. The percentile is the number of the slot, empty ones
    // included, hence 3 and not 2. A score outside the buckets, on either side, gets the last rank
    // plus one.
    for (const auto [score, rank, percentile] :
         {std::array{450, 1, 1}, {500, 1001, 3}, {600, 1500, 3}, {701, 2001, 100}, {10, 2001, 100}}) {
        EXPECT_EQ(level.GetInterpolatedRank(score, false), rank) << score;
        EXPECT_EQ(level.GetPercentile(score, false), percentile) << score;
    }
    EXPECT_EQ(level.GetFirstScorePastRank1000(false), 500);
    EXPECT_EQ(level.GetFirstScorePastRank1000(true), INT_MAX);
    EXPECT_EQ(level.GetInterpolatedRank(600, true), 1);

    // The widest possible bucket. The distance between its ends doesn't fit into an int, and
    // neither does its last rank plus one, so INT_MAX has to stay INT_MAX.
    level.m_Unbroken = {{{INT_MIN, INT_MAX, INT_MIN, INT_MAX - 1}}};
    EXPECT_EQ(level.GetInterpolatedRank(INT_MAX - 1, true), INT_MAX);
    EXPECT_EQ(level.GetInterpolatedRank(INT_MAX, true), INT_MAX);
    // The last score of a bucket doesn't count as a difference, the first one does.
    EXPECT_FALSE(level.m_Any[0]->IsDifferentFrom({1, 1000, 450, 999}));
    EXPECT_TRUE(level.m_Any[0]->IsDifferentFrom({1, 1000, 449, 450}));
}

TEST(RankArithmetic, ThePlayerStandsOnceAmongFriends) {
    // The own entry comes apart from the scores. "a" is already among them, so the list keeps one
    // entry, while "me" is added as the second.
    for (const auto& [own, count] : {std::pair("a", 1u), {"me", 2u}}) {
        const auto list = RecordOf<LeaderboardFriendsDownloadReponse>(
            R"({"scores": [{"owner": {"id": "a"}}], "rank": {"owner": {"id": ")" + std::string(own) +
            "\"}}}");
        LeaderBoards::CacheFriendsResults("level", true, list);
        EXPECT_EQ(LeaderboardCaches::GetCachedFriends("level", true)->friends.size(), count);
        // The lists for broken and unbroken bridges are cached apart, so filling one must not make
        // the other appear.
        EXPECT_FALSE(LeaderboardCaches::GetCachedFriends("level", false));
    }
}

class Leaderboards : public testing::Test {
  protected:
    using Lines = std::vector<std::string>;

    // UpdateManual starts what is waiting and Settle lets the answers arrive. Four rounds are
    // enough for the longest queue here, the four uploads that go out in turn.
    void Pump() {
        for (int i = 0; i < 4; i++) {
            LeaderBoards::UpdateManual();
            service.Settle();
        }
    }
    // Taking the log empties it, so the count covers the time since the last call. Warnings with
    // another start are lost as well, and a second call can't find them.
    static int TakeWarnings(std::string_view start) {
        return static_cast<int>(std::ranges::count_if(engine::TakeLog(), [&](const engine::LogLine& line) {
            return line.level == engine::LogLevel::Warning && line.text.starts_with(start);
        }));
    }
    // The best scores that are stored, of any bridge and of an unbroken one: "500!, 700". "!" says that the
    // bridge broke, "-" that there is no score, and "?" that the game doesn't know.
    static std::string StoredBests(const std::string& levelId) {
        const auto text = [&](const LeaderBoards::Scores& scores) -> std::string {
            // A missing key and an empty value differ: the first means that the service hasn't
            // told yet, the second that it told of no score.
            if (!scores.contains(levelId)) return "?";
            const LeaderBoards::BestScore& best = scores.at(levelId);
            return best ? std::to_string(best->score) + (best->did_break ? "!" : "") : "-";
        };
        return text(LeaderBoards::m_CachedBestScores) + ", " + text(LeaderBoards::m_CachedBestUnbrokenScores);
    }

    // Must be declared before routes, which is initialized from it.
    WebService service;
    RankingRoutes& routes = service.GetRoutes<RankingRoutes>();
};

TEST_F(Leaderboards, TheBucketFileIsReadAsFarAsItIsWhole) {
    // The id of a level, and its 100 buckets: one of four numbers, and 99 empty ones.
    engine::Bytes whole = {'A', 'B', 'C', 'D', 'E'};
    // The one filled bucket has the ranks 1 to 10 and the scores 100 to 200. An empty bucket takes
    // a single -1, so the file has 5 + 16 + 99 * 4 = 417 bytes.
    for (const int number : {1, 10, 100, 200}) ByteSerializer::SerializeInt(whole, number);
    for (int slot = 1; slot < 100; slot++) ByteSerializer::SerializeInt(whole, -1);
    const std::string file = WebService::Reply::Of(whole).body;
    // Downloads the given bytes as the bucket file and returns the number of warnings about it,
    // which is 1 for a damaged file and 0 for a whole one.
    const auto download = [&](const std::string& bytes) {
        service.AnswerNext("collated.bin", {200, bytes});
        LeaderboardBuckets::DownloadAsync();
        EXPECT_TRUE(LeaderboardBuckets::IsDownloading());
        service.Settle();
        EXPECT_FALSE(LeaderboardBuckets::IsDownloading());
        return TakeWarnings("Download leaderboard buckets failed");
    };
    // Files that end in the middle of an id or a list. What comes before that is still read.
    for (const size_t length : {1, 4, 7, 13, 416, 419, 421}) {
        // 1 and 4 end within the first id, 7 within a number, 13 between two numbers of a bucket,
        // and 416 is one byte short of the list. 419 and 421 hold two and four letters of the next
        // id.
        EXPECT_EQ(download((file + "FGHIJ").substr(0, length)), 1) << length;
        EXPECT_FALSE(LeaderboardBuckets::Downloaded());
    }
    // The level was complete in the last two files, so it is cached although they failed. 150 is
    // halfway through the bucket: 1 + 0.5 * 9 = 5.5, rounded to the even 6.
    const auto* level = LeaderboardBuckets::GetCached("ABCDE");
    EXPECT_EQ(level->GetInterpolatedRank(150, false), 6);
    EXPECT_EQ(level->GetPercentile(150, false), 1);
    EXPECT_EQ(level->GetInterpolatedRank(300, false), 11);

    EXPECT_EQ(download(file), 0);
    EXPECT_TRUE(LeaderboardBuckets::Downloaded());
    // The id that was cut off after four letters has left nothing behind.
    EXPECT_TRUE(LeaderboardBuckets::CacheIsEmpty("FGHIJ"));
    // A file may end right after an id. That level is then known but has no buckets, and any score
    // has rank 1.
    EXPECT_EQ(download(file + "FGHIJ"), 0);
    EXPECT_EQ(LeaderboardBuckets::GetCached("FGHIJ")->GetInterpolatedRank(150, false), 1);
    // The later record of a level replaces the first. Here all buckets of its first list are empty, and its
    // second list is the one from above.
    EXPECT_EQ(download(file + "KLMNO" + "ABCDE" + std::string(400, '\xFF') + file.substr(5)), 0);
    // The pointer is still the one from the first GetCached, so this relies on the cached level
    // being refilled in place. The 400 bytes of 0xFF are 100 times -1, the mark of an empty
    // bucket.
    EXPECT_EQ(level->GetInterpolatedRank(150, false), 1);
    EXPECT_EQ(level->GetInterpolatedRank(150, true), 6);
    EXPECT_FALSE(LeaderboardBuckets::CacheIsEmpty("KLMNO"));
    EXPECT_FALSE(service.Last("collated.bin").authorization);
}

TEST_F(Leaderboards, ScoresGoOutInTurnAndOnlyBetterOnesAreKept) {
    service.SignIn("Ada");
    // Drops the requests of the sign-in, so that the check for silence below sees just the
    // uploads.
    service.TakeLines();
    Lines heard;
    const auto upload = [&](const std::string& levelId, int score, bool didBreak) {
        // The callback notes the stored scores at the moment it is called, which shows the state
        // after each upload and not just the last one. A null response means failure.
        LeaderBoards::UploadScoreAsync({score, "", {1, 2, 3}}, levelId, didBreak,
                                       [&](const std::string& id, const auto* response) {
                                           heard.push_back(response ? StoredBests(id) : "failed");
                                       });
    };
    // Meets the first upload. Its 100 would be the best score of all, so the "500!" that follows
    // shows that a failed upload isn't stored.
    service.AnswerNext("score/create", {500});
    upload("mPost", 100, false);
    upload("mPost", 500, true);
    upload("mPost", 700, false);
    upload("WC.c7", 900, false);
    // Nothing is sent before LeaderBoards::UpdateManual, which Pump calls.
    service.Settle();
    EXPECT_EQ(service.TakeLines(), Lines{});
    Pump();
    // 700 is worse than 500 but is the first unbroken score, so just the second value changes. An
    // unbroken 900 on a new level sets both.
    EXPECT_EQ(heard, (Lines{"failed", "500!, ?", "500!, 700", "900, 900"}));
    EXPECT_EQ(service.Count("POST /v1/score/create/in/leaderboard/mPost/broken/v3?physics_engine_version=1"),
              1);
    // The "WC." of a weekly challenge's id doesn't go into the path, but chooses another route.
    const auto& sent =
        service.Last("POST /v1/score/create/in/weekly_challenge/c7/unbroken?physics_engine_version=1");
    const WebService::File& file = sent.files.at("savefile");
    // The platform is sent as an empty field. If it were left out, a "?" would follow the 900.
    EXPECT_EQ(
        sent.Field("value") + sent.Field("platform", "?") + " " + file.filename + " " + file.contentType,
        "900 file.zip zip");
    EXPECT_EQ(file.bytes, (engine::Bytes{1, 2, 3}));
    // An equal score isn't better, one point less is.
    EXPECT_FALSE(LeaderBoards::ScoreBetterThanCachedBestScore("mPost", 500));
    EXPECT_TRUE(LeaderBoards::ScoreBetterThanCachedBestUnbrokenScore("mPost", 699));
}

TEST_F(Leaderboards, WhatTheServiceSaysOfOwnRanksHoldsAndIsSaved) {
    service.SignIn("Ada");
    LeaderBoards::m_CachedBestScores["mPost"] = {1, 50, false};
    // What the service answers, and the best scores that are stored afterwards.
    const std::pair<WebService::Reply, const char*> cases[] = {
        {{500}, "50, ?"},
        {{200, ""}, "50, ?"},
        {{200, "<html>Sign in to this network</html>"}, "50, ?"},
        {{200, R"({"unbroken": {"value": 9}})"}, "50, ?"},
        {{200, R"({"any": [7]})"}, "50, ?"},
        {{200, R"({"any": {"value": 70}, "unbroken": {"value": 80}})"}, "70!, 80"},
        {{200, R"({"any": {"value": 80}, "unbroken": {"value": 80}})"}, "80, 80"},
        {{200, R"({"any": {"value": 90}})"}, "90!, -"},
        {{200, "{}"}, "-, -"},
    };
    for (const auto& [reply, stored] : cases) {
        service.AnswerNext("GET /v1/leaderboard/mPost/read/own/ranks", reply);
        // Stays empty if the callback isn't called, so the check also demands a call after a
        // failure.
        std::string heard;
        LeaderBoards::DownloadOwnRank("mPost",
                                      [&](const std::string& id, const auto*) { heard = StoredBests(id); });
        Pump();
        EXPECT_EQ(heard, stored) << reply.body;
    }
    // With the memory cleared, the answers below have to come from the saved progress. The last
    // reply, "{}", is remembered as having no score, whereas "1bred" was never asked about.
    LeaderBoards::m_CachedBestScores.clear();
    ASSERT_TRUE(Profile::LoadLeaderboardsProgress());
    EXPECT_TRUE(LeaderBoards::PlayerKnownToNotBeOnLeaderboard("mPost"));
    EXPECT_FALSE(LeaderBoards::PlayerKnownToNotBeOnLeaderboard("1bred"));
    EXPECT_TRUE(LeaderBoards::ScoreBetterThanCachedBestScore("mPost", INT_MAX));
}

TEST_F(Leaderboards, TopListsAreFetchedOnceAndStandInForAnUnknownBest) {
    const auto& ada = service.SignIn("Ada");
    service.TakeLines();
    routes.AddScore("mPost", {ada.id, ada.name, 400, true});
    // The second request for "mPost" comes while the first is pending and must not lead to a
    // second download.
    for (const char* levelId : {"mPost", "../x?y", "mPost"}) LeaderBoards::DownloadLeaderboard(levelId);
    LeaderBoards::UpdateManual();
    EXPECT_TRUE(LeaderBoards::IsDownloading("mPost"));
    Pump();
    // The id is escaped, so its slash and question mark can't change the path or start a query.
    EXPECT_EQ(service.TakeLines(), (Lines{"GET /content/manifests/leaderboards/scores/mPost.json",
                                          "GET /content/manifests/leaderboards/scores/..%2Fx%3Fy.json"}));
    EXPECT_FALSE(service.Last("mPost.json").authorization);
    EXPECT_EQ(TakeWarnings("Download leaderboard cache failed: "), 1);
    EXPECT_FALSE(LeaderBoards::IsDownloading());
    EXPECT_TRUE(LeaderBoards::LeaderboardCacheIsEmpty("../x?y"));

    EXPECT_TRUE(LeaderBoards::ScoreInTop1000(400, "mPost", false));
    // 1 would beat the 400, so this shows that the 400 doesn't count for unbroken bridges.
    EXPECT_FALSE(LeaderBoards::ScoreInTop1000(1, "mPost", true));
    // No best score is stored for the level yet, so the player's own entry in the top list is
    // used.
    EXPECT_EQ(LeaderBoards::GetCachedPersonalBest("mPost", false)->score, 400);
    EXPECT_FALSE(LeaderBoards::HasACachedScoreThatCanBeInjected("mPost", true));
    for (const int stored : {450, 350}) {  // the better one counts, whatever its bridge
        LeaderBoards::m_CachedBestScores["mPost"] = {0, stored, false};
        EXPECT_EQ(LeaderBoards::GetCachedPersonalBest("mPost", false)->score, std::min(stored, 400));
    }

    // A reply that breaks off in the middle. The level is fetched again although it is cached, and
    // the failure must leave the earlier list with its one entry.
    service.AnswerNext("mPost.json", {200, R"({"any": {"top1000": [{"val)"});
    LeaderBoards::DownloadLeaderboard("mPost");
    Pump();
    EXPECT_EQ(TakeWarnings("Download leaderboard cache failed: "), 1);
    EXPECT_EQ(LeaderboardCaches::GetCached("mPost")->any.size(), 1u);
}

}  // namespace
