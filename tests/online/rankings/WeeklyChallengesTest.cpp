/*
 * Checks the calendar of the weekly challenges and the list of them that is downloaded. The
 * calendar tests set a date with SetDate and read the week number or the countdown. The others run
 * the downloads against a WebService, where the date decides which challenge is live and when the
 * list is fetched again.
 */
#include "online/rankings/WeeklyChallenges.h"

#include <gtest/gtest.h>

#include "online/client/ResponseData.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "tests/online/rankings/FixedDate.h"
#include "tests/online/service/RankingRoutes.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"

namespace {

using namespace std::chrono_literals;

// The first challenge began on Monday, 31 August 2020. Earlier days count as its week.
TEST(WeeklyCalendar, LateDecemberIsNeverTheFirstWeek) {
    // The count goes on over the turn of the year: 1 January 2021 is 123 days after the start,
    // which is 17 whole weeks, so it lies in week 18. The last two days are neighbours, yet the
    // number goes up with the new year.
    const std::pair<std::chrono::year_month_day, int> cases[] = {
        {2019y / 12 / 31, 1}, {2020y / 3 / 1, 1},     {2020y / 8 / 31, 1},    {2020y / 9 / 6, 1},
        {2020y / 9 / 7, 2},   {2021y / 1 / 1, 18},    {2021y / 1 / 4, 19},    {2022y / 1 / 2, 70},
        {2022y / 1 / 3, 71},  {2024y / 12 / 29, 226}, {2024y / 12 / 31, 227}, {2025y / 1 / 1, 228},
    };
    for (const auto& [day, week] : cases) {
        // The last minute of the day must still belong to that day's week.
        SetDate(day, 23h + 59min);
        EXPECT_EQ(WeeklyChallengesCalendar::GetWeekRelativeToBaseline(), week);
    }
}

TEST(WeeklyCalendar, TheCountdownRunsToMondayMorning) {
    // A week has 168 hours, so 58 hours after its start 110 are left, or 4 days and 14 hours.
    // Leading units that are zero are dropped, and seconds appear just in the last minute.
    const std::pair<std::chrono::seconds, const char*> sinceMonday[] = {
        {0s, "7d 0h 0m"},   {58h, "4d 14h 0m"},          {166h, "2h 0m"},
        {167h + 1s, "59m"}, {167h + 59min + 30s, "30s"},
    };
    for (const auto& [time, text] : sinceMonday) {
        SetDate(2021y / 1 / 11, time);
        EXPECT_EQ(Panel_WeeklyChallenges::GetCoutdownText(), text);
    }
}

TEST(WeeklyChallenges, TheListOnlyGrowsAndIsFetchedAgainLateOnSunday) {
    WebService service;
    auto& routes = service.GetRoutes<RankingRoutes>();
    // Moves the clock, runs one update and returns how many requests it caused. TakeLines empties
    // the list, so earlier ones don't count again.
    const auto downloadsAt = [&](std::chrono::year_month_day day, std::chrono::seconds time) {
        SetDate(day, time);
        WeeklyChallenges::UpdateManual();
        service.Settle();
        return service.TakeLines().size();
    };
    // The 7 isn't a challenge and is skipped without spoiling the rest. "c" is dropped because "b"
    // already has week 2.
    service.AnswerNext(
        "weeklyChallenges.json",
        {200, R"([{"id": "a", "week": 1}, {"id": "b", "week": 2}, 7, {"id": "c", "week": 2}])"});
    SetDate(2020y / 9 / 6, 23h + 50min);
    WeeklyChallenges::Init();
    EXPECT_EQ(downloadsAt(2020y / 9 / 6, 23h + 55min), 1u);
    EXPECT_EQ(WeeklyChallenges::GetAllWeeklyChallenges().size(), 2u);
    EXPECT_EQ(WeeklyChallenges::GetNewestWeeklyChallenge()->id, "WC.b");
    // 6 September is the last day of week 1, so the challenge of week 2 is known but not live yet.
    EXPECT_TRUE(WeeklyChallenges::IsALiveWeeklyChallenge("WC.a"));
    EXPECT_FALSE(WeeklyChallenges::IsALiveWeeklyChallenge("WC.b"));

    // The service now offers another challenge for week 2 and a new one for week 3.
    for (const int week : {2, 3}) routes.AddChallenge(week, {}, {});
    // The next challenge begins on Monday. From 23:46 on Sunday the list is fetched again, once.
    EXPECT_EQ(downloadsAt(2020y / 9 / 12, 23h + 50min), 0u);
    EXPECT_EQ(downloadsAt(2020y / 9 / 13, 23h + 45min), 0u);
    EXPECT_EQ(downloadsAt(2020y / 9 / 13, 23h + 46min), 1u);
    EXPECT_EQ(downloadsAt(2020y / 9 / 13, 23h + 50min), 0u);
    // Week 3 was added, but the known challenge of week 2 kept its place, and it is the live one
    // until Sunday ends.
    EXPECT_EQ(WeeklyChallenges::GetNewestWeeklyChallenge()->id, "WC.c3");
    EXPECT_EQ(WeeklyChallenges::GetLiveWeeklyChallenge()->id, "WC.b");
}

TEST(WeeklyChallenges, OddManifestsHarmNothing) {
    WebService service;
    service.GetRoutes<RankingRoutes>().AddCrowd("WC.c7", 10, 100, 10);
    for (const WebService::Reply& reply : WebService::Garbage()) {
        // The same reply serves four requests, one for each of the downloads below. The counts
        // have to match, or a reply would be left over for the next round.
        service.AnswerNext("manifests", reply, 4);
        WeeklyChallenges::DownloadWeeklyChallenges();
        LeaderboardBuckets::DownloadAsync();
        LeaderboardBuckets::DownloadWeeklyChallengesBucketsAsync();
        LeaderBoards::DownloadLeaderboard("mPost");
        LeaderBoards::UpdateManual();
        service.Settle();
        // A download must end even if its reply can't be read, otherwise it would count as running
        // for good.
        EXPECT_FALSE(LeaderboardBuckets::IsDownloading());
        EXPECT_FALSE(LeaderBoards::IsDownloading());
    }
    // No reply is queued now, so the routes answer, and the garbage before must not get in the
    // way. 130 is fourth, after 100, 110 and 120.
    LeaderboardBuckets::DownloadWeeklyChallengesBucketsAsync();
    service.Settle();
    EXPECT_EQ(LeaderboardBuckets::GetCached("WC.c7")->GetInterpolatedRank(130, false), 4);
}

}  // namespace
