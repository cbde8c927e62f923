#include "bridge/Bridge.h"
#include "bridge/BridgeCheat.h"
#include "bridge/BridgeSave.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/core/DateText.h"
#include "engine/core/Time.h"
#include "foundation/GameManager.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "streaming/KeloTwitch.h"
#include "streaming/KeloTwitchAutoPlay.h"
#include "streaming/KeloTwitchAutoSaves.h"
#include "tests/streaming/LiveStream.h"
#include "ui/popups/PopUpTwoChoices.h"
#include "ui/streaming/slots/KeloTwitchSuggestionSlot.h"

using namespace engine;
using enum KeloTwitchSuggestionStatus;

namespace {

using List = KeloTwitchSuggestions;

class Suggestions : public LiveStream {
  protected:
    static BridgeSaveData WithOverlongEdge(BridgeSaveData truss) {
        AddEdge(truss, "top0", "top5", BridgeMaterialType::WOOD);
        return truss;
    }
};

// The list shows viewers who paid "bits" first and then the newest. Autoplay uses the order of arrival.
TEST_F(Suggestions, StandByBitsThenByTimeAndPlayInTheOrderOfTheirArrival) {
    const auto first = Suggest("first", Road("first"));
    const auto rich = Suggest("rich", Road("rich"), 500);
    const auto third = Suggest("third", Road("third"));
    EXPECT_EQ(ShownRows(), Names({"rich", "third", "first"}));
    EXPECT_EQ(NamesOf(List::m_AutoplaySuggestions), Names({"rich", "first", "third"}));
    EXPECT_EQ(List::GetNumberOfAutoplaySuggestionsFollowing(rich), 2);

    rich->m_DateTime -= TicksPerSecond;
    for (const auto& viewed : {third, rich}) {
        viewed->SetStatus(VIEWED);
        List::UpdateSuggestionPositionInList(viewed);
    }
    EXPECT_EQ(ShownRows(), Names({"first", "third", "rich"}));
    Suggest("rich", Road("rich"), 500);
    EXPECT_EQ(ShownRows(), Names({"first", "rich", "third"}));
    Suggest("third", Road("third"), 1);
    EXPECT_EQ(ShownRows(), Names({"third", "first", "rich"}));
    EXPECT_EQ(NamesOf(List::m_Suggestions), ShownRows());
    EXPECT_EQ(List::GetNumberOfUnseenNotifications(), 2);

    List::HideSuggestionsWithOwnerId("id/first", true);
    EXPECT_EQ(List::GetNextSuggestion(third), rich);
    EXPECT_EQ(List::GetPrevSuggestion(rich), third);
    third->SetStatus(FAILED);
    EXPECT_EQ(List::GetOldestSuggestionThatHasNotPassedOrFailed(), rich);
    EXPECT_EQ(List::GetNextAutoplayThatHasNotBeenSimulated(), rich);
    third->SetStatus(UNVIEWED);
    List::HideSuggestionsWithOwnerId("id/third", true);
    EXPECT_EQ(List::GetPrevSuggestion(rich), nullptr);
    EXPECT_EQ(List::GetFirstAutoplaySuggestion(), nullptr);
    EXPECT_EQ(List::GetNumberOfUnseenNotifications(), 0);
    EXPECT_EQ(List::GetHighestUnviewedBitCount(), 1);

    // A suggestion that was removed while something still refers to it must not return to the list.
    List::RemoveOldestSuggestion();
    Driver::RunFrames();
    List::UpdateSuggestionPositionInList(rich);
    EXPECT_EQ(NamesOf(List::m_Suggestions), Names({"third", "first"}));
    EXPECT_EQ(List::GetNextSuggestion(rich), nullptr);
    List::DeleteAll();
    EXPECT_TRUE(List::m_AutoplaySuggestions.empty());

    EXPECT_EQ(rich->GetDisplayNameWithBits(),
              "<size=140%><sprite name=\"bitsPurple\"><color=#9c3ee8>500</color></size> rich");
    const std::pair<int, const char*> ages[] = {{-5, "0s ago"},  {30, "30s ago"},   {31, "1m ago"},
                                                {150, "2m ago"}, {5960, "99m ago"}, {6000, "99+m ago"}};
    for (const auto& [seconds, text] : ages) {
        // The real clock goes on during the test, so the time is set slightly ahead.
        const int64_t then = Time::LocalTicks() - seconds * TicksPerSecond + TicksPerSecond * 45 / 100;
        EXPECT_EQ(KeloTwitchSuggestionSlot::ElapsedTimeFormatted(then), text);
    }
}

// Loading a viewer's bridge keeps the streamer's own one in a history.
TEST_F(Suggestions, ReplaceBridgesThatTheHistoryKeepsUntilAnotherLevelComes) {
    GoLive();
    const auto oldest = KeloTwitchAutoSaves::Create(Road("mine"));
    const auto newest = KeloTwitchAutoSaves::Create(Truss("mine"));
    KeloTwitchAutoSaves::RemoveOldestAutoSave();
    EXPECT_EQ(KeloTwitchAutoSaves::GetOldestAutoSave(), newest);
    EXPECT_EQ(KeloTwitchAutoSaves::GetMostRecentAutoSave(), newest);
    KeloTwitch::LoadSuggestion(Suggest("Ada", WithOverlongEdge(Truss("Ada"))));
    StartRun();
    StopRun();
    EXPECT_TRUE(BridgeCheat::m_Cheated);
    ASSERT_EQ(Driver::Click("KeloTwitchMain/HistoryButton"), "");
    ASSERT_EQ(Driver::Click("HistoryPanel/AutoSave"), "");
    EXPECT_EQ(BridgeSave::SerializeBinary(), Truss("mine").SerializeBinary());
    EXPECT_FALSE(BridgeCheat::m_Cheated);

    OpenLevel("1-02");
    EXPECT_TRUE(KeloTwitchAutoSaves::m_Saves.empty());
    EXPECT_FALSE(newest->m_Slot);
    EXPECT_FALSE(oldest->m_Slot);
}

TEST_F(Suggestions, StayWithTheirLevelAlsoWhileNoStreamRuns) {
    GoLive();
    Suggest("Ada", Road("Ada"));
    KeloTwitch::StopStream();
    OpenLevel("1-02");
    GoLive();
    Pull();
    EXPECT_EQ(ShownRows(), Names());
    Suggest("Bo", Road("Bo"));

    KeloTwitch::StopStream();
    OpenLevel("1-03");
    OpenLevel("FirstBridge");
    GoLive();
    Pull();
    EXPECT_EQ(ShownRows(), Names({"Ada"}));
    EXPECT_EQ(NamesOf(List::m_AutoplaySuggestions), Names({"Ada"}));
}

// The slot of the level belongs to the streamer's bridge, even while a viewer's bridge is loaded.
TEST_F(Suggestions, NeverTakeThePlaceOfTheStreamersBridgeInTheLevelsSlot) {
    using Slots = BridgeSaveSlots;
    const auto saved = [] {
        const std::string folder = Slots::GetDirectoryForSaveSlot();
        const std::string file = Slots::GetReservedSlotFilename(folder, ReservedSlot::AUTOSAVE);
        return Slots::LoadSlot(folder, file).value().m_Bridge;
    };
    OpenLevelWithBridge("1-03");
    GoLive();
    BridgeSaveData mine = BridgeSave::Serialize(), theirs = mine;
    GameManager::AutoSave();
    const Bytes before = saved();
    theirs.m_BridgeEdges.pop_back();
    // differs from the form in which the game would write it
    theirs.m_Anchors.push_back(theirs.m_Anchors.back());

    KeloTwitch::LoadSuggestion(Suggest("Ada", theirs));
    GameManager::AutoSave();
    StartRun();
    StopRun();
    KeloTwitch::StopStreamSilent();  // as when the game is closed
    GameManager::AutoSave();
    EXPECT_EQ(saved(), before);

    // A change by the streamer is saved at once, even though the last run was that of a viewer's bridge.
    mine.m_BridgeJoints[0].m_Pos.y += 0.25f;
    Bridge::ClearAndLoad(mine);
    GameManager::AutoSave();
    EXPECT_EQ(saved(), BridgeSave::SerializeBinary());
}

// However often it is run: a viewer's bridge is never stored as the best one of the streamer, who would also
// be ranked with it. Once he has changed it, it is his own.
TEST_F(Suggestions, RemainTheirViewersBridgesUntilTheStreamerChangesThem) {
    const auto ownBest = [] {
        const std::string folder = BridgeSaveSlots::GetDirectoryForSaveSlot();
        return BridgeSaveSlots::GetScoreForBudgetSlot(folder, false);
    };
    const auto run = [] {
        EXPECT_EQ(TryBridge(), Outcome::Passed);
        StopRun();
    };
    OpenLevelWithBridge("1-02");
    BridgeSaveData theirs = BridgeSave::Serialize();
    theirs.m_Anchors.push_back(theirs.m_Anchors.back());  // the game would write it in another form
    GoLive();
    const auto tried = Suggest("Ada", theirs);
    KeloTwitch::LoadSuggestion(tried);
    run();
    EXPECT_EQ(ownBest(), -1);
    service.Settle();
    EXPECT_EQ(stream.accepted, Names({tried->m_FileId}));

    StartRun();
    KeloTwitch::StopStream();
    EXPECT_EQ(FinishRun(), Outcome::Passed);
    StopRun();
    EXPECT_EQ(ownBest(), -1);

    // Autoplay shows another one, which is deleted meanwhile.
    stream.levelHash.clear();
    GoLive();
    theirs.m_BridgeEdges.pop_back();
    Suggest("Bo", theirs);
    Profile::m_TwitchAutoPlay = true;
    ASSERT_TRUE(RunUntil(Bridge::IsSimulating));
    KeloTwitchSuggestions::DeleteAll();
    Profile::m_TwitchAutoPlay = false;
    ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    EXPECT_TRUE(KeloTwitch::IsLoadedSuggestionOnScreen());
    run();
    EXPECT_EQ(ownBest(), -1);

    BridgeSelectionSet::SelectEdge(BridgeEdges::m_Edges.front());
    BridgeSelectionSet::DeleteSelectionSet();
    BridgeActions::FlushRecording();
    EXPECT_FALSE(KeloTwitch::IsLoadedSuggestionOnScreen());
    StartRun();
    StopRun();
    EXPECT_TRUE(BridgeUndo::Undo());
    EXPECT_TRUE(KeloTwitch::IsLoadedSuggestionOnScreen());
    run();
    EXPECT_EQ(ownBest(), -1);

    BridgeSaveData mine = BridgeSave::Serialize();
    mine.m_BridgeJoints[0].m_Pos.y += 0.01f;
    Bridge::ClearAndLoad(mine);
    run();
    EXPECT_GT(ownBest(), 0);
}

class AutoPlay : public Suggestions {
  protected:
    static bool Runs(const List::SuggestionPtr& suggestion) {
        return KeloTwitch::m_LastLoadedSuggestion == suggestion && State() == GameState::SIM;
    }
    static float SecondsUntil(const std::function<bool()>& condition) {
        const float start = Time::UnscaledNow();
        EXPECT_TRUE(RunUntil(condition, 20.0));
        return Time::UnscaledNow() - start;
    }
    static void AwaitFailure() {
        ASSERT_TRUE(RunUntil([] { return Bridge::IsSimulating() && GameStateSim::m_LevelFailed; }, 20.0));
    }
};

// The suggestions fail, get stuck, are skipped and are muted in turn.
TEST_F(AutoPlay, GoesOnFiveSecondsAfterARunHasEndedOrGotStuck) {
    Bridge::ClearAndLoad(Truss("mine"));
    GoLive();
    Profile::m_TwitchAutoPlay = true;
    Suggest("first", Road("first"));
    AwaitFailure();

    // The 5 seconds count from the end of the run, also while there was no other bridge.
    Driver::RunSeconds(3.0);
    const auto second = Suggest("second", Road("second"));
    Driver::RunFrames(10);
    EXPECT_EQ(KeloTwitchAutoPlay::GetTitleText(), "Next bridge in 2 s");
    EXPECT_NEAR(SecondsUntil([&] { return Runs(second); }), 1.85f, 0.1f);

    // The camera is still turning. The verdict of the run before must not start the countdown again.
    const auto stuck = Suggest("stuck", Road("stuck"));
    const auto rude = Suggest("rude", Road("rude"));
    const auto last = Suggest("last", Road("last"));
    Driver::RunFrames(2);
    EXPECT_EQ(KeloTwitchAutoPlay::GetTitleText(), "Bridge 2 of 5");
    KeloTwitchAutoPlay::MoveToNextSuggestion();
    ASSERT_TRUE(Runs(stuck));
    EXPECT_EQ(KeloTwitchAutoPlay::GetTitleText(), "Bridge 3 of 5");
    Vehicles::m_Vehicles[0]->m_Acceleration = 0.0f;
    ASSERT_TRUE(RunUntil(PopUpTwoChoices::IsActive, 30.0));
    Driver::RunSeconds(2.5);
    EXPECT_EQ(Driver::TextOf("PopUpTwoChoices/ChoiceA"), "Next bridge 3");
    EXPECT_NEAR(SecondsUntil([&] { return Runs(rude); }), 2.5f, 0.1f);
    EXPECT_TRUE(RunUntil([] { return !PopUpTwoChoices::IsActive(); }, 1.0));

    KeloTwitchAutoPlay::MuteCurrentSlot();
    EXPECT_TRUE(rude->m_Muted);
    EXPECT_TRUE(Runs(last));

    ASSERT_TRUE(RunUntil(Bridge::IsSimulating));
    GameStateSim::m_TakingScreenshotForAutoSave = true;
    KeloTwitchAutoPlay::Stop();
    GameStateSim::m_TakingScreenshotForAutoSave = false;
    EXPECT_TRUE(KeloTwitchAutoPlay::m_Running);
    Profile::m_TwitchAutoPlay = false;
    Driver::RunFrames(2);
    EXPECT_FALSE(KeloTwitchAutoPlay::m_Running);
    EXPECT_EQ(State(), GameState::BUILD);

    // The run can't start before the camera has turned back, so autoplay must wait as well.
    Profile::m_TwitchAutoPlay = true;
    const auto early = Suggest("early", Road("early"));
    Driver::RunFrames();
    EXPECT_FALSE(KeloTwitchAutoPlay::m_Running);
    EXPECT_TRUE(RunUntil([&] { return Runs(early); }));
}

// The bridge also keeps its own warning, and none of another bridge.
TEST_F(AutoPlay, EndsWithTheStreamAndLeavesTheStreamersBridge) {
    for (const bool isLegal : {true, false}) {
        const BridgeSaveData legal = Truss("legal"), illegal = WithOverlongEdge(Truss("illegal"));
        ASSERT_TRUE(Bridge::ClearAndLoadBinary((isLegal ? legal : illegal).SerializeBinary()));
        const Bytes mine = BridgeSave::SerializeBinary();
        stream.levelHash.clear();
        GoLive();
        Profile::m_TwitchAutoPlay = true;
        Suggest("first", isLegal ? illegal : legal);
        ASSERT_TRUE(RunUntil(Bridge::IsSimulating));
        EXPECT_EQ(BridgeCheat::m_Cheated, isLegal);
        const auto second = Suggest("second", isLegal ? illegal : legal);
        ASSERT_TRUE(RunUntil([&] { return Runs(second); }, 30.0));
        KeloTwitch::StopStream();  // the camera is still turning
        ASSERT_TRUE(RunUntil([] { return State() == GameState::BUILD; }, 5.0));
        EXPECT_FALSE(KeloTwitchAutoPlay::m_Running);
        EXPECT_EQ(BridgeSave::SerializeBinary(), mine);
        EXPECT_EQ(BridgeCheat::m_Cheated, !isLegal);
    }
}

TEST_F(AutoPlay, APassLeadsToTheNextLevelThoughBridgesWait) {
    EXPECT_FALSE(KeloTwitchAutoPlay::CanAdvanceToNextLevel());
    OpenLevelWithBridge("1-02");
    const CampaignLevel* level = Campaign::m_CurrentLevel;
    const BridgeSaveData solution = BridgeSave::Serialize();
    Bridge::Clear();
    GoLive();
    Profile::m_TwitchAutoPlay = true;
    const auto winner = Suggest("winner", solution);
    const auto late = Suggest("late", solution);
    ASSERT_TRUE(RunUntil([&] { return winner->m_Status == PASSED; }, 60.0));
    EXPECT_TRUE(KeloTwitchAutoPlay::GetTitleText().starts_with("Next level in "));
    ASSERT_TRUE(RunUntil([&] { return Campaign::m_CurrentLevel != level; }, 4.0));
    Pull();
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_EQ(late->m_Status, UNVIEWED);
    EXPECT_EQ(stream.accepted, Names({winner->m_FileId}));
}

}  // namespace
