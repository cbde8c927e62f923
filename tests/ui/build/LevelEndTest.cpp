/*
 * Brings runs to their end and checks the two windows that follow: their words and marks, where
 * their buttons and keys lead, and the replay inside them. Some tests write the outcome straight
 * into the global state of the simulation and open the window themselves, while others drive a
 * real run with TryBridge and wait for the window to appear. The windows build their text from
 * that state when they open, so it has to be in place before Open; a change of language afterwards
 * needs RefreshTexts.
 */
#include "bridge/Budget.h"
#include "bridge/edges/StressSamples.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/platform/Driver.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Texts.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/RawImage.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Slider.h"
#include "foundation/GameManager.h"
#include "foundation/GameState.h"
#include "level/Sandbox.h"
#include "online/workshop/Workshop.h"
#include "progress/Campaign.h"
#include "sim/GameStateSim.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "tests/ui/build/Valley.h"
#include "ui/PanelHelpers.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/results/Panel_LevelComplete.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/build/results/Panel_Replay.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/menus/ActivePanels.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "view/AsyncCapture.h"
#include "view/Cameras.h"

namespace Driver = engine::Driver;

// The windows that end a run: Panel_LevelComplete and Panel_LevelFailed.
class LevelEndTest : public Valley {
  protected:
    static Panel_LevelComplete& Complete() { return *Ui().m_LevelComplete; }
    // Opens one of them over a paused run.
    template <class Dialog>
    static void OpenOverRun(Dialog& dialog) {
        StartRun();
        // A paused run can't come to an end of its own and open a second window over the one under
        // test.
        Ui().m_TopBar->OnPauseSim();
        dialog.Open();
        Driver::RunSeconds(0.3);
    }
};

TEST_F(LevelEndTest, MarksAndWordsFollowTheGrade) {
    OpenValley();
    // The budget is $4,500. Stress is rounded down, so that only a piece at its limit shows 100%.
    const struct {
        // The expected words follow from the numbers: 4810 - 4500 gives $310 over, while exactly
        // 4500 still counts as under budget. Stress 0.87654 becomes 87.6%, and 0.9999 stays at
        // 99.9%. Once a piece has broken, the number of broken pieces takes the place of the
        // stress. The mark for an unbroken bridge also needs the budget to be kept, so the first
        // run doesn't get it in spite of 0 breaks.
        int cost, breaks;
        float stress;
        bool underBudget, unbroken;
        const char* text;
    } runs[] = {{4810, 0, 0.87654f, false, false, "Across, but $310 over budget.\nHighest stress: 87.6%"},
                {4501, 2, 1.0f, false, false, "Across, but $1 over budget.\n2 pieces broke on the way."},
                {4500, 1, 1.0f, true, false, "Across, and under budget!\n1 piece broke on the way."},
                {4500, 0, 0.9999f, true, true, "Under budget, and not a crack!\nHighest stress: 99.9%"},
                {4500, 0, 1.0f, true, true, "Under budget, and not a crack!\nHighest stress: 100.0%"}};
    for (const auto& run : runs) {
        GameStateSim::m_LevelPassed = true;
        GameStateSim::m_BudgetUsed = run.cost;
        GameStateSim::m_NumBridgeBreaks = run.breaks;
        StressSamples::m_MaxStressNormalized = run.stress;
        Complete().Open();
        EXPECT_EQ(Complete().m_MaxStress->Text(), run.text);
        EXPECT_EQ(Complete().m_UnderBudgetIcon->IsActive(), run.underBudget);
        EXPECT_EQ(Complete().m_UnderBudgetUnbreakingIcon->IsActive(), run.unbroken);
        EXPECT_FALSE(IsShown(*Complete().m_NextLevelButton));
        EXPECT_FALSE(IsShown(*Complete().m_ReplayPanel));
        Complete().Close();
    }

    // An unlimited budget was kept, too.
    Budget::m_CashBudget = Budget::UNLIMITED_CASH_BUDGET;
    // The results of the last run in the table still stand, which is where the 100.0% comes from.
    Complete().Open();
    EXPECT_EQ(Complete().m_MaxStress->Text(), "The budget is unlimited.\nHighest stress: 100.0%");
    EXPECT_TRUE(Complete().m_UnderBudgetIcon->IsActive());
    EXPECT_EQ(Complete().m_UnderBudgetIcon->Get<engine::CanvasGroup>()->m_Alpha, 1.0f);
}

