/*
 * Plays the campaign through its buttons and checks what the player is left with: news of opened
 * worlds and challenges, grades and bridges on disk, the current level, and a bridge that comes
 * late from the cloud. The shared fixture solves a level with the bridge from the first level's
 * own file and then lets time run, as the dialog after a pass opens with a delay. Campaign,
 * Profile and Budget hold static state, so tests that play several rounds reset what the next
 * round depends on. Damaged files are put in place before Boot, so that the start itself has to
 * cope with them.
 */
#include "progress/Campaign.h"

#include "bridge/Bridge.h"
#include "bridge/BridgeSave.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "foundation/GameManager.h"
#include "level/Sandbox.h"
#include "progress/AchievementData.h"
#include "progress/CampaignTutorial.h"
#include "progress/CampaignWorlds.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/game/Game.h"
#include "tests/online/FakeGameServices.h"
#include "tests/progress/FakeCampaign.h"
#include "tests/progress/PlayerFiles.h"

namespace {

class CampaignPlay : public GameNotStarted {
  protected:
    using Slots = BridgeSaveSlots;

    // The bridge in the first level's file, which passes it with the best grade.
    static BridgeSaveData FirstReferenceBridge() {
        return SandboxLayout::Load(Campaign::GetLevelsPath(), "1-01.layout")->m_Bridge;
    }
    // Compares only the number of active edges with that in the file, which is enough to tell this
    // bridge from an empty level.
    static bool HasReferenceBridge() {
        return BridgeEdges::GetNumActiveEdges() == std::ssize(FirstReferenceBridge().m_BridgeEdges);
    }
    // Only builds the bytes, so the caller can put them on the disk or in the cloud. The bridge is
    // passed as raw bytes so that a broken one fits in, too.
    static engine::Bytes AutoSaveFile(const engine::Bytes& bridge) {
        BridgeSaveSlotData slot = Slots::Create("1-01~AutoSave.slot", "AutoSave");
        slot.m_Bridge = bridge;
        return slot.SerializeBinary();
    }
    // The default wait goes past the opening of the dialog, a shorter one ends before it. A failed
    // ASSERT only leaves this helper, and the calling test goes on.
    static void PassFirstLevel(double secondsAfter = 2.5) {
        Bridge::ClearAndLoad(FirstReferenceBridge());
        engine::Driver::RunFrames();
        ASSERT_EQ(TryBridge(), Outcome::Passed);
        engine::Driver::RunSeconds(secondsAfter);
    }
    // Passes the first level when all others of its world have the best grade already, which opens the
    // world's challenges.
    static void EarnTheLastMark(double secondsAfter = 2.5) {
        OpenLevel("1-01");
        const std::vector<CampaignLevel>& levels = CampaignWorlds::GetWorldByIndex(0)->m_Levels;
        // Without this, the first level would still have its best grade from an earlier round, and
        // passing it again would be no news.
        Campaign::m_CampaignProgress.Reset();
        // Skips the first level, whose mark has to come from the run itself.
        FakeCampaign::Complete({levels.begin() + 1, levels.end()},
                               CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
        PassFirstLevel(secondsAfter);
    }
    static bool TellsOfChallenges() {
        return Shows(
            "Not one crack, and never over budget! 4\u00a0challenges are now open in Pine Mountains.");
    }
    // Plays in a process of its own that is then killed, so only what was saved during the game is left.
    // Afterwards the test starts the game again, as on the next day.
    static void PlayYesterday() {
        const auto play = [] {
            Boot();
            Profile::m_MusicVolume = 11;
            EarnTheLastMark();  // which is worth an achievement, too
            // Ends the process without destructors or exit handlers, so nothing can be saved on
            // the way out. A failed check in this process makes the exit code 1, which the test
            // outside then reports.
            std::_Exit(HasFailure());
        };
        EXPECT_EXIT(play(), testing::ExitedWithCode(0), "");
    }
    static CampaignLevelStatus FirstGrade() {
        return Campaign::m_CampaignProgress.GetLevelStatus(CampaignWorlds::m_AllLevels[0]->m_Id);
    }
    // Returns 0 when there is no such slot, which matches the meaning of 0 in the table of costs
    // below.
    static int SlotBudget(ReservedSlot slot) {
        const auto data = Slots::LoadSlot("1-01", Slots::GetReservedSlotFilename("1-01", slot));
        return data ? data->m_Budget : 0;
    }
};

// The news waits for the player, and then what he pressed happens without a second press.
TEST_F(CampaignPlay, TheLastMarkOfAWorldIsNewsBeforeTheWayOn) {
    const struct {
        const char* button;
        GameState state;
        const char* level;
    } ways[] = {{"AltCancelButton", GameState::BUILD, "1-01.layout"},
                {"RetryButton", GameState::BUILD, "1-01.layout"},
                {"ExitButton", GameState::MAIN_MENU, "1-01.layout"},
                {"NextLevelButton", GameState::BUILD, "1-02.layout"}};
    Boot();
    for (const auto& [button, state, level] : ways) {
        EarnTheLastMark();
        // Together with the wait after the run, 10.5 seconds have passed, and the buttons must
        // still answer.
        engine::Driver::RunSeconds(8.0);
        EXPECT_EQ(engine::Driver::Click("LevelComplete/" + std::string(button)), "");
        engine::Driver::RunSeconds(1.0);
        EXPECT_TRUE(TellsOfChallenges()) << button;
        // The button's own effect is held back while the message is open, so the run hasn't been
        // left yet.
        EXPECT_EQ(State(), GameState::SIM);
        EXPECT_EQ(engine::Driver::Click("PopUpMessage/OkButton"), "");
        engine::Driver::RunSeconds(2.0);
        EXPECT_EQ(State(), state) << button;
        EXPECT_EQ(Campaign::GetCurrentLayoutFilename(), level);
        EXPECT_FALSE(TellsOfChallenges());
    }

    // The progress isn't reset this time, so the level still has its best grade from the last
    // round and the button must work at once.
    OpenLevel("1-01");
    PassFirstLevel();
    EXPECT_EQ(engine::Driver::Click("LevelComplete/RetryButton"), "");
    EXPECT_TRUE(RunUntil([] { return State() == GameState::BUILD; })) << "the mark is no longer new";
}

TEST_F(CampaignPlay, WhoLeavesWithoutTheDialogHearsTheNewsOutside) {
    using engine::KeyCode;
    const struct {
        double secondsAfter;  // the dialog opens after two seconds
        KeyCode key;
        std::vector<const char*> buttons;
    } ways[] = {{0.5, KeyCode::None, {"TopBar/ExitSimButton"}},
                {0.5, KeyCode::None, {"TopBar/MainMenuButton", "PauseMenu/MainMenu"}},
                {0.5, KeyCode::F1, {"Tip/Tutorial", "ReplayTutorial/BasicButton"}},
                {2.5, KeyCode::None, {"TopBar/ExitSimButton"}},
                {2.5, KeyCode::None, {"TopBar/MainMenuButton", "PauseMenu/MainMenu"}}};
    Boot();
    for (const auto& [secondsAfter, key, buttons] : ways) {
        EarnTheLastMark(secondsAfter);
        if (key != KeyCode::None) engine::Driver::PressKey(key);
        for (const char* button : buttons) {
            EXPECT_EQ(engine::Driver::Click(button), "");
            engine::Driver::RunSeconds(1.0);
        }
        // Here the way out isn't held back: the state has changed already, and the news comes in
        // another pop-up than the one inside the run.
        EXPECT_NE(State(), GameState::SIM);
        EXPECT_TRUE(TellsOfChallenges()) << buttons.back();
        EXPECT_EQ(engine::Driver::Click("PopUpWarning/OkButton"), "");
        engine::Driver::RunSeconds(1.0);
        EXPECT_FALSE(TellsOfChallenges());
    }
}

TEST_F(CampaignPlay, OneMessageTellsAllThatAMarkHasOpened) {
    const std::string secret = "And over the last hill, a new world is waiting for you: Clockwork City.";
    // The level played gets its best grade in the run. For "3m12" without "5m1", the third world
    // becomes complete and opens its challenges, but the secret world stays closed. With only
    // "6m1" missing, the five other worlds are complete, so the secret one opens. The number 92 is
    // 6 * 12 levels plus 5 * 4 challenges. Empty news means that no message may appear.
    const struct {
        std::string played, missing;  // all other levels have all marks
        std::string news;
    } cases[] = {{"3m12", "5m1", "4\u00a0challenges are now open in Golden Savanna."},
                 {"3m12", "", "92\u00a0bridges, and not one mark is missing!"},
                 {"3c4", "", "92\u00a0bridges, and not one mark is missing!"},
                 {"3m12", "6m1", secret},
                 {"6m12", "3c4", ""},
                 {"3c4", "3c1", ""},
                 {"3m12", "3m1", ""}};
    Boot();
    FakeCampaign::Make();
    for (const auto& [played, missing, news] : cases) {
        Campaign::m_CampaignProgress.Reset();
        for (const auto* levels : {&CampaignWorlds::m_AllLevels, &CampaignWorlds::m_AllChallengeLevels})
            for (const CampaignLevel* level : *levels)
                if (level->m_Id != played && level->m_Id != missing)
                    FakeCampaign::Complete({*level}, CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
        // Each level of this catalogue uses the first level's file, so the same reference bridge
        // passes whichever one is played.
        ASSERT_TRUE(Campaign::LoadLevel(CampaignWorlds::GetLevelFromId(played)));
        GoTo(GameState::BUILD);
        PassFirstLevel();
        EXPECT_EQ(engine::Driver::Click("LevelComplete/RetryButton"), "");
        engine::Driver::RunSeconds(1.0);
        // After the click, only an open message keeps the game in the run. In any other state
        // there is no message to read.
        const std::string text =
            State() == GameState::SIM ? engine::Driver::TextOf("PopUpMessage/Message") : "";
        EXPECT_EQ(text.empty(), news.empty()) << played << missing << text;
        EXPECT_NE(text.find(news), std::string::npos) << text;
        // Click returns an empty text when it worked, so the button must be there exactly when
        // there is news. Pressing it also lets the retry go on.
        EXPECT_EQ(engine::Driver::Click("PopUpMessage/OkButton").empty(), !news.empty());
        EXPECT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    }
}

TEST_F(CampaignPlay, WhatWasEarnedIsThereTomorrow) {
    PlayYesterday();
    Boot();
    OpenLevel("1-01");
    EXPECT_EQ(FirstGrade(), CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
    EXPECT_TRUE(HasReferenceBridge());
    // The cost is calculated from the bridge in the level, so this relies on the auto-save having
    // been restored when the level was opened.
    EXPECT_EQ(SlotBudget(ReservedSlot::BUDGET_PERFECTION), engine::RoundToInt(Budget::CalculateBridgeCost()));
    // This value was only set in the process that was killed, so it must come from the file.
    EXPECT_EQ(Profile::m_MusicVolume, 11);
    EXPECT_TRUE(AchievementData::HasUnlocked(AchievementData::Achievement::PineMountains_Complete));
}

class CampaignDamage : public CampaignPlay, public testing::WithParamInterface<int> {};

// Cuts one file in half. All others must still be read.
TEST_P(CampaignDamage, OneCutFileCostsNoOther) {
    // The parameter picks the file to cut: 0 for the settings, 1 for the progress, 2 for the
    // bridge.
    const char* files[] = {"Profiles/DefaultProfile", "Profiles/DefaultProfileProgress",
                           "SaveSlots/1-01/1-01~AutoSave.slot"};
    PlayYesterday();
    const std::string whole = PlayerFiles::Read(files[GetParam()]);
    PlayerFiles::Write(files[GetParam()], whole.substr(0, whole.size() / 2));
    Boot();
    OpenLevel("1-01");
    EXPECT_EQ(Profile::m_MusicVolume == 11, GetParam() != 0);
    // the settings contain a copy of the progress
    EXPECT_EQ(FirstGrade(), CampaignLevelStatus::UNDER_BUDGET_NO_BREAKS);
    EXPECT_EQ(HasReferenceBridge(), GetParam() != 2);
    // The slot with the cheapest bridge is a file of its own that is not among those cut, so it
    // must be there in all three cases.
    EXPECT_GT(SlotBudget(ReservedSlot::BUDGET_PERFECTION), 0);
}
// The end of the range is excluded, which gives 0, 1 and 2, one for each file.
INSTANTIATE_TEST_SUITE_P(, CampaignDamage, testing::Range(0, 3));

// Values outside of their enums, as a damaged file or one of a newer version may contain.
TEST_F(CampaignPlay, NumbersThatNameNothingStopNoPlay) {
    // Covers numbers above and below the valid ones, an unknown level and achievement, an unknown
    // kind of binding, and a known kind with an unknown key.
    PlayerFiles::Write("Profiles/DefaultProfile", R"({"m_Language": 99, "m_PointOfViewType": 99,
        "m_ArcShape": 99, "m_PipOption": 99, "m_PipLocation": -1, "m_VsyncCount": -1, "m_MasterVolume": -7,
        "m_LastLoadedCampaignLevelId": "gone", "m_LocalAchievementIDsUnlockedList": {"99": -1},
        "m_Bindings": [{"m_BindingType": 999}, {"m_BindingType": "UNDO", "m_KeyCode": 99999999}]})");
    PlayerFiles::Write("Profiles/DefaultProfileProgress",
                       R"({"m_CampaignLevels": {"mPost": {"m_Status": 9}}})");
    Boot();
    OpenLevel("1-01");
    PassFirstLevel();
    // The entry with the unknown grade must survive loading and still count as completed after
    // another level was passed.
    EXPECT_TRUE(Campaign::m_CampaignProgress.HasCompletedLevel("mPost"));
}

// The number of joints is there, but no joints.
TEST_F(CampaignPlay, AnAutoSaveWithoutAWholeBridgeIsNone) {
    ASSERT_TRUE(Slots::Write("1-01", "1-01~AutoSave.slot", AutoSaveFile({10, 0, 0, 0, 99})));
    Boot();
    // No level is opened by the test, so the start itself must get as far as building, with an
    // empty level.
    EXPECT_EQ(State(), GameState::BUILD);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
}

TEST_F(CampaignPlay, ASlotSavedDuringARunHoldsTheBridgeFromBefore) {
    Boot();
    OpenLevelWithBridge("1-01");
    // Taken before the run, since the simulation moves the bridge. The slot must contain exactly
    // these bytes and not the state after 1.5 seconds.
    const engine::Bytes before = BridgeSave::SerializeBinary();
    StartRun();
    engine::Driver::RunSeconds(1.5);
    ASSERT_TRUE(Slots::SaveReserved("1-01", ReservedSlot::AUTOSAVE));
    EXPECT_EQ(Slots::LoadSlot("1-01", "1-01~AutoSave.slot")->m_Bridge, before);
}

// Two slots keep the cheapest bridge: one for bridges that broke and passed, one for those without a break.
// Numbers are costs.
TEST_F(CampaignPlay, TheCheapestBridgesAreKept) {
    // In the first case, a bridge for 4000 that broke isn't kept, although it beats the 4500,
    // because an unbroken one for 3900 exists. In the second, 4000.5 is stored as 4000 and
    // replaces 4500. In the fourth, an unbroken bridge for 3800 makes the broken one for 3900
    // pointless, so that slot goes. In the fifth, the broken one for 3700 is cheaper and stays.
    const struct {
        int breaking, perfect;  // costs of the bridges kept before; 0 means that there is no such slot
        float cost;
        int breaks, breakingAfter, perfectAfter;
    } cases[] = {
        {4500, 3900, 4000.0f, 1, 4500, 3900}, {4500, 5000, 4000.5f, 1, 4000, 5000},
        {4000, 0, 4100.0f, 2, 4000, 0},       {3900, 0, 3800.0f, 0, 0, 3800},
        {3700, 0, 3800.0f, 0, 3700, 3800},    {0, 3700, 3800.0f, 0, 0, 3700},
    };
    Boot();
    // A saved slot takes its budget from the current bridge cost, so the cost is set first.
    // Deleting comes before saving so that 0 really leaves no slot, even if the case before had
    // one.
    const auto put = [](ReservedSlot slot, int budget) {
        Budget::m_BridgeCost = static_cast<float>(budget);
        Slots::DeleteReserved("1-01", slot);
        EXPECT_TRUE(budget == 0 || Slots::SaveReserved("1-01", slot));
    };
    for (const auto& given : cases) {
        put(ReservedSlot::BUDGET, given.breaking);
        put(ReservedSlot::BUDGET_PERFECTION, given.perfect);
        Budget::m_BridgeCost = given.cost;
        Campaign::UpdateBudgetSaves(given.breaks);
        EXPECT_EQ(SlotBudget(ReservedSlot::BUDGET), given.breakingAfter) << &given - cases;
        EXPECT_EQ(SlotBudget(ReservedSlot::BUDGET_PERFECTION), given.perfectAfter) << &given - cases;
    }
    // An unbroken bridge for 2000 would normally replace the perfect one for 3700 and remove this
    // one for 3000. As the new slot can't be written, the old one must not be removed either.
    put(ReservedSlot::BUDGET, 3000);
    Budget::m_BridgeCost = 2000.0f;
    {
        // The limit ends with this block, before the slots are read again.
        const PlayerFiles::FullDisk full;
        Campaign::UpdateBudgetSaves(0);
    }
    EXPECT_EQ(SlotBudget(ReservedSlot::BUDGET), 3000);
}

TEST_F(CampaignPlay, LoadingALevelMakesItCurrentOrChangesNothing) {
    Boot();
    FakeCampaign::Make();
    ASSERT_TRUE(Campaign::LoadLevel(CampaignWorlds::GetLevelFromId("5m11")));
    StartRun();
    EXPECT_TRUE(Campaign::LoadNextLevel());
    EXPECT_TRUE(RunUntil([] { return State() == GameState::BUILD; }));
    // All levels of this catalogue have the same name.
    EXPECT_EQ(Campaign::GetCurrentLayoutName(), "5-12 Hot Feet");
    // The next level would be in the secret world, which is closed because the other levels aren't
    // completed.
    EXPECT_FALSE(Campaign::LoadNextLevel());

    ASSERT_TRUE(Campaign::LoadLevel(CampaignWorlds::GetLevelFromId("2c2")));
    // The file doesn't exist, so loading fails after the level itself has been found.
    CampaignWorlds::GetLevelFromId("2c1")->m_Filename = "Gone.layout";
    EXPECT_FALSE(Campaign::LoadPreviousLevel());
    EXPECT_EQ(TakeLogged("Could not load: Gone.layout"), 1);
    // The failed attempt must not leave an entry in the progress.
    EXPECT_FALSE(Campaign::m_CampaignProgress.GetCampaignLevelState("2c1"));
    EXPECT_EQ(Campaign::GetCurrentLevelId(), "2c2");
    // The last challenge and the last main level are remembered separately, so loading "2c2"
    // leaves "5m12" in place.
    EXPECT_EQ(Profile::m_LastLoadedCampaignChallengeLevelId, "2c2");
    EXPECT_EQ(Profile::m_LastLoadedCampaignLevelId, "5m12");
}

TEST_F(CampaignPlay, TheLevelThatWasTriedLastIsKnownTomorrow) {
    Boot();
    OpenLevel("1-02");
    StartRun();
    // Empties the value in memory, so that after loading it can only come from the file. Starting
    // the run must therefore have saved it.
    const std::string tried = std::exchange(Profile::m_LastLoadedCampaignLevelId, "");
    EXPECT_EQ(tried, Campaign::GetCurrentLevelId());
    ASSERT_TRUE(Profile::Load());
    EXPECT_EQ(Profile::m_LastLoadedCampaignLevelId, tried);
    // A tutorial must not take the place of the level that was tried last.
    CampaignTutorial::Load(TutorialType::Basic);
    EXPECT_EQ(Profile::m_LastLoadedCampaignLevelId, tried);
}

TEST_F(CampaignPlay, TimeCountsInTheLevelUntilItIsPassed) {
    Boot();
    // Returns by how much the current level's time grows in half a second. The level needs an
    // entry in the progress, as at() doesn't create one.
    const auto counted = [] {
        const CampaignLevelState& state =
            Campaign::m_CampaignProgress.m_State.at(Campaign::GetCurrentLevelId());
        const float before = state.m_ElapsedSeconds;
        engine::Driver::RunSeconds(0.5);
        return state.m_ElapsedSeconds - before;
    };
    EXPECT_NEAR(counted(), 0.5f, 0.02f);
    GoTo(GameState::MAIN_MENU);
    EXPECT_EQ(counted(), 0.0f);
    OpenLevel("1-01");
    PassFirstLevel();
    // The time must stand still even though the level is still open.
    EXPECT_EQ(counted(), 0.0f);
}

// When the level is opened, its bridge is still being downloaded from the cloud.
class CampaignCloud : public CampaignPlay {
  protected:
    void SetUp() override {
        // The cloud answers at once during the start, so that the sign-in doesn't hold it up. Only
        // then are answers held back, which leaves the download of the bridge pending when the
        // level is opened.
        m_Cloud.answersAtOnce = true;
        WriteProfileOfReturningPlayer();
        // The time is in the future, so the cloud's copy is newer than any local one.
        m_Cloud.files["1-01~AutoSave.slot"] = {AutoSaveFile(FirstReferenceBridge().SerializeBinary()),
                                               "$1 AutoSave", engine::Time::UtcTicks() * 2};
        Boot();
        m_Cloud.answersAtOnce = false;
        OpenLevel("1-01");
        // If no download were pending, the tests below would prove nothing. A failure here keeps
        // their bodies from running.
        ASSERT_TRUE(Campaign::m_AutoSaveLoadingAsync);
    }
    // Delivers what is pending. The flag must be cleared whatever becomes of the bridge, also
    // after an error or in another level.
    void Answer() {
        m_Cloud.Settle();
        EXPECT_FALSE(Campaign::m_AutoSaveLoadingAsync);
    }
    FakeGameServices m_Cloud;
};

TEST_F(CampaignCloud, ItArrivesInItsLevelAndIsThenKnown) {
    Answer();
    EXPECT_TRUE(HasReferenceBridge());
    GoTo(GameState::MAIN_MENU);
    // The bridge must be there right after loading, without another answer from the cloud.
    Campaign::LoadLevel(CampaignWorlds::m_AllLevels[0]);
    EXPECT_TRUE(HasReferenceBridge());
}

TEST_F(CampaignCloud, ItLandsInNoOtherLevel) {
    // Leaves the level while its bridge is still on its way.
    ASSERT_TRUE(Campaign::LoadNextLevel());
    Answer();
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
}

TEST_F(CampaignCloud, ItDisturbsNoRun) {
    // The run starts with an empty level, and a bridge that arrives now must not be put into the
    // simulation.
    StartRun();
    Answer();
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
}

TEST_F(CampaignCloud, TheLocalOneServesWhenItFails) {
    // Written after the level was opened, so only the handling of the failed download can bring
    // this bridge in.
    ASSERT_TRUE(Slots::Write("1-01", "1-01~AutoSave.slot", m_Cloud.files["1-01~AutoSave.slot"].bytes));
    // The request has been made already; this changes how it will be answered.
    m_Cloud.status = engine::CloudStatus::TimeoutError;
    Answer();
    EXPECT_TRUE(HasReferenceBridge());
}

}  // namespace
