/*
 * Plays the basic and the hydraulics tutorial with simulated input, and checks what each stage
 * shows, accepts and refuses, and what is restored afterwards. Start opens level 1-01 and loads a
 * tutorial over it, PlayTo does what each stage asks until a given stage or the closing message,
 * and ExpectPassed checks the outcome. Many tests stop PlayTo at a stage, try something there and
 * then play on. PlayTo can't go back: it returns at once if the stage is already reached. Code in
 * beforeEachStep runs ahead of each step.
 */
#include "tests/progress/Tutorial.h"

#include "bridge/Bridge.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/core/Random.h"
#include "engine/platform/Screen.h"
#include "engine/text/Texts.h"
#include "engine/ui/InterfaceCheck.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameManager.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "input/GameInput.h"
#include "progress/AchievementData.h"
#include "progress/Campaign.h"
#include "progress/Profile.h"
#include "progress/ProfileProxy.h"
#include "tests/physics/world/SimulationHash.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/help/Panel_CampaignTutorial.h"

namespace Driver = engine::Driver;

namespace {

TEST_F(Tutorial, ANewPlayerIsLedThroughTheBasicsAndIntoTheFirstLevel) {
    // Start isn't called, because the game itself has to lead a new player into the tutorial. The
    // level's description and a message lie over it and are closed first.
    Settle();
    Click("LevelInfo/Cancel");
    Settle();
    Click("PopUpMessage/OkButton");
    Settle();
    // Checks the interface ahead of every step, so a problem is reported with the stage in which
    // it appears.
    beforeEachStep = [] { EXPECT_EQ(engine::CheckInterface(), std::vector<std::string>{}) << Stage(); };
    {
        // Ends with the block, so it covers the tutorial and not the level that follows.
        const HashedRun hashed("TutorialNew");
        // Stages 9 and 10 ask for nothing, so they don't appear here.
        EXPECT_EQ(PlayTo(), (std::vector{0, 1, 2, 3, 4, 5, 6, 7, 8, 11, 12, 13, 14, 15, 16, 17}));
    }
    ExpectPassed();
    EXPECT_TRUE(AchievementData::HasUnlocked(AchievementData::Achievement::BeatLevel_Tutorial));
    Click("PopUpMessage/OkButton");
    Settle();
    EXPECT_EQ(Campaign::GetCurrentLayoutFilename(), "1-01.layout");
    EXPECT_FALSE(CanClick("LevelInfo/Cancel")) << "the player has read it before the tutorial";
    // Nothing of the tutorial may remain in the level: no hints, no edges and no changed speed.
    EXPECT_FALSE(CampaignTutorial::Hints());
    EXPECT_TRUE(BridgeEdges::m_Edges.empty());
    EXPECT_EQ(Bridge::m_SimulationSpeedIndex, Bridge::DEFAULT_SIMULATION_SPEED_INDEX);
}

TEST_F(Tutorial, TheFirstArrowLeadsFromPieceToPiece) {
    Start(TutorialType::Basic);
    // Stage 0 asks for the road material. Stage 1 is the one in which the pieces are drawn.
    PlayTo(1);
    const auto* overlay = GameUI::m_Instance->m_CampaignTutorial->Object().FindChild("AtFirstAnchor");
    // Each piece is 2 metres long and ends where the next begins: (2, 5) to (4, 5), then to (6,
    // 5), then to (8, 5). The marker has to move on after each drag.
    for (const Vector2 start : {Vector2(2.0f, 5.0f), {4.0f, 5.0f}, {6.0f, 5.0f}}) {
        Settle();
        EXPECT_EQ(overlay->Get<TutorialMarker>()->m_WorldPoint, start);
        Drag(start, start + Vector2(2.0f, 0.0f));
    }
}

TEST_F(Tutorial, TheDrawbridgeOpensForTheBoatAndCarriesTheCar) {
    engine::Screen::SetSize(1680, 720);  // on this screen the tutorial has the least space
    Start(TutorialType::Hydraulics);
    // These edges are there before the player's first step.
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 38);
    {
        const HashedRun hashed("TutorialHydraulics");
        EXPECT_EQ(PlayTo(), (std::vector{0, 1, 2, 3, 4, 5, 6, 7}));
    }
    ExpectPassed();
    Click("PopUpMessage/OkButton");
    Settle();
    // The basic tutorial leads on to level 1-01, but this one ends in the main menu.
    EXPECT_EQ(State(), GameState::MAIN_MENU);