TEST_F(LevelEndTest, AFailureShowsWhatWasCollectedAndThenPointsToTheTip) {
    // Two cars and no bridge:
    // the first stops at its flag, the second takes its star and then falls into the gap.
    OpenLevelText(R"({
        "m_ThemeStubKey": "PineMountains",
        "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend"},
                               {"m_Pos": [8, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}],
        "m_Vehicles": [{"m_Pos": [-9, 5.12], "m_PrefabName": "CompactCar", "m_Mass": 400, "m_Guid": "first",
                        "m_TargetSpeed": 4, "m_Acceleration": 5, "m_DesiredAcceleration": 5},
                       {"m_Pos": [-3, 5.12], "m_PrefabName": "CompactCar", "m_Mass": 400, "m_Guid": "second",
                        "m_TargetSpeed": 2, "m_Acceleration": 5, "m_DesiredAcceleration": 5,
                        "m_CheckpointGuids": ["star"]}],
        "m_Checkpoints": [{"m_Pos": [-0.5, 6], "m_PrefabName": "CheckpointStar", "m_VehicleGuid": "second",
                           "m_Guid": "star"}],
        "m_VehicleStopTriggers": [
            {"m_Pos": [-7, 5.12], "m_Height": 3, "m_PrefabName": "VictoryFlag", "m_StopVehicleGuid": "first"},
            {"m_Pos": [11, 5.12], "m_Height": 3, "m_PrefabName": "VictoryFlag", "m_StopVehicleGuid": "second"}],
        "m_EventTimelines": [{"m_Stages": [{"m_Units": [{"m_Guid": "first"}, {"m_Guid": "second"}]}]}]
    })");
    const auto fail = [] {
        EXPECT_EQ(TryBridge(), Outcome::Failed);
        EXPECT_TRUE(RunUntil([] { return CanClick("LevelFailed/RetryButton"); }));
        Driver::RunSeconds(0.3);
        EXPECT_EQ(engine::CheckInterface(), Names{});
        return TextOf("FailReasonText");
    };
    const std::string flag = "<sprite name=\"flag-checkered\">", star = "<sprite name=\"star\">";
    const std::string text = fail();
    EXPECT_NE(text.find("\nA1 " + GameUI::MarkupForGreen(flag) + "   A2 " + GameUI::MarkupForGreen(star)),
              std::string::npos);
    EXPECT_FALSE(text.ends_with(GameUI::MarkupForGreen(flag)));  // the second car has missed its flag

    // The tip is offered after the second failure.
    OpenLevel("1-01");
    fail();
    // This is the second failure in a row, but the first in this level: the count that leads to
    // the tip doesn't include the failure in the level before.
    EXPECT_FALSE(CanClick("LevelFailed/TipsButton"));
    StopRun();
    fail();
    Click("LevelFailed/TipsButton");
    Driver::RunSeconds(0.3);
    Click("Tip/OK");
    Driver::RunSeconds(0.5);
    Driver::PressKey(engine::FunctionKey(1));
    Driver::RunSeconds(0.3);
    EXPECT_TRUE(CanClick("Tip/OK")) << "F1 opens the same tip";
}

