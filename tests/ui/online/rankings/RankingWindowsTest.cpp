/*
 * Plays through the ranking windows the way a player would, against an in-process web service
 * whose replies can be held, replaced or counted. Each test first gives the service crowds of
 * scores or challenges, then opens panels, clicks, and reads the ranks and texts on the screen. A
 * reply reaches a panel only after the service and then the interface have been run, so the checks
 * before and after a Pump tell cached data from downloaded data. The chapters of a test share one
 * session: caches, toggles and the selected level carry over, so their order matters.
 */
#include "bridge/Bridge.h"
#include "engine/core/Time.h"
#include "engine/text/Texts.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/GamePersistentPath.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "game/WebFeatures.h"
#include "online/client/ResponseData.h"
#include "online/rankings/LeaderBoards.h"
#include "online/rankings/LeaderboardBuckets.h"
#include "online/rankings/WeeklyChallenges.h"
#include "online/rankings/WeeklyChallengesExport.h"
#include "online/workshop/PersistentWorkshopItems.h"
#include "online/workshop/Workshop.h"
#include "progress/Profile.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "sim/GameStateSim.h"
#include "tests/Story.h"
#include "tests/online/rankings/FixedDate.h"
#include "tests/online/service/RankingRoutes.h"
#include "tests/ui/menus/Menus.h"
#include "tests/ui/online/rankings/LeaderboardRows.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/menus/campaign/Panel_Campaign.h"
#include "ui/menus/main/Panel_MainMenuNew.h"
#include "ui/online/rankings/Panel_LeaderboardExtended.h"
#include "ui/online/rankings/Panel_Leaderboards.h"
#include "ui/online/rankings/Panel_LevelCompleteLeaderboard.h"
#include "ui/online/rankings/Panel_MyRankings.h"
#include "ui/online/rankings/Panel_MyRankingsRow.h"
#include "ui/online/rankings/Panel_WeeklyChallenges.h"
#include "ui/online/rankings/RankSlot.h"
#include "ui/popups/Panel_Status.h"

namespace {

using namespace std::chrono_literals;

// The leaderboards' windows, with the campaign as it is shipped: the service's lists name levels by its ids.
class RankingWindows : public Menus {
  protected:
    void SetUp() override {
        // The profile has to be on disk before Boot, which starts the game. Closing the main menu
        // at the end leaves each test free to open just the window it is about.
        WriteProfileOfReturningPlayer();
        Boot();
        WebFeatures::Start();
        service.Settle();
        Ui().m_MainMenuNew->Close(true);
        Settle();
    }

    // The service goes first, so that its replies are there when the interface runs its frames.
    // Tests that call only one of the two do so to look at the state in between.
    void Pump() {
        service.Settle();
        Settle();
    }
    // Levels are numbered from 1, as in their names, while the list of world 1 starts at 0:
    // LevelId(2) is m_Levels[1], the level opened as "1-02".
    static const std::string& LevelId(int number) { return World(1).m_Levels[number - 1].m_Id; }
    // Finds the text anywhere within a shown one, so "Players: 600" may stand in a longer line. An
    // empty text would match as soon as anything is shown, so a missing translation could let such
    // a check pass.
    static bool ShowsPart(std::string_view text) {
        return std::ranges::any_of(engine::Driver::ShownTexts(), [&](const std::string& shown) {
            return shown.find(text) != std::string::npos;
        });
    }