    // A second player starts with an empty bridge.
    CampaignTutorial::Load(TutorialType::Hydraulics);
    Settle();
    EXPECT_EQ(Stage(), 0);
    // The pistons of the first run must be gone, or the second player would find the work already
    // done.
    EXPECT_TRUE(Pistons::m_Pistons.empty()) << "the tutorial should start with an empty bridge";
}

// Clicking the tool again would normally switch it off.
TEST_F(Tutorial, WhatAStageRefusesIsExplained) {
    Start(TutorialType::Basic);
    PlayTo(1);
    // Shows that the words aren't on the screen before anything has been refused.
    EXPECT_FALSE(Shows(Localize::Get("UI_LESSON_TRY_AGAIN")));
    // The dashed line leads from (2, 5) to (4, 5), so this edge has a correct start and a wrong
    // end.
    Drag({2.0f, 5.0f}, {3.0f, 6.5f});
    Driver::RunFrames();
    EXPECT_TRUE(Shows(GameUI::MarkupForColor("Only along the dashed lines", GameUI::BudgetTextRed())));
    // One drag is wrong in both stages. Stage 12 wants a frame around (3.75, 6.5), which lies
    // outside this one, and stage 15 wants the joint at (3.25, 6.25). As the stage stays the same,
    // PlayTo can go on from 12 to 15.
    for (const int stage : {12, 15}) {
        PlayTo(stage);
        Drag({2.75f, 6.0f}, {2.25f, 7.5f});  // frames another joint, or takes it to a wrong place
        Driver::RunFrames();
        EXPECT_TRUE(Shows("Not quite. Try again!")) << stage;
        EXPECT_EQ(Stage(), stage);
    }
}

TEST_F(Tutorial, TheSelectToolThatAStageKeepsIsNotCalledOff) {
    Start(TutorialType::Hydraulics);
    PlayTo(4);
    // A tool that switches on and off would be off after one of the two clicks, so the hint is
    // checked after each.
    for (int i = 0; i < 2; i++) {
        Click("BottomBar/SelectButton");
        Driver::RunFrames(2);
        EXPECT_EQ(Driver::TextOf("BottomBar/Hint"), Localize::Get("TOOLTIP_SELECTION_MODE_SELECTED"));
    }
}

// The player releases each edge 0.25 metres beside the wanted place.
TEST_F(Tutorial, BothWorkOutWhenDrawnFromRightToLeftByAnUnsteadyHand) {
    drawsBackwards = true;
    // The distance is the root of 0.2² + 0.15², which is 0.25.
    missesBy = {0.2f, -0.15f};
    // The basic tutorial has stages 0 to 17 without 9 and 10, which makes 16 steps. The other has
    // 0 to 7, which makes 8.
    for (const auto& [type, steps] : {std::pair{TutorialType::Basic, 16u}, {TutorialType::Hydraulics, 8u}}) {
        Start(type);
        EXPECT_EQ(PlayTo().size(), steps);
        ExpectPassed();
        Click("PopUpMessage/OkButton");
        Settle();
    }
}