TEST_F(LevelEndTest, AShipThatComesTooLateAndACarThatIsLostAfterItsFlagAreNamed) {
    OpenValley(R"("m_Budget": {"m_CashBudget": 4500},
        "m_ZedAxisVehicles": [{"m_Pos": [4, 3], "m_PrefabName": "Sailboat", "m_Guid": "boat"}])");
    // The boat sets off when the car has arrived, which decides the run.
    EventTimelines::m_Timelines[0]->AddStage()->AddUnit(ZedAxisVehicles::m_Vehicles[0]->Object(),
                                                        EventUnitType::ZED_AXIS_VEHICLE);
    Click("AutoTriangulateSelectedButton");
    BuildDeck();
    Click("WoodButton");
    BuildTruss();
    EXPECT_EQ(TryBridge(), Outcome::Passed);
    // Has to come after the outcome, so that the run still counts as passed, and before the window
    // opens, because the remark about the lost car is part of the text written then.
    Vehicles::m_Vehicles[0]->DisableRendering();  // as if it had sunk
    EXPECT_TRUE(RunUntil([] { return IsShown(Complete()); }));
    Driver::RunSeconds(0.3);
    for (const char* words : {"comes too late: the last flag has already been reached.\n",
                              "got a little carried away celebrating."})
        EXPECT_NE(Complete().m_MaxStress->Text().find(words), std::string::npos) << words;
    for (const std::string& language : engine::Texts::Languages()) {
        // The window is already open, so its words change only with RefreshTexts. Each language is
        // then checked for its own lengths of text.
        engine::Texts::SetLanguage(language);
        Complete().RefreshTexts();
        Driver::RunFrames();
        EXPECT_EQ(engine::CheckInterface(), Names{}) << language;
        const auto place = [](const engine::Widget& widget) { return widget.GetElement().PixelRect(); };
        // The y of the text is its lower edge and Max().y the upper edge of the button, so more
        // than 8 pixels have to stay free between them.
        EXPECT_GT(place(*Complete().m_MaxStress).y, place(*Complete().m_RetryButton).Max().y + 8.0f)
            << "the card is too small for its text: " << language;
    }
}

TEST_F(LevelEndTest, ARunThatDoesntCountSaysWhy) {
    const struct {
        void (*spoil)();
        std::string reason;
    } cases[] = {
        {[] { Budget::m_RoadBudget = 3; }, "Your bridge uses more of this than the level offers: Road"},
        {[] { Budget::m_CashBudget = 100; }, "The bridge costs more than twice the budget."},
        {[] {
             // The same budget of 100 as in the case before, which alone would make the bridge too
             // expensive. Forcing unlimited budgets replaces that reason.
             Budget::m_CashBudget = 100;
             Budget::MaybeApplyForcedBudgets(true, true);
         },
         "The budget is unlimited."},
        {[] {
             // The deck already has a joint at this place. The name lets the test find the second
             // one again after the loop.
             BridgeJoints::CreateJoint({2.1f, 5.0f}, "twin");
         },
         "Two joints sit on the same spot."}};
    for (const auto& [spoil, reason] : cases) {
        OpenValley();
        BuildDeck();
        // Comes after the deck, so that building isn't hindered by the small budgets, and before
        // the run, at whose start the bridge is judged.
        spoil();
        StartRun();
        GameStateSim::m_LevelPassed = true;
        Complete().Open();
        Driver::RunSeconds(0.3);
        EXPECT_EQ(Complete().m_MaxStress->Text(),
                  GameUI::MarkupForYellow("This one doesn't count.") + "\n" + reason);
        EXPECT_LT(Complete().m_PassIcon->Get<engine::CanvasGroup>()->m_Alpha, 0.5f)
            << "the mark isn't earned, and has to be faded";
        for (const std::string& language : engine::Texts::Languages()) {
            engine::Texts::SetLanguage(language);
            Complete().RefreshTexts();
            Driver::RunFrames();
            EXPECT_EQ(engine::CheckInterface(), Names{});
        }
        engine::Texts::SetLanguage("en");
        StopRun();
        EXPECT_EQ(Driver::MoveOver("TopBar/CheatImage"), "");
        Driver::RunFrames(2);
        EXPECT_TRUE(Shows(GameUI::MarkupForYellow("This one doesn't count.") + "\n" + reason));
    }
    // Without the second joint on the same spot, the next
    // change to the bridge (here an undo) removes the mark.
    BridgeJoints::FindByGuid("twin")->Object().SetActive(false);
    Driver::PressKey(engine::LetterKey('Z'));
    Driver::RunFrames(2);
    EXPECT_NE(Driver::MoveOver("TopBar/CheatImage"), "");

    // A run that finds nothing wrong removes the mark, and
    // also the explanation under a mouse that rests on it.
    OpenValley();
    BuildDeck();
    Budget::m_RoadBudget = 3;
    StartRun();
    StopRun();
    // Lifts the limit without changing the bridge, so the mark from the first run stays and can
    // still be pointed at. The mouse then rests there while the second run judges the bridge anew.
    Budget::m_RoadBudget = Budget::UNLIMITED_MATERIAL_BUDGET;
    EXPECT_EQ(Driver::MoveOver("TopBar/CheatImage"), "");
    Driver::RunFrames(2);
    EXPECT_TRUE(Ui().m_ToolTip->IsActiveAndEnabled());
    StartRun();
    Driver::RunFrames(2);
    EXPECT_FALSE(Ui().m_ToolTip->IsActiveAndEnabled()) << Ui().m_ToolTip->m_Text->Text();
}

