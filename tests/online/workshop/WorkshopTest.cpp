/*
 * Runs the Workshop client against the game's own state and a WebService object that stands in for
 * the back end. Filters become query strings, downloaded pages stay in a cache tied to one filter,
 * answers arrive through callbacks, and stored levels are loaded into the game. Much of the state
 * sits in static members, so each check builds on the calls before it. Requests are answered
 * during Settle, and waiting times pass by running one long frame, so a test has to do both before
 * it looks at a result.
 */
#include "online/workshop/Workshop.h"

#include <gtest/gtest.h>

#include "engine/core/Time.h"
#include "engine/platform/Driver.h"
#include "foundation/GameManager.h"
#include "foundation/utils/Utils.h"
#include "level/Sandbox.h"
#include "online/workshop/PersistentWorkshopCampaigns.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/WorkshopBootstrap.h"
#include "online/workshop/WorkshopCaches.h"
#include "online/workshop/WorkshopFilterParameters.h"
#include "online/workshop/WorkshopFollowing.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "tests/game/Game.h"
#include "tests/online/service/ItemRoutes.h"

namespace {

using WorkshopLines = std::vector<std::string>;
using WorkshopClient = GameNotStarted;

// Clear leaves an empty search text, not an absent one, and puts nothing into the query but the
// order and the timeframe. The tests start from this state and change single fields.
WorkshopSearchFilter ClearedFilter() {
    WorkshopSearchFilter filter;
    filter.Clear();
    return filter;
}

// Some settings overrule others: autoplay only beats excluding autoplay, unsolved by anyone beats
// unsolved by me, and the player's own levels beat a given user id. Free text and user ids are
// percent-encoded, so that "a&b" can't start a new parameter.
TEST_F(WorkshopClient, PutsAFilterIntoTheServicesWords) {
    using Filter = WorkshopSearchFilter;
    // The end of the query for a cleared filter. The other parameters come before it, in a fixed
    // order, as whole strings are compared.
    const std::string newest = "&order_by=MOST_RECENT&timeframe=ALL";
    // Changes to a filter, and the query that the game makes of it.
    const std::pair<void (*)(Filter&), std::string> cases[] = {
        {[](Filter&) {}, newest},
        {[](Filter& f) { f.m_SearchText = "a&b"; }, "&query=a%26b" + newest},
        {[](Filter& f) { f.m_AutoPlayOnly = f.m_ExcludeAutoPlay = true; }, "&only_autoplay=1" + newest},
        {[](Filter& f) { f.m_ExcludeAutoPlay = f.m_ExcludeSubscribed = true; },
         "&exclude_autoplay=1&exclude_subscribed=1" + newest},
        {[](Filter& f) { f.m_UnsolvedByAnyone = f.m_UnsolvedByMe = true; }, "&unsolved=1" + newest},
        {[](Filter& f) { f.m_UnsolvedByMe = true, f.m_CreatedBy = WorkshopCreatedBy::FOLLOWING; },
         "&unsolved_by_me=1&only_followed=1" + newest},
        {[](Filter& f) { f.m_UserId = "u 2"; }, "&only_owned_by_user_id=u%202" + newest},
        {[](Filter& f) { f.m_UserId = "u2", f.m_CreatedBy = WorkshopCreatedBy::SELF; },
         "&only_owned_by_me=1" + newest},
        {[](Filter& f) { f.m_SortBy = WorkshopSortBy::MOST_RECENTLY_PLAYED; },
         "&order_by=MOST_RECENT&timeframe=THIS_WEEK"},
    };
    // Each change gets a fresh filter, so that no setting leaks into the next case.
    for (const auto& [change, query] : cases) {
        Filter filter = ClearedFilter();
        change(filter);
        EXPECT_EQ(Workshop::FormatDownloadPageParameters({1, 12, filter}), "?page=1&per_page=12" + query);
    }
    // The last case asks for an order that has no counterpart in the query. It falls back to the
    // most recent levels of this week and logs that once; the other cases log nothing.
    EXPECT_EQ(TakeLogged("Unexpected sort by value: MOST_RECENTLY_PLAYED"), 1);

    Filter filter = ClearedFilter();
    filter.m_Downloaded = true;
    filter.m_SortBy = WorkshopSortBy::MOST_ENDORSED;
    filter.m_Timeframe = WorkshopTimeframe::PAST_MONTH;
    // The win rate belongs to the parameters and not to the filter, so it is set after the filter
    // has been passed in.
    WorkshopFilterParameters parameters(2, 10, filter);
    // Fractions become whole percentages: 0.25 and 0.5 are sent as 25,50.
    parameters.SetWinRateRange({0.25f, 0.5f});
    EXPECT_EQ(Workshop::FormatDownloadPageParameters(parameters),
              "?page=2&per_page=10&only_downloaded=1&win_rate_range=25,50&order_by=MOST_ENDORSED&timeframe="
              "THIS_MONTH");
    // 33.3 percent loses its fraction, and 120 percent is cut to 100.
    parameters.SetWinRateRange({0.333f, 1.2f});
    EXPECT_EQ(std::pair(parameters.m_WinRateMin, parameters.m_WinRateMax), std::pair(33, 100));
}

// The cache holds pages for the filter last given to UpdateFilter. Calls that come with another
// filter neither read nor change them, so a late answer to an old search can't mix with the new
// one.
TEST_F(WorkshopClient, KeepsThePagesOfOneSearch) {
    auto& cache = WorkshopCaches::m_CachedLevelSlots;
    const auto level = std::make_shared<ResponseData::Item>();
    level->id = "a";
    const WorkshopSearchFilter filter = ClearedFilter();
    WorkshopSearchFilter other = filter;
    other.m_SearchText.reset();  // no text is not the empty text

    cache.UpdateFilter(filter);
    cache.AddPage(0, filter, {level, level});
    // The page is there already, so this empty one is ignored. If it replaced the first, the size
    // below would be 0.
    cache.AddPage(0, filter, {});
    cache.AddPage(1, other, {level});
    // The wrong filter, so nothing is removed. The next call takes out one of the two equal
    // entries, which leaves 1.
    cache.Remove(0, other, "a");
    cache.Remove(0, filter, "a");
    EXPECT_EQ(cache.GetPage(0, filter)->size(), 1u);
    EXPECT_FALSE(cache.GetPage(1, filter));
    EXPECT_FALSE(cache.GetPage(0, other));
    EXPECT_FALSE(cache.GetPage(0, std::nullopt));

    // Changing the filter drops the pages, and going back to the first filter doesn't bring them
    // back.
    cache.UpdateFilter(other);
    cache.UpdateFilter(filter);
    EXPECT_FALSE(cache.GetPage(0, filter));
    // Adding far more pages than are kept shows that old ones are released: after page 299 only
    // 295 to 299 remain.
    for (int page = 0; page < 300; page++) cache.AddPage(page, filter, {level});
    // One is `level` itself, the others are in the five pages nearest to the last.
    EXPECT_EQ(level.use_count(), 6);
    EXPECT_TRUE(cache.GetPage(295, filter));
    // Lets a single frame last longer than the 300 s for which a page is kept.
    engine::Time::SetMaxFrameTime(1000.0f);
    engine::Driver::RunFrames(1, 301.0);  // a page is kept for 300 s
    EXPECT_FALSE(cache.GetPage(299, filter));
    // An expired page no longer blocks a new one. A page without levels is still a page, unlike
    // the missing one a line earlier.
    cache.AddPage(299, filter, {});
    EXPECT_TRUE(cache.GetPage(299, filter)->empty());
    cache.AddPage(0, filter, {level});
    WorkshopCaches::ClearAll();
    EXPECT_FALSE(cache.GetPage(0, filter));
}

TEST_F(WorkshopClient, KnowsWhoSignedInAndAnswersEachRequest) {
    WebService service;
    EXPECT_EQ(Workshop::GetLocalPlayerId(), "");
    const WebService::Account& ada = service.SignIn("Ada");
    service.GetRoutes<ItemRoutes>().Add(ada, "Gorge");
    WorkshopLines answers;
    const auto noteCode = [&](long code) { answers.push_back(std::to_string(code)); };
    // The returned callback holds its own copy of the asked id, as it runs after this call has
    // ended. The item may be null and is then noted as "none".
    const auto noteItem = [&](const std::string& asked) {
        return [&, asked](const Workshop::Item& item, long code) {
            answers.push_back(asked + " " + std::to_string(code) + " " + (item ? item->title : "none"));
        };
    };
    // Waits for the answers and empties the list, so that each check sees only what has come since
    // the last one.
    const auto takeAnswers = [&] {
        service.Settle();
        return std::exchange(answers, {});
    };

    EXPECT_TRUE(WorkshopBootstrap::m_Complete);
    EXPECT_TRUE(WorkshopBootstrap::m_Succeeded);
    EXPECT_FALSE(WorkshopBootstrap::m_Failed);
    // Both answers lack a body, so even status 200 counts as a failure. The callback still gets
    // the plain status, and the player stays signed in as before.
    for (const int status : {503, 200}) {
        service.AnswerNext("bootstrap/v3", {status});
        WorkshopBootstrap::DownloadAsync(noteCode);
        EXPECT_EQ(takeAnswers(), WorkshopLines{std::to_string(status)});
        EXPECT_TRUE(WorkshopBootstrap::m_Failed);
        EXPECT_EQ(Workshop::GetLocalPlayerId() + " " + Workshop::GetLocalPlayerDisplayName(),
                  ada.id + " Ada");
    }

    // Valid JSON, but a list where an item is expected: the callback gets code 200 together with a
    // null item.
    service.AnswerNext("item/odd/", {200, "[]"});
    Workshop::ReadItemInternalAsync("i1", noteItem("i1"));
    Workshop::ReadItemAsync("i2", noteItem("i2"));
    Workshop::ReadItemAsync("odd", noteItem("odd"));
    Workshop::DeleteItemAsync("i2", [&](const std::string& failure) { answers.push_back(failure); });
    Workshop::DeleteItemAsync("i2", nullptr);  // the callback may be missing
    Workshop::SubscribeItemAsync("i2", nullptr);
    // This callback has no status code, so the helper is given 0. The item i2 doesn't exist, hence
    // "title 0 none".
    Workshop::SetTitleAsync("i2", "New & old",
                            [&](const Workshop::Item& item) { noteItem("title")(item, 0); });
    EXPECT_EQ(takeAnswers(),
              (WorkshopLines{"i1 200 Gorge", "i2 404 none", "odd 200 none", "Code 404", "title 0 none"}));
    EXPECT_EQ(service.Count("GET /v1/internal/item/i1/read"), 1);
    // The ampersand in the title arrives as text and doesn't split the form into two fields.
    EXPECT_EQ(service.Last("set/title").Field("title"), "New & old");
}

// Endorsing and following first change a local list, and later passes bring the service in line
// with it. What the service has confirmed is kept in separate lists in the profile, and a request
// is due where the two differ.
TEST_F(WorkshopClient, TellsTheServiceOfEndorsementsAndAuthorsBitByBit) {
    WebService service;
    ItemRoutes& routes = service.GetRoutes<ItemRoutes>();
    for (const char* name : {"Bo", "Cy"}) routes.Add(service.AccountOf(name), name);
    service.SignOut();
    Workshop::Init();
    engine::Time::SetMaxFrameTime(1000.0f);
    // Lines from earlier steps are thrown away first, so the result holds just the requests of
    // this one update.
    const auto after = [&](double seconds) {
        service.TakeLines();
        engine::Driver::RunFrames(1, seconds);
        Workshop::UpdateManual();
        service.Settle();
        return service.TakeLines();
    };

    // Endorsed while signed out, so nothing may be sent yet. The empty id is never sent at all.
    for (const char* id : {"", "gone", "i1", "i2"}) Workshop::EndorseItem(id);
    EXPECT_EQ(after(61), WorkshopLines{});
    const WebService::Account& ada = service.SignIn("Ada");
    // 50 s are too short for a pass; with the 70 s of the next call it is due.
    EXPECT_EQ(after(50), WorkshopLines{});
    service.AnswerNext("endorse", {500});
    // One endorsement goes out in each pass. This one fails and is sent again later, after the
    // others have had their turn.
    EXPECT_EQ(after(70), WorkshopLines{"POST /v1/item/i1/endorse"});
    service.AnswerNext("endorse", {200, "{}"});
    // The one that has failed doesn't hold up the others.
    EXPECT_EQ(after(120), WorkshopLines{"POST /v1/item/i2/endorse"});
    EXPECT_EQ(after(120), WorkshopLines{"POST /v1/item/gone/endorse"});
    Workshop::UnEndorseItem("i2");
    // An endorsement and a removal can share a pass. "gone" is not sent again.
    EXPECT_EQ(after(120),
              (WorkshopLines{"POST /v1/item/i1/endorse", "DELETE /v1/item/i2/endorsment/remove"}));
    EXPECT_EQ(after(120), WorkshopLines{});
    EXPECT_EQ(routes.Find("i1")->endorsers, Published::Users{ada.id});

    // The service does what it is asked, but its answers are lost,
    // and the player changes her mind before the next attempt.
    const struct {
        void (*change)(const std::string& id);
        void (*takeBack)(const std::string& id);
        const char* line;
    } changes[] = {{Workshop::EndorseItem, Workshop::UnEndorseItem, "DELETE /v1/item/i2/endorsment/remove"},
                   {Workshop::UnEndorseItem, Workshop::EndorseItem, "POST /v1/item/i2/endorse"}};
    for (const auto& [change, takeBack, line] : changes) {
        // The reply is replaced after the service has acted, so the service has the change while
        // the client takes it for failed. The opposite request must still go out, or the two would
        // stay apart.
        service.changeReply = [](WebService::Reply& reply) { reply = {500}; };
        change("i2");
        after(120);
        service.changeReply = {};
        takeBack("i2");
        EXPECT_EQ(after(120), WorkshopLines{line});
        EXPECT_EQ(after(120), WorkshopLines{});
        // Leaves i2 endorsed for the second row, which starts by removing the endorsement.
        Workshop::EndorseItem("i2");
        after(120);
    }

    WorkshopFollowing::FollowUserId({"u2", "Cy"});
    WorkshopFollowing::SyncToBackEnd();
    WorkshopFollowing::FollowUserId({"u1", "Bo"});
    service.AnswerNext("u1/follow", {500});
    WorkshopFollowing::SyncToBackEnd();  // while the first request is on its way
    service.Settle();
    // The failed request for u1 leaves no mark, so u1 is still due at the next sync.
    EXPECT_EQ(Profile::m_FollowingUserIdsBackEnd, Profile::Ids{"u2"});
    WorkshopFollowing::UnFollowUserId("u2");
    // 280 s are too few for the next sync, and 21 more make 301, which is enough. It then sends
    // both the repeated follow and the unfollow.
    EXPECT_EQ(after(280), WorkshopLines{});
    EXPECT_EQ(after(21), (WorkshopLines{"POST /v1/user/u1/follow", "DELETE /v1/user/u2/unfollow"}));
    EXPECT_EQ(routes.followedBy[ada.id], Published::Users{"u1"});

    // Empties the confirmed lists in memory. Had they not been saved with the profile, the update
    // after loading would send the endorsements and the follow again.
    Profile::m_EndorsedItemIdsBackEnd = Profile::m_FollowingUserIdsBackEnd = {};
    ASSERT_TRUE(Profile::Load());
    EXPECT_EQ(after(301), WorkshopLines{});
}

TEST_F(WorkshopClient, PlaysAndEditsWhatWasDownloaded) {
    Boot();
    Workshop::Init();
    OpenLevelWithBridge("WeakBridge");
    // Stores a layout as a downloaded item would be, serialized and zipped, with a leaderboard id
    // that can be recognised later.
    const auto store = [](const std::string& id, const SandboxLayoutData& layout) {
        const auto item = std::make_shared<ResponseData::Item>();
        item->id = id;
        item->leaderboardId = "board of " + id;
        PersistentWorkshopItems::Create(item, {}, Utils::ZipPayload(layout.SerializeBinary()));
        return item;
    };
    // Counts in a fresh serialization of the open level, so it shows what is really loaded.
    const auto countEdges = [] { return SandboxLayout::SerializeToProxies()->m_Bridge.m_BridgeEdges.size(); };
    const size_t edges = countEdges();
    SandboxLayoutData layout = *SandboxLayout::SerializeToProxies();
    const Workshop::Item level = store("good", layout);
    // The good level has been serialized already, so this spoils only the next one that is stored.
    layout.m_ThemeStubKey.clear();
    const auto campaign = std::make_shared<ResponseData::Campaign>();
    campaign->id = "c1";
    campaign->items = {level};
    PersistentWorkshopCampaigns::Create(campaign);

    EXPECT_FALSE(Workshop::PlayLevel(store("themeless", layout)));
    EXPECT_FALSE(Workshop::PlayLevel(std::make_shared<ResponseData::Item>()));
    EXPECT_EQ(TakeLogged("Could not load Workshop item: "), 1);
    // Neither failed attempt may be remembered as the last played level.
    EXPECT_FALSE(Workshop::m_LastPlayedWorkshopItem);

    StartRun();
    ASSERT_TRUE(Workshop::PlayLevel(level));
    ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    EXPECT_EQ(countEdges(), 0u);  // neither the author's bridge, nor that of the run before
    EXPECT_EQ(GameManager::GetGameMode(), GameMode::WORKSHOP);
    // PlayLevel is given only the level and finds the campaign that contains it.
    EXPECT_EQ(Workshop::m_LastPlayedCampaign, campaign);
    EXPECT_EQ(SandboxLayout::SerializeToProxies()->m_Workshop.m_LeaderboardId, "board of good");

    // An autoplay level keeps the author's bridge, as it is there to be watched.
    level->autoplay = true;
    ASSERT_TRUE(Workshop::PlayLevel(level));
    EXPECT_EQ(countEdges(), edges);

    level->autoplay = false;
    // A stale name, to show that editing a downloaded level doesn't keep the name of the layout
    // opened before.
    Sandbox::m_CurrentLayoutName = "Another";
    Workshop::EditLevel(level);
    ASSERT_TRUE(RunUntil([] { return State() == GameState::SANDBOX; }));
    EXPECT_EQ(countEdges(), edges);
    EXPECT_EQ(GameManager::GetGameMode(), GameMode::SANDBOX);
    EXPECT_EQ(Sandbox::m_CurrentLayoutName, "");

    Workshop::AddToSolvedLevelIds("good", CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
    // A worse result doesn't replace a better one.
    Workshop::AddToSolvedLevelIds("good", CampaignLevelStatus::PASS);
    EXPECT_EQ(Workshop::GetStatusOfSolvedLevel("good"), CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
    EXPECT_EQ(Workshop::GetNumSolvedLevelsInList({level, PersistentWorkshopItems::GetItem("themeless")}), 1);

    // Negative counts show as 0, and large ones stop at "999,999+". Only the first pair names its
    // type, from which the type of the list is deduced; the others can be plain braces.
    for (const auto& [count, text] : {std::pair(-5, "0"), {999998, "999,998"}, {2500000, "999,999+"}})
        EXPECT_EQ(Workshop::FormatNumEndorsements(count), text);
    for (const auto& [winRate, text] :
         {std::pair(0.0f, "Almost impossible"), {0.25f, "Hard"}, {0.75f, "Easy"}, {1.0f, "Very easy"}})
        EXPECT_EQ(Workshop::GetTooltipForWinRate(winRate), text);
    EXPECT_NE(Workshop::GetSpriteForWinRate(0.0f), Workshop::GetSpriteForWinRate(1.0f));
}

}  // namespace