// Starts one tutorial from within the other. The way back has to lead to the level before both.
TEST_F(Tutorial, OneThatIsStartedFromAnotherLeadsBackToTheLevelThatWasLeft) {
    OpenLevel("1-02");
    // Switches the grid off, so that the player's choice differs from the tutorial's and its
    // return can be seen.
    Click("TopBar/GridSelectedButton");
    const Panel_TopBar& bar = *GameUI::m_Instance->m_TopBar;
    // The second choice is made while the first tutorial is running, so the state to return to
    // must not be taken from that one.
    for (const char* choice : {"ReplayTutorial/HydraulicButton", "ReplayTutorial/BasicButton"}) {
        Driver::PressKey(engine::KeyCode::F1);
        Settle();
        for (const char* button : {"Tip/Tutorial", choice}) Click(button), Settle();
    }
    // During the tutorial the grid is on and the stress view is off, the reverse of what is
    // expected in the level below.
    EXPECT_TRUE(GameUI::m_Grid->IsActive());
    EXPECT_TRUE(bar.m_GridSelectedButton->IsActiveAndEnabled());
    EXPECT_TRUE(bar.m_StressButton->IsActiveAndEnabled());
    PlayTo(7);
    Click("TopBar/SimButton");
    Settle();
    // The last check on the speed would prove nothing if this stage ran at the normal speed.
    ASSERT_LT(Bridge::m_SimulationSpeedIndex, Bridge::DEFAULT_SIMULATION_SPEED_INDEX);
    for (const char* button : {"TopBar/MainMenuButton", "PauseMenu/SkipTutorial"}) Click(button), Settle();
    EXPECT_EQ(Campaign::GetCurrentLayoutFilename(), "1-02.layout");
    EXPECT_FALSE(GameUI::m_Grid->IsActive());
    EXPECT_TRUE(bar.m_GridButton->IsActiveAndEnabled());
    EXPECT_TRUE(bar.m_StressSelectedButton->IsActiveAndEnabled());
    EXPECT_EQ(Bridge::m_SimulationSpeedIndex, Bridge::DEFAULT_SIMULATION_SPEED_INDEX);
}

// The parameter is the seed and also picks the tutorial: 0 and 2 play the basic one, 1 and 3 the
// hydraulics.
struct RandomTutorialClicks : Tutorial, testing::WithParamInterface<int> {};
INSTANTIATE_TEST_SUITE_P(Seeds, RandomTutorialClicks, testing::Range(0, 4));

// Before each step the player clicks, drags and presses keys at random, also on the toolbars. Some keys are
// changed as well. The tutorial still has to reach its end.
TEST_P(RandomTutorialClicks, NeverGetStuck) {
    Start(GetParam() % 2 ? TutorialType::Hydraulics : TutorialType::Basic);
    engine::Random random(GetParam());
    // Returns a joint in about two of three cases and a point beside it otherwise, so that many of
    // the random drags start or end on the bridge.
    const auto place = [&] {
        const auto& joints = BridgeJoints::m_Joints;
        const Vector2 joint = joints[random.Below(joints.size())]->Position().XY();
        // The order of two declarations is fixed, while the order in which arguments are evaluated
        // is not. Calling Next twice inside Vector2(...) could give the same seed different points
        // with another compiler.
        const float x = random.Next(), y = random.Next();
        return random.Below(3) ? joint : joint + Vector2(x, y);
    };
    beforeEachStep = [&] {
        // A random key can start the run. The loop then stops, as the rest is meant for building,
        // and PlayTo carries on from there.
        for (int i = 0; i < 12 && State() == GameState::BUILD; i++) {
            const Vector2 from = place(), to = place();
            Drag(from, to, random.Below(4) == 0);
            ClickAt(from, random.Below(4) == 0);
            Binding& action = Bindings::m_Bindings[random.Below(Bindings::m_Bindings.size())];
            // Actions on mouse buttons keep them, because the player needs the pointer to do the
            // steps. About half of the others picked move to the same button, so one press can set
            // off several actions at once.
            if (!GameInput::IsMouseButton(action.m_KeyCode) && random.Below(2))
                action.m_KeyCode = engine::KeyCode::Mouse6;
            if (action.m_BindingType != BindingType::SCREENSHOT) PressKey(action.m_BindingType);
            // A place on the toolbar at the bottom of the screen.
            Driver::MoveTo({640.0f + 630.0f * random.Next(), 36.0f});
            Driver::Press();
            Driver::Release();
        }
    };
    // PlayTo gives up after 30 steps, so a tutorial that is stuck fails in the next line instead
    // of running forever.
    PlayTo();
    ExpectPassed();
}