TEST_F(LevelEndTest, KeysLeadBackToBuildingAndNoFurther) {
    OpenValley();
    for (const auto key : {engine::KeyCode::Escape, engine::KeyCode::Return, engine::KeyCode::Space}) {
        for (const bool passed : {true, false}) {
            passed ? OpenOverRun(Complete()) : OpenOverRun(*Ui().m_LevelFailed);
            Driver::PressKey(key);
            Driver::PressKey(engine::KeyCode::Return);  // the window is still closing
            Driver::RunSeconds(2.0);
            // If the closing window let the second Return through, the game could have left
            // building again by the time of this check.
            EXPECT_EQ(State(), GameState::BUILD) << static_cast<int>(key) << passed;
            EXPECT_TRUE(ActivePanels::None());
        }
    }
}

TEST_F(LevelEndTest, InTheCampaignTheWayLeadsOnOrToItsMenu) {
    OpenLevel("1-01");
    const std::string next = Campaign::GetNextLayoutFilename();
    OpenOverRun(Complete());
    Click("NextLevelButton");
    Driver::Press();  // as in a double click; the next level must not take it
    Driver::Release();
    Driver::RunSeconds(2.0);
    EXPECT_EQ(Campaign::GetCurrentLayoutFilename(), next);
    EXPECT_EQ(State(), GameState::BUILD);

    Ui().m_LevelInfo->Object().SetActive(false);
    OpenOverRun(*Ui().m_LevelFailed);
    Click("LevelFailed/ExitButton");
    Driver::RunFrames();
    EXPECT_EQ(State(), GameState::MAIN_MENU);
}

TEST_F(LevelEndTest, AnUnsavedLevelIsLeftOnlyAfterAsking) {
    OpenValley();
    Sandbox::m_UnsavedChanges = true;
    OpenOverRun(Complete());
    EXPECT_FALSE(IsShown(*Complete().m_LevelNameText)) << "the level isn't saved, and so has no name yet";
    Click("LevelComplete/ExitButton");
    Click("PopUpMessage/CancelButton");
    Click("LevelComplete/ExitButton");
    // Cancel has led back to the window, and the second click on Exit asks again. While the
    // question is open, the run still stands.
    EXPECT_EQ(State(), GameState::SIM);
    Click("PopUpMessage/OkButton");
    Driver::RunFrames();
    EXPECT_EQ(State(), GameState::MAIN_MENU);
}