    // Must stay above `routes`, since members are initialized in the order of their declaration
    // and the reference is taken from this object.
    WebService service;
    RankingRoutes& routes = service.GetRoutes<RankingRoutes>();
};

TEST_F(RankingWindows, AScoreIsSentAndStandsAmongSixHundred) {
    Story story;
    CHAPTER(story, "The level is passed while no ranks can be loaded.");
    // A name that is long, has markup in it and mixes scripts. The markup must appear as plain
    // letters, and the row must still pass the check of the interface.
    service.SignIn("<b>Ada</b> 橋の達人, who builds all day and all night");
    OpenLevelWithBridge("1-02");
    // These two are assertions that end the test, because the score, the saved bridge and the
    // results panel below all come from the level being passed.
    ASSERT_EQ(TryBridge(), Outcome::Passed);
    ASSERT_TRUE(RunUntil([] { return Ui().m_LevelComplete->IsActiveAndEnabled(); }));
    EXPECT_FALSE(LeaderBoards::CurrentLevelAllowsLeaderboards());
    EXPECT_TRUE(LeaderBoards::CurrentLevelAllowsUploadToLeaderboards());
    const int score = GameStateSim::m_BudgetUsed;
    // 599 others in pairs of equal scores, $5 apart. 298 of them are better than the player.
    routes.AddCrowd(LevelId(2), 599, score - 149 * 5, 5, 2);
    Panel_LevelCompleteLeaderboard& small = *Ui().m_LevelComplete->m_LeaderboardPanel;
    small.Open();
    EXPECT_TRUE(ShowsPart(Localize::Get("UI_LEADERBOARD_LOAD_FAIL")));

    CHAPTER(story, "The scores are sent, and the small board shows the player's rank.");
    // This score is $20 worse than the real one, so that the real one can be sent later as an
    // improvement.
    GameStateSim::UploadScoreToLeaderboards(score + 20, false);
    Pump();
    EXPECT_EQ(RanksOn(small), "[1]");  // the other players' scores aren't downloaded yet
    LeaderboardBuckets::DownloadAsync();
    LeaderBoards::DownloadLeaderboard(LevelId(2));
    Pump();
    GameStateSim::UploadScoreToLeaderboards(score + 20, false);
    GameStateSim::UploadScoreToLeaderboards(score, false);
    Pump();
    // Three uploads make two requests: the repeated score + 20 is no better than the one already
    // sent, whereas the plain score is lower and goes out.
    EXPECT_EQ(service.Count("score/create"), 2);
    // What is sent along with the score is the zipped bridge, so it is unpacked before it is
    // compared.
    EXPECT_EQ(Utils::UnZipPayload(service.Last("score/create").files.at("savefile").bytes),
              Bridge::m_BridgeRestore.SerializeBinary());
    // Equal scores share a rank and the next rank skips ahead: two rows of 297 are followed by
    // 299, as 298 players are better. With the gaps, this makes 13 rows.
    EXPECT_EQ(RanksOn(small), "1 1 3 3 5 5 ... 100 ... 295 297 297 [299]");
    // Rank 299 of 600 players is 49.8 percent, shown as 50.
    EXPECT_TRUE(ShowsPart("Top 50%"));
    EXPECT_TRUE(ShowsPart("Players: 600"));
    EXPECT_TRUE(ShowsPart("<b>Ada</b>"));
    EXPECT_TRUE(small.m_Legend->IsActiveInTree());
    EXPECT_EQ(engine::CheckInterface(), Names{});

    CHAPTER(story, "The large board shows the same ranks.");
    GoTo(GameState::MAIN_MENU);
    Ui().m_MainMenuNew->Close(true);
    Ui().m_Leaderboards->Open(LevelId(2));
    Panel_LeaderboardExtended& large = *Ui().m_Leaderboards->m_LeaderboardExtended;
    // The list was downloaded for the small board and is still cached, so the ranks are there
    // without a Pump. The large board has room for 16 rows, which gives three more of the best.
    EXPECT_FALSE(large.DownloadInProgress());
    EXPECT_EQ(RanksOn(large), "1 1 3 3 5 5 7 7 9 ... 100 ... 295 297 297 [299]");
    Settle();
    EXPECT_EQ(engine::CheckInterface(), Names{});
    Click("Leaderboards/UnbreakingOnlyToggle");
    // The player's rank goes from 299 to 200, as only 199 of the 298 better scores were reached
    // without breaking anything.
    EXPECT_TRUE(RanksOn(large).ends_with("[200]")) << RanksOn(large);
    EXPECT_FALSE(large.m_Legend->IsActiveInTree()) << RanksOn(large);
    EXPECT_TRUE(Profile::m_LeaderboardPanelUnbreaking);

    CHAPTER(story, "A level without scores says so, and doesn't keep the rows of the level before.");
    Click("Leaderboards/NextButton");
    EXPECT_TRUE(large.DownloadInProgress());
    Pump();
    EXPECT_TRUE(RanksOn(large).empty());
    EXPECT_TRUE(ShowsPart(Localize::Get("UI_NO_LEADERBOARD_ENTRIES")));
    // No Pump follows, so the rows have to come from the cache, and the message about missing
    // entries has to go at once.
    PressKey(KeyCode::LeftArrow);
    EXPECT_TRUE(RanksOn(large).ends_with("[200]"));
    EXPECT_FALSE(ShowsPart(Localize::Get("UI_NO_LEADERBOARD_ENTRIES")));

    CHAPTER(story, "A list that can't be read isn't taken for an empty one.");
    // The page comes with code 200, so only its content shows that it is no list. Level 3 is asked
    // for once more here, although its empty list arrived a moment ago.
    service.AnswerNext("/scores/", {200, "<html></html>"});
    Click("Leaderboards/NextButton");
    Pump();
    EXPECT_TRUE(ShowsPart(Localize::Get("UI_WEB_FAILED")));
    PressKey(KeyCode::LeftArrow);

    CHAPTER(story, "The board shows friends only.");
    // A list of friends that nobody waits for is dropped. The toggle for friends is hidden in this edition.
    using Score = LeaderboardSlots::Score;
    const ResponseData::LeaderboardFriendsDownloadReponse friends{
        {std::make_shared<Score>(LeaderboardSlots::AllocateScoreItemForPlayer(450, 0, false)),
         std::make_shared<Score>(Score{"bo", "s1", "Bo", 300}),
         std::make_shared<Score>(Score{"cy", "s2", "Cy", 300})}};
    large.DownloadFriendsExtendedComplete(&friends);
    EXPECT_TRUE(RanksOn(large).ends_with("[200]"));
    EXPECT_FALSE(CanClick("Leaderboards/FriendsOnlyToggle"));
    // The toggle's parent is what hides it, so the parent is activated to make the click possible.
    large.m_FriendsOnlyToggle->Object().Parent()->SetActive(true);
    Click("Leaderboards/FriendsOnlyToggle");
    // Now the board is waiting for friends, so the same list that was dropped above is accepted.
    // The test hands it over itself in place of a download.
    EXPECT_TRUE(large.DownloadInProgress());
    EXPECT_TRUE(Profile::m_LeaderboardPanelFriends);
    large.DownloadFriendsExtendedComplete(&friends);
    Settle();
    // The list came with the player's 450 on top, and is sorted to 300, 300, 450. Ranks among
    // friends don't skip after a tie: the player is 2, where the other lists would say 3.
    EXPECT_EQ(RanksOn(large), "1 1 [2]");
    EXPECT_FALSE(large.DownloadInProgress());
    EXPECT_FALSE(ShowsPart("Players:"));
    Click("Leaderboards/UnbreakingOnlyToggle");
    // Changing the other toggle asks for friends again. A null reply must clear the old rows
    // instead of leaving them under the new setting.
    large.DownloadFriendsExtendedComplete(nullptr);
    EXPECT_TRUE(RanksOn(large).empty());
    EXPECT_TRUE(ShowsPart(Localize::Get("UI_NO_LEADERBOARD_ENTRIES")));
}

// The replies for level 1 are held back until the panel shows level 2. They may fill the cache,
// but must not touch the panel, which is still waiting for its own list.
TEST_F(RankingWindows, TheSmallBoardWaitsForItsOwnLevelAndFollowsItsToggles) {
    const auto& ada = service.SignIn("Ada");
    routes.AddCrowd(LevelId(2), 3, 100, 100);
    // Ada has two results: $150 with something broken, and $900 with nothing broken. Which one
    // counts depends on the toggle for unbroken bridges.
    routes.AddScore(LevelId(2), {ada.id, ada.name, 150, true});
    routes.AddScore(LevelId(2), {ada.id, ada.name, 900, false});
    LeaderboardBuckets::DownloadAsync();
    LeaderBoards::DownloadLeaderboard(LevelId(2));
    OpenLevel("1-01");
    Panel_LevelCompleteLeaderboard& small = *Ui().m_LevelComplete->m_LeaderboardPanel;
    service.Hold(LevelId(1));
    GameStateSim::UploadScoreToLeaderboards(500, false);
    small.OnRefresh();

    OpenLevel("1-02");
    Ui().m_LevelComplete->Open();
    small.Open();
    small.OnRefresh();
    // Held before level 1 is released, as otherwise the list of level 2 could arrive in the same
    // Pump and hide a mistake.
    service.Hold(LevelId(2) + "/read");
    service.Release(LevelId(1));
    Pump();
    EXPECT_EQ(LeaderBoards::GetBestScoreFromCache(LevelId(1))->score, 500);
    EXPECT_TRUE(small.m_WaitAnimation->IsActiveInTree());
    EXPECT_FALSE(ShowsPart(Localize::Get("UI_LEADERBOARD_LOAD_FAIL")));
    EXPECT_EQ(RanksOn(small), "");
    service.Release("");
    Pump();
    // Ada's 150 stands between the crowd's 100, 200 and 300.
    EXPECT_EQ(RanksOn(small), "1 [2] 3 4");
    EXPECT_FALSE(small.DownloadInProgress());
    EXPECT_FALSE(small.ShouldRefreshLeaderboard());

    // In this edition no level allows leaderboards, so the panel
    // never refreshes by itself, and the test has to do it.
    TakeSounds();
    Click("LeaderboardPanel/UnbreakingOnlyToggle");
    EXPECT_EQ(TakeSoundsButHovers(), Names{"ui_menu_select"});
    EXPECT_TRUE(Profile::m_LeaderboardLevelCompleteUnbreaking);
    EXPECT_TRUE(small.ShouldRefreshLeaderboard());
    small.OnRefresh();
    // Here the 150 doesn't count, and neither does one score of the crowd. Ada's 900 comes after
    // the two that are left.
    EXPECT_EQ(RanksOn(small), "1 2 [3]");
    EXPECT_FALSE(small.ShouldRefreshLeaderboard());
    EXPECT_FALSE(small.m_Legend->IsActiveInTree());

    // A score of $50 would put Ada first. As the service refuses it, the ranks must stay as they
    // were.
    service.AnswerNext("score/create", {500});
    GameStateSim::UploadScoreToLeaderboards(50, false);
    Pump();
    EXPECT_EQ(RanksOn(small), "1 2 [3]");

    // The list of friends never arrives. Sending a score ends the wait, even one that is no improvement.
    small.m_FriendsOnlyToggle->SetOn(true);
    small.OnRefresh();
    // After a failure the panel must not want a refresh, or it would ask again and again. Only the
    // explicit OnRefresh below starts another wait.
    small.OnDownloadFriendsComplete(nullptr);
    EXPECT_TRUE(ShowsPart(small.GetFailText()));
    EXPECT_FALSE(small.ShouldRefreshLeaderboard());
    small.OnRefresh();
    EXPECT_TRUE(small.DownloadInProgress());
    GameStateSim::UploadScoreToLeaderboards(900, false);
    EXPECT_FALSE(small.DownloadInProgress());
    EXPECT_TRUE(small.ShouldRefreshLeaderboard());
}

TEST_F(RankingWindows, TheBrowserWalksTheCampaignAlsoOffline) {
    EarnAllMarks({1});
    routes.AddCrowd(LevelId(1), 3, 100, 10);
    Ui().m_Campaign->Open(LevelId(1));
    Ui().m_Leaderboards->Open("");
    Pump();
    EXPECT_EQ(OpenPanels(), Names{"Leaderboards"});
    // Opens the window again, so many seconds later. The game keeps a list for 300 s.
    const auto openAgain = [&](double secondsLater) {
        // One frame has to cover hundreds of seconds, so the limit on a frame's length is raised
        // for it and set back afterwards, before the window opens.
        engine::Time::SetMaxFrameTime(1000.0f);
        engine::Driver::RunFrames(1, secondsLater);
        engine::Time::SetMaxFrameTime(0.1f);
        Ui().m_Leaderboards->Open(LevelId(1));
        Pump();
        return RanksOn(*Ui().m_Leaderboards->m_LeaderboardExtended);
    };
    EXPECT_EQ(openAgain(0.0), "1 2 3");
    EXPECT_TRUE(ShowsPart("Press 'F1' whenever"));
    // Added at the service only. After 200 s the board still shows the old list of three; after
    // 400 s the list is older than 300 s and is loaded again, with four.
    routes.AddScore(LevelId(1), {"faster", "Faster", 90, false});
    EXPECT_EQ(openAgain(200.0), "1 2 3");
    EXPECT_EQ(openAgain(200.0), "1 2 3 4");
    EXPECT_TRUE(ShowsPart(Localize::Get("UI_UNRANKED")));
    // Going back from the first level wraps around to the last level of world 5.
    Click("Leaderboards/PrevButton");
    Pump();
    EXPECT_EQ(TextOf("Leaderboards/LevelDropdown"),
              World(5).m_Levels.back().GetLocalizedDisplayNameWithPrefix());
    EXPECT_TRUE(ShowsPart(GameManager::GetOfflineMessage()));
    Click("Leaderboards/ChallengesToggle");
    Pump();
    EXPECT_TRUE(CampaignWorlds::GetLevelFromId(Ui().m_Leaderboards->m_LeaderboardExtended->CurrentLevelId())
                    ->m_IsChallenge);
    EXPECT_TRUE(Ui().m_Leaderboards->m_WaterMark->IsActiveInTree());
    PressKey(KeyCode::Escape);
    EXPECT_EQ(OpenPanels(), Names{"Campaign"});
}

TEST_F(RankingWindows, MyRankingsShowRankAndPercentile) {
    // Joins rank and percentile with a space, so a slot that shows neither gives " ". Levels count
    // from 1.
    const auto cell = [](int level) {
        const RankSlot& slot = *Ui().m_MyRankings->m_Rows[0]->m_Slots[level - 1];
        return slot.m_RankText->Text() + " " + slot.m_PercentileText->Text();
    };
    EarnAllMarks({1});
    Ui().m_MyRankings->Open(LevelId(3));
    Pump();
    EXPECT_TRUE(ShowsPart(GameManager::GetOfflineMessage()));

    service.SignIn("Ada");
    // By its length, this page could be a row of levels' ids.
    service.AnswerNext("collated.bin", {200, "<html>The shop is closed</html>"});
    Ui().m_MyRankings->Open(LevelId(3));
    EXPECT_TRUE(Ui().m_MyRankings->m_LoadingOverlay->IsActiveInTree());
    Pump();
    EXPECT_TRUE(ShowsPart(Localize::Get("UI_MY_RANKINGS_LOAD_FAIL")));

    // Scores of 1000, 1001, 1002 and so on: 1,233 of them are below 2233, which makes rank 1,234,
    // or 62 percent of 2,000 players.
    routes.AddCrowd(LevelId(1), 2000, 1000, 1);
    LeaderBoards::m_CachedBestScores[LevelId(1)] = {0, 2233, true};
    // Pairs of equal scores, 10 apart. The six pairs from 1000 to 1050 are better than 1060, which
    // makes rank 13.
    routes.AddCrowd(LevelId(2), 199, 1000, 10, 2);
    LeaderBoards::m_CachedBestScores[LevelId(2)] = {0, 1060, true};
    LeaderBoards::m_CachedBestUnbrokenScores[LevelId(2)] = {0, 1300, false};
    // Neither level has a cached score. For level 3, the saved bridge of $1,245 counts instead; for level 4,
    // the service has already said that there is no score.
    for (const int level : {3, 4}) {
        // Single scores, 10 apart: the 25 from 1000 to 1240 are better than the saved bridge of
        // 1245, which makes rank 26.
        routes.AddCrowd(LevelId(level), 99, 1000, 10);
        const std::string directory =
            BridgeSaveSlots::GetDirectoryForLayout(World(1).m_Levels[level - 1].m_Filename);
        auto saved = BridgeSaveSlots::Create(
            BridgeSaveSlots::GetReservedSlotFilename(directory, ReservedSlot::BUDGET), "Best");
        saved.m_Budget = 1245;
        ASSERT_TRUE(BridgeSaveSlots::Save(directory, saved));
    }
    LeaderBoards::m_CachedBestScores[LevelId(4)] = std::nullopt;
    Ui().m_MyRankings->Open(LevelId(3));  // asks again
    Pump();
    EXPECT_EQ((Names{cell(1), cell(2), cell(3), cell(4), cell(5)}),
              (Names{"#1,234 62%", "#13 7%", "#26 26%", " ", " "}));
    // A rank beyond 1,000 isn't in the lists, so nothing is asked for level 1.
    EXPECT_EQ(service.Count("/scores/"), 2);
    EXPECT_EQ(engine::CheckInterface(), Names{});

    Click("MyRankings/UnbreakingToggle");
    // Of the 60 scores better than 1300 on level 2, 40 are unbroken, hence rank 41. Level 1 has no
    // unbroken score, and the saved bridge of level 3 isn't counted here.
    EXPECT_EQ((Names{cell(1), cell(2), cell(3)}), (Names{" ", "#41 31%", " "}));
    Click("MyRankings/ChallengesToggle");
    EXPECT_TRUE(ShowsPart(World(1).m_ChallengeLevels[0].m_NumberPrefix));
    EXPECT_FALSE(ShowsPart("#41"));
    Click("MyRankings/CancelButton");
    EXPECT_EQ(OpenPanels(), Names{"Campaign"});
    // The campaign comes back with the level that was passed to Open.
    EXPECT_EQ(Ui().m_Campaign->GetSelectedLevel()->m_Id, LevelId(3));
}

TEST_F(RankingWindows, TheWeeklyChallengeLeadsIntoItsLevel) {
    Story story;
    CHAPTER(story, "Four challenges are published.");
    SetDate(2021y / 1 / 13, 10h);  // a Wednesday in week 20 of the challenges
    service.SignIn("Ada");
    OpenLevel("1-03");
    // The export writes the open level as a zip and a picture. All four challenges below share
    // these two files, and differ by week and id.
    WeeklyChallengesExport::Export(20);
    const std::string exported = GamePersistentPath::GetPersistentDataDirectory() + "/WeeklyChallenges/20";
    for (const int week : {1, 19, 20, 21})
        routes.AddChallenge(week, engine::ReadFile(exported + ".zip").value(),
                            engine::ReadFile(exported + ".png").value());
    routes.AddCrowd("WC.c1", 2, 9000, 75);
    routes.AddCrowd("WC.c20", 40, 12000, 135);
    GoTo(GameState::MAIN_MENU);
    Ui().m_MainMenuNew->Close(true);
    Panel_WeeklyChallenges& window = *Ui().m_WeeklyChallenges;

    CHAPTER(story, "Before the list has arrived, the drop-down is empty, and no other level can be played.");
    auto stray = std::make_shared<ResponseData::Item>();
    stray->id = "WC.stray";
    service.AnswerNext("collated.json", {500});
    // The list has failed to load, so the stray challenge can't be found in it. The window opens
    // without an item instead of offering a level that it doesn't know.
    window.Open(stray);
    Pump();
    EXPECT_FALSE(window.Item());
    EXPECT_FALSE(CanClick("WeeklyChallenges/PlayButton"));
    EXPECT_EQ(OpenPanels(), Names{"WeeklyChallenges"});

    CHAPTER(story, "The list arrives, and the first week is shown.");
    WeeklyChallenges::Init();
    service.Settle();
    for (int i = 0; i < 2; i++) {
        // The second turn is the one that matters: by then the status is open above the window.
        // Deactivating the object skips the usual way of closing, and the status must still go.
        window.Object().SetActive(false);  // however the window closes, the status closes with it
        EXPECT_EQ(OpenPanels(), Names{});
        window.Open(WeeklyChallenges::GetWeeklyChallengeByWeek(1));
        EXPECT_EQ(OpenPanels().back(), "Status");
    }
    Pump();
    // The newest week comes first. Week 21 is already at the service but hasn't begun, so it is
    // left out.
    EXPECT_EQ(window.m_LevelDropdown->Options(),
              (Names{"Week 20 Challenge (this week)", "Week 19", "Week 1"}));
    EXPECT_EQ(TextOf("WeeklyChallenges/LevelDropdown"), "Week 1");
    EXPECT_EQ(window.Item()->week, 1);
    EXPECT_TRUE(window.Item()->m_PreviewTexture);
    EXPECT_TRUE(window.m_WaterMark->IsActiveInTree());
    EXPECT_EQ(RanksOn(*window.m_LeaderboardExtended), "1 2");

    CHAPTER(story, "A new week begins, and the language changes.");
    // At midnight, a new week comes to the top of the list. The selected one stays selected.
    SetDate(2021y / 1 / 18);
    // Both changes rebuild the options. Week 21 moves the others down by one, so the selection
    // must follow the week and not its index.
    engine::Texts::SetLanguage("de");
    Settle();
    EXPECT_EQ(TextOf("WeeklyChallenges/LevelDropdown"), "Woche 1");
    EXPECT_TRUE(ShowsPart("Herausforderung der Woche 1"));
    SetDate(2021y / 1 / 13, 10h);
    engine::Texts::SetLanguage("en");
    Settle();

    CHAPTER(story, "A level that arrives while the gallery is open is stored, but doesn't start.");
    window.m_LevelDropdown->SetValue(1);
    Pump();
    Click("WeeklyChallenges/PlayButton");
    // The gallery opens before the level has arrived, so the download ends with the window
    // covered.
    service.AnswerNext("gallery/entries", {200, "{}"}, 2);
    Click("WeeklyChallenges/GalleryButton");
    Pump();
    EXPECT_TRUE(PersistentWorkshopItems::Exists("WC.c19"));
    EXPECT_TRUE(window.IsActiveAndEnabled());
    // The gallery is asked by the service's own id, without the "WC." that the game puts before
    // it.
    EXPECT_EQ(service.Last("gallery/entries").Query("weekly_challenge_item_id"), "c19");
    EXPECT_FALSE(window.m_WorkshopItemParent->IsActive());
    // Stands for a status that the gallery opens. The window underneath must not close it,
    // although it closes its own.
    Ui().m_Status->Open("The gallery's");
    Settle();
    EXPECT_EQ(OpenPanels().back(), "Status");
    Ui().m_Status->Close();
    PressKey(KeyCode::Escape);
    EXPECT_EQ(OpenPanels(), Names{"WeeklyChallenges"});

    CHAPTER(story, "A level that arrives after another week was selected is stored, but doesn't start.");
    window.m_LevelDropdown->SetValue(2);
    Pump();
    // The payload is a full address. Cutting off the service's own part leaves the path, so that
    // only this level's file is held.
    service.Hold(window.Item()->payload.substr(service.Address("").size()));
    Click("WeeklyChallenges/PlayButton");
    EXPECT_TRUE(window.m_WaitingForDownloadAnimation->IsActiveInTree());
    EXPECT_FALSE(CanClick("WeeklyChallenges/PlayButton"));
    // Selects week 20 while the file of week 1 is still on its way. The file must be stored under
    // the week it was asked for, not the one now selected.
    window.m_LevelDropdown->SetValue(0);
    Pump();
    service.Release("");
    Pump();
    EXPECT_TRUE(PersistentWorkshopItems::Exists("WC.c1"));
    EXPECT_FALSE(PersistentWorkshopItems::Exists("WC.c20"));
    // From Wednesday at 10:00 to the end of Sunday are 4 days and 14 hours.
    EXPECT_TRUE(ShowsPart("Ends in 4d 14h 0m"));
    EXPECT_TRUE(window.IsLeaderboardShowing());
    EXPECT_FALSE(window.m_WaterMark->IsActiveInTree());
    EXPECT_EQ(engine::CheckInterface(), Names{});

    CHAPTER(story, "A failed download is reported, and the next one starts the level.");
    service.AnswerNext("", {200, ""});
    Click("WeeklyChallenges/PlayButton");
    Pump();
    EXPECT_TRUE(ShowsPart(Localize::Get("WARN_WORKSHOP_DOWNLOAD_FAIL")));
    PressKey(KeyCode::Escape);
    // The failure has left the button usable, and this click downloads the level again. As the
    // window stays on the same week this time, the level starts.
    Click("WeeklyChallenges/PlayButton");
    Pump();
    ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    EXPECT_EQ(GameManager::GetLeaderboardId(), "WC.c20");
    EXPECT_FALSE(window.IsActiveAndEnabled());
    EXPECT_TRUE(LeaderBoards::CurrentLevelAllowsUploadToLeaderboards());
    // Whether a score may be sent depends on the date at that moment, not on when the level was
    // opened.
    SetDate(2021y / 1 / 18);  // the week is over
    EXPECT_FALSE(LeaderBoards::CurrentLevelAllowsUploadToLeaderboards());
}

}  // namespace