TEST_F(Tutorial, EveryStageHasWordsThatFitInEveryLanguage) {
    Start(TutorialType::Hydraulics);
    Panel_CampaignTutorial& panel = *GameUI::m_Instance->m_CampaignTutorial;
    const auto expectWords = [&] {
        // The names of these texts look like UI_TUTORIAL_DESC_STAGE17_MOBILE. Finding "_STAGE" on
        // the screen means that a name is shown in place of its words.
        EXPECT_EQ(Driver::TextOf("CampaignTutorial/Words").find("_STAGE"), std::string::npos);
        EXPECT_EQ(engine::CheckInterface(), std::vector<std::string>{});
    };
    for (const std::string& language : engine::Texts::Languages()) {
        engine::Texts::SetLanguage(language);
        Driver::RunFrames();
        // The panel is set to each stage directly, as playing both tutorials in every language
        // would take far longer. The hydraulics tutorial ends at stage 7, the basic one at 17.
        for (int stage = 0; stage <= 17; stage++) {
            if (stage != 9) panel.UpdateBasicActiveStageUI(stage);  // stage 9 is never shown
            expectWords();
            if (stage <= 7) panel.UpdateHydraulicsActiveStageUI(stage);
            expectWords();
        }
    }
}

TEST_F(Tutorial, KeysWorkOnlyWhereTheyAreAskedFor) {
    Start(TutorialType::Basic);
    // Stage 0 asks for the road, so the keys for wood and for starting the run must do nothing.
    PressKey(BindingType::SELECT_WOOD);
    PressKey(BindingType::START_SIM);
    EXPECT_EQ(Stage(), 0);
    EXPECT_EQ(State(), GameState::BUILD);
    PressKey(BindingType::SELECT_ROAD);
    EXPECT_EQ(Stage(), 1);
    // The speed can be changed although no stage asks for it.
    PressKey(BindingType::INCREASE_SIM_SPEED);
    EXPECT_EQ(Bridge::m_SimulationSpeedIndex, Bridge::DEFAULT_SIMULATION_SPEED_INDEX + 1);
    PressKey(BindingType::DECREASE_SIM_SPEED);
    EXPECT_EQ(Bridge::m_SimulationSpeedIndex, Bridge::DEFAULT_SIMULATION_SPEED_INDEX);

    // Stopping a run early counts as having seen it, except in the last stage.
    const auto startAndStop = [] {
        // The first press starts the run and the second stops it.
        for (int i = 0; i < 2; i++) {
            PressKey(BindingType::START_SIM);
            Settle();
        }
        return Stage();
    };
    PlayTo(4);
    // Stage 5 asks for the retry button of a failed level. After an early stop there is nothing to
    // retry, so 4 is followed by 6, and below 7 by 11.
    EXPECT_EQ(startAndStop(), 6);
    PlayTo(7);
    EXPECT_EQ(startAndStop(), 11);
    PlayTo(12);
    // Discards the sounds made so far, so that the count below covers just the next drag.
    TakeSounds();
    // A rectangle around nothing selects nothing, and the tutorial doesn't accept it.
    Drag({6.0f, 7.0f}, {7.5f, 5.5f});
    EXPECT_TRUE(BridgeSelectionSet::IsEmpty());
    EXPECT_EQ(std::ranges::count(TakeSounds(), "ui_error"), 1);
    // The middle of the frame that stage 12 asks for: (3.15 + 4.35) / 2 = 3.75 and (6.85 + 6.15) /
    // 2 = 6.5. A click there selects the same piece, and the key then does the work of stage 13.
    ClickAt({3.75f, 6.5f});
    PressKey(BindingType::DELETE_SELECTION);
    EXPECT_EQ(Stage(), 14);
    PlayTo(17);
    EXPECT_EQ(startAndStop(), 17);
    EXPECT_EQ(Driver::TextOf("CampaignTutorial/Words"), Localize::Get("UI_TUTORIAL_DESC_STAGE17_MOBILE"));
}