TEST_F(LevelEndTest, AWorkshopLevelIsEndorsedAndLeftForTheWorkshop) {
    OpenValley();
    GameManager::SetGameMode(GameMode::WORKSHOP);
    Workshop::m_LastPlayedWorkshopItem = std::make_shared<ResponseData::Item>();
    Workshop::m_LastPlayedWorkshopItem->endorsments = 41;
    OpenOverRun(Complete());
    Click("LevelComplete/EndorseButton");
    EXPECT_EQ(Complete().m_EndorsementsText->Text(), "42");
    EXPECT_EQ(engine::CheckInterface(), Names{});
    Click("LevelComplete/ExitButton");
    EXPECT_TRUE(Ui().m_Workshop->IsActiveAndEnabled());
    // Unlike in the other modes tested here, leaving opens the workshop over the run, and the main
    // menu isn't entered.
    EXPECT_EQ(State(), GameState::SIM);
}

// A recording for the test of replays: ten frames of one pixel, whose red value is their index.
struct RingCapture : AsyncCapture {
    FIELDS(RingCapture)
    const Frame* GetFrame(int index) const override { return &(frame = {static_cast<uint8_t>(index), 0, 0}); }
    // There is only this one frame. GetFrame overwrites it on each call and returns its address,
    // so a result is good only until the next call; `mutable` allows this in a const method.
    mutable Frame frame;
};
FIELDS_OF(RingCapture)

TEST_F(LevelEndTest, AReplayPlaysTheRingBetweenItsMarkers) {
    OpenValley();
    auto& capture = engine::SceneObject::Make("Capture").Add<RingCapture>();
    capture.m_AsyncCaptureQualityPreset = {1, 1, 10};
    // Five frames have been recorded, and lie in the slots 7, 8, 9, 0 and 1 of the ring buffer.
    capture.m_MaxFrames = 10;
    // Frame i of the recording lies in slot (7 + i) % 10, so the five frames wrap around the end:
    // i = 3 gives slot 0.
    capture.m_StartIndex = 7;
    capture.m_NumFrames = 5;
    // Has to be set before the window opens, which looks for a recording to decide whether to show
    // the replay and how high to be.
    Cameras::m_AsyncCapture = &capture;
    Ui().m_LevelFailed->Open();
    EXPECT_EQ(Ui().m_LevelFailed->m_Root->Size().y, 420.0f);  // higher than without a replay

    Panel_Replay& replay = *Ui().m_LevelFailed->m_ReplayPanel;
    // Notes the slot on the picture whenever it changes, until the replay stops. The replay must
    // already be playing: it starts by itself with the window, and later by the click. The slot is
    // noted before IsPlaying is asked, so the frame left standing at the end is in the list too.
    const auto play = [&] {
        std::vector<int> slots;
        RunUntil([&] {
            const int slot = replay.rawImage->m_Texture->Pixels()[0];
            if (slots.empty() || slots.back() != slot) slots.push_back(slot);
            return !replay.IsPlaying();
        });
        return slots;
    };
    // At its end the replay shows its first frame again.
    EXPECT_EQ(play(), std::vector({7, 8, 9, 0, 1, 7}));

    // The start marker can't pass the last frame but one, nor the end marker stand before it.
    replay.timelineFrom->SetValue(4.0f);
    // With five frames the positions run from 0 to 4. The start marker asks for 4 and is held at
    // 3; the end marker asks for 0 and is held at 4, one behind the start.
    replay.timelineTo->SetValue(0.0f);
    EXPECT_EQ(replay.timelineFrom->Value(), 3.0f);
    EXPECT_EQ(replay.timelineTo->Value(), 4.0f);
    Click("PlayFromTimeline");
    // Positions 3 and 4 are the slots 0 and 1, and then the first of them is shown again.
    EXPECT_EQ(play(), std::vector({0, 1, 0}));

    capture.m_NumFrames = 1;
    // One frame is no film: the markers need two different positions, so no replay is offered.
    EXPECT_FALSE(replay.Show(true));
}