// Actions are moved to other keys, because a tutorial that only blocked certain buttons would miss those.
TEST_F(Tutorial, WhatAStageBlocksIsBlockedOnEveryButtonAndWhatItAsksForWorksByKey) {
    Start(TutorialType::Basic);
    PlayTo(1);
    const size_t ghosts = CampaignTutorial::Hints()->m_Edges.size();
    // Draws one piece, so that UNDO would have something to remove if it weren't blocked.
    Drag({2.0f, 5.0f}, {4.0f, 5.0f});
    ASSERT_EQ(CampaignTutorial::Hints()->m_Edges.size(), ghosts - 1);
    const int edges = BridgeEdges::GetNumActiveEdges();
    for (const BindingType blocked : {BindingType::UNDO, BindingType::GRID, BindingType::START_SIM}) {
        Bindings::GetBinding(blocked)->m_KeyCode = engine::KeyCode::Mouse6;
        PressKey(blocked);
        Settle();
        // Frees the button, or the next round would press two actions at once.
        Bindings::GetBinding(blocked)->ClearBindings();
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), edges);
        EXPECT_TRUE(Profile::m_GridEnabled);
        EXPECT_EQ(State(), GameState::BUILD);
    }
    // Draws with the key K instead of the mouse button.
    Bindings::GetBinding(BindingType::DRAW_BUILD_PAN)->m_KeyCode = engine::LetterKey('K');
    // Draws the second piece, from (4, 5) to (6, 5). The frames between pressing, moving and
    // releasing let the game see them as separate events.
    PointAt({4.0f, 5.0f});
    engine::Input::ReportKey(engine::LetterKey('K'), true);
    Driver::RunFrames(2);
    PointAt({6.0f, 5.0f});
    Driver::RunFrames(2);
    engine::Input::ReportKey(engine::LetterKey('K'), false);
    Driver::RunFrames(2);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), edges + 1);
}

// The tutorial switches the grid on and other help off. The player's own settings have to come back, also if
// the game is killed.
TEST_F(Tutorial, ThePlayersSwitchesComeBackOnEveryWayOut) {
    const auto switches = [] {
        return std::vector{Profile::m_GridEnabled, Profile::m_StressViewEnabled,
                           Profile::m_AutoTriangulateEnabled};
    };
    const std::function<void()> waysOut[] = {
        [] { Click("TopBar/MainMenuButton"), Settle(), Click("PauseMenu/SkipTutorial"); },
        [] { GameStateManager::SwitchToState(GameState::MAIN_MENU); },
        [] { GameManager::m_SkipQuitConfirmation = true, GameManager::WantsToQuit(); }};
    for (const auto& leave : waysOut) {
        // The opposite of what the tutorial sets, so that a value which isn't restored shows up.
        Profile::m_GridEnabled = false;
        Start(TutorialType::Basic);
        PlayTo(3);
        // Loads the tutorial again while it is running. The switches now hold the tutorial's
        // values, and these must not be remembered as the player's.
        CampaignTutorial::Load(TutorialType::Basic);
        Settle();
        EXPECT_EQ(Stage(), 0);
        EXPECT_FALSE(CampaignTutorial::Hints()->HasGhosts());
        // The tutorial's own values: the grid is on, the stress view and the automatic triangles
        // are off.
        EXPECT_EQ(switches(), (std::vector{true, false, false}));
        Profile::Save();
        EXPECT_FALSE(ProfileProxy::FromProfile().m_GridEnabled)
            << "the player's own setting should be saved, in case the game is killed";
        leave();
        Settle();
        // Reads the file again, so the next line checks what the player would find after a new
        // start.
        ASSERT_TRUE(Profile::Load());
        EXPECT_EQ(switches(), (std::vector{false, true, true}));
    }
}

}  // namespace
