#include "game/build/GameStateBuild.h"

#include "bridge/BridgeSave.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "engine/core/Time.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "foundation/Localize.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/WorldBounds.h"
#include "progress/Profile.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/Cameras.h"

using namespace engine::Driver;
using engine::KeyCode;

namespace {

using BuildState = EmptyLevel;

TEST_F(BuildState, ATrussIsDrawnByFingerRunMendedAndRunAgain) {
    OpenLevel("FirstBridge");
    ShowGrid();
    Profile::m_AutoTriangulateEnabled = true;
    const auto stroke = [](Vector2 from, Vector2 to) {
        // Waits half a second after each stroke, so that the next one can't be taken for a double tap.
        Touch(0, from, true);
        Touch(0, to, true);
        Touch(0, to, false);
        RunSeconds(0.5);
    };
    ASSERT_EQ(Tap("RoadButton"), "");
    for (float x = 0.0f; x < 12.0f; x += 2.0f) stroke({x, 5.0f}, {x + 2.0f, 5.0f});
    ASSERT_EQ(Tap("SimButton"), "");
    ASSERT_EQ(FinishRun(), Outcome::Failed);
    StopRun();

    ASSERT_TRUE(GameStateBuild::m_SelectionBox);
    ASSERT_TRUE(GameStateBuild::m_FirstBreakEdge);
    const Vector2 broken = GameStateBuild::m_FirstBreakEdge->GetTransform().Position().XY();
    Touch(0, broken, true);
    RunFrames();
    EXPECT_TRUE(Shows(Localize::Get("UI_FIRST_BREAK") + "\n" + Localize::Get("UI_WAS_PULLED")));
    Touch(0, broken, false);

    ASSERT_EQ(Tap("WoodButton"), "");
    for (float x = 0.0f; x < 12.0f; x += 2.0f) stroke({x, 5.0f}, {x + 1.0f, 6.5f});
    // 6 pieces of road, 12 wooden beams and 5 between their tips. The game has added the last two kinds
    // itself, except for 6 of the beams.
    EXPECT_EQ(NumEdges(), 6 + 12 + 5);
    EXPECT_EQ(TryBridge(), Outcome::Passed);
}

// A taxi under a flying rock, a boat below the road, and a heavy shape that falls onto it.
TEST_F(BuildState, WhatCrashedIntoSomethingIsTheReasonOfTheFirstBreak) {
    const struct {
        const char *objects, *reason;
    } cases[] = {
        {R"("m_FlyingObjects": [{"m_Pos": [5, 7.8, 0], "m_Scale": [0.5, 0.5, 0.5], "m_PrefabName": "SkyIsland"}],
            "m_Vehicles": [{"m_Pos": [-4, 5.1205], "m_PrefabName": "Taxi", "m_Guid": "thing", "m_Mass": 280}])",
         "<#FFC845>Taxi A</color> bumped its head"},
        {R"("m_ZedAxisVehicles": [{"m_Pos": [5, 4], "m_PrefabName": "SpeedBoat", "m_Guid": "thing", "m_Speed": 8}])",
         "<#FFC845>Speedboat</color> crashed into the bridge"},
        {R"("m_CustomShapes": [{"m_Pos": [5, 9, 0], "m_Scale": [1, 1, 1], "m_CollidesWithRoad": true, "m_Mass": 500,
             "m_PointsLocalSpace": [[-1, -1], [1, -1], [1, 1], [-1, 1]]}])",
         "Something crashed into the bridge"}};
    for (const auto& [objects, reason] : cases) {
        OpenLevelText(std::string(R"({"m_ThemeStubKey": "PineMountains", )") + objects + R"(,
            "m_EventTimelines": [{"m_Stages": [{"m_Units": [{"m_Guid": "thing"}]}]}],
            "m_Anchors": [{"m_Pos": [0, 5, 0], "m_IsAnchor": true, "m_Guid": "left"},
                          {"m_Pos": [10, 5, 0], "m_IsAnchor": true, "m_Guid": "right"}],
            "m_TerrainStretches": [{"m_Pos": [0, 0, 0]}, {"m_Pos": [10, 0, 0], "m_Flipped": true}]})");
        // A wooden truss, 1.5 metres high, below the road.
        for (float x = 0.0f; x < 10.0f; x += 2.0f) {
            Edge({x, 5.0f}, {x + 2.0f, 5.0f}, ROAD);
            Edge({x, 5.0f}, {x + 1.0f, 3.5f});
            Edge({x + 1.0f, 3.5f}, {x + 2.0f, 5.0f});
            if (x > 0.0f) Edge({x - 1.0f, 3.5f}, {x + 1.0f, 3.5f});
        }
        StartRun();
        EXPECT_TRUE(RunUntil(GameStateBuild::FirstBreakHasBeenSet, 20.0)) << reason;
        if (!Vehicles::m_Vehicles.empty()) {
            EXPECT_EQ(FinishRun(), Outcome::Failed);
            EXPECT_TRUE(GameUI::m_Instance->m_LevelFailed->m_FailReasonText->Text().ends_with(
                "\nIt bumped its head first."));
        }
        StopRun();
        RunSeconds(1.0);
        EXPECT_TRUE(Shows(Localize::Get("UI_FIRST_BREAK") + "\n" + reason));
    }
}

// The vehicle touches a bank while the bridge breaks somewhere else. That contact must not be named as the
// reason.
TEST_F(BuildState, WhereAVehicleOnlyLeansAgainstABankTheBeamTellsWhatBrokeIt) {
    OpenLevelWithBridge("5-06");
    // The truss stands on a rock, on which it turns. With wood in place of its steel, it breaks there.
    BridgeSaveData bridge = BridgeSave::Serialize();
    for (BridgeEdgeProxy& edge : bridge.m_BridgeEdges)
        if (edge.m_Material == STEEL) edge.m_Material = WOOD;
    Bridge::ClearAndLoad(bridge);
    RunFrames();
    StartRun();
    ASSERT_TRUE(RunUntil(GameStateBuild::FirstBreakHasBeenSet, 30.0));
    StopRun();
    RunSeconds(1.0);
    EXPECT_TRUE(Shows(Localize::Get("UI_FIRST_BREAK") + "\n" + Localize::Get("UI_WAS_PULLED")));
}

TEST_F(BuildState, TheFirstBreakIsMarkedUntilOneOfItsJointsMoves) {
    Edge({3.0f, 0.0f}, {4.0f, 0.0f});
    const BridgeEdgeProxy broken = BridgeEdges::MakeProxy(Edge({0.0f, 0.0f}, {1.0f, 0.0f}));
    StartRun();
    GameStateBuild::SetFirstBreakEdge(broken, {"UI_WAS_PUSHED"});
    StopRun();
    // The text stays until the player's next press, however long that takes.
    RunSeconds(3.0);
    const std::string text = Localize::Get("UI_FIRST_BREAK") + "\n" + Localize::Get("UI_WAS_PUSHED");
    EXPECT_TRUE(Shows(text)) << "the text should stay until the player's next press";
    // Moving another edge's joint closes only the text. The red box stays until a joint of the broken edge
    // moves.
    GameToolMode::SetMode(GameToolModeType::MOVE);
    Drag({3.0f, 0.0f}, {3.0f, 1.0f});
    EXPECT_FALSE(Shows(text));
    ASSERT_TRUE(GameStateBuild::m_SelectionBox);
    EXPECT_TRUE(GameStateBuild::m_SelectionBox->IsActiveAndEnabled());
    Drag({1.0f, 0.0f}, {1.0f, 1.0f});
    EXPECT_FALSE(GameStateBuild::m_SelectionBox);
    EXPECT_FALSE(GameStateBuild::FirstBreakHasBeenSet());
}

// A road with a split joint in its middle. Its right half hangs from a tower. The level's first phase opens
// the joint and should close it again before the car comes. The slider of the hanger (a spring or a piston)
// decides whether the halves meet again.
std::string HangingRoad(const std::string& hanger, const std::string& sliderValue) {
    return R"({"m_ThemeStubKey": "PineMountains",
      "m_Anchors": [{"m_Pos": [0, 5, 0], "m_IsAnchor": true, "m_Guid": "left"},
                    {"m_Pos": [0.5, 3.8, 0], "m_IsAnchor": true, "m_Guid": "low"},
                    {"m_Pos": [4, 5, 0], "m_IsAnchor": true, "m_Guid": "right"},
                    {"m_Pos": [3, 7, 0], "m_IsAnchor": true, "m_Guid": "tower"}],
      "m_Bridge": {
        "m_BridgeJoints": [{"m_Pos": [2, 5, 0], "m_IsSplit": true, "m_Guid": "mid"}],
        "m_BridgeEdges": [
          {"m_Material": "ROAD", "m_NodeA_Guid": "left", "m_NodeB_Guid": "mid", "m_Guid": "road"},
          {"m_Material": "WOOD", "m_NodeA_Guid": "low", "m_NodeB_Guid": "mid"},
          {"m_Material": "ROAD", "m_NodeA_Guid": "mid", "m_NodeB_Guid": "right", "m_JointAPart": "B"},
          {"m_Material": ")" +
           hanger + R"(", "m_NodeA_Guid": "mid", "m_NodeB_Guid": "tower", "m_JointAPart": "B"}],
        "m_Pistons": [{"m_NodeA_Guid": "mid", "m_NodeB_Guid": "tower", "m_NormalizedValue": )" +
           sliderValue + R"(}],
        "m_BridgeSprings": [{"m_NodeA_Guid": "mid", "m_NodeB_Guid": "tower", "m_NormalizedValue": )" +
           sliderValue + R"(}]},
      "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend"},
                             {"m_Pos": [4, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}],
      "m_HydraulicsPhases": [{"m_Guid": "phase"}],
      "m_Vehicles": [{"m_Pos": [-3, 5.12], "m_PrefabName": "CompactCar", "m_Mass": 300, "m_Guid": "car"}],
      "m_VehicleStopTriggers": [{"m_Pos": [9, 5.12], "m_Height": 3, "m_PrefabName": "VictoryFlag",
                                 "m_StopVehicleGuid": "car"}],
      "m_EventTimelines": [{"m_Stages": [{"m_Units": [{"m_Guid": "phase"}]},
                                         {"m_Units": [{"m_Guid": "car"}]}]}]})";
}

TEST_F(BuildState, AJointThatShouldHaveLockedIsNamedInPlaceOfWhatBrokeLater) {
    // The gap in centimetres that this spring leaves open.
    const std::string text = Localize::Get("UI_STAYED_OPEN") + "\n" + Localize::Get("UI_MISSED_BY", "36");
    const struct {
        const char* hanger;
        const char* sliderValue;
        // of the run before it is stopped
        double seconds;
        bool isNamed;
        const char* when;
    } cases[] = {{"SPRING", "0.65", 3.0, true, "the spring pushes the right half away"},
                 {"SPRING", "0.65", 0.7, false, "the run is stopped while the joint is still closing"},
                 {"SPRING", "0.65", 20.0, false, "the joint stays open, but the car gets across"},
                 {"SPRING", "0.5", 3.0, false, "the joint closes"},
                 {"HYDRAULICS", "0.4", 3.0, false, "the piston is set so that it holds the joint open"}};
    for (const auto& [hanger, sliderValue, seconds, isNamed, when] : cases) {
        OpenLevelText(HangingRoad(hanger, sliderValue));
        TryBridge(seconds);
        StopRun();
        RunFrames();
        EXPECT_EQ(Shows(text), isNamed) << when;
        EXPECT_EQ(GameStateBuild::m_SelectionBox != nullptr, isNamed) << when;
    }

    OpenLevelText(HangingRoad("SPRING", "0.65"));
    const BridgeEdgeProxy road = BridgeEdges::MakeProxy(*BridgeEdges::FindByGuid("road"));
    // An edge breaks before the phase has ended (at 0.7 s), or after the joint has stayed open (at 3 s). Only
    // the second break can be a consequence of the open joint. Then both are marked.
    size_t lengthOfOneMark = 0;
    constexpr size_t LineToToolTip = 2;
    for (const double secondsToBreak : {0.7, 3.0}) {
        StartRun();
        RunSeconds(secondsToBreak);
        GameStateBuild::SetFirstBreakEdge(road, {"UI_WAS_PUSHED"});
        GameStateSim::m_NumBridgeBreaks = 1;
        RunSeconds(3.0 - secondsToBreak);
        StopRun();
        RunFrames();
        EXPECT_EQ(Shows(text), secondsToBreak == 3.0)
            << "only a joint that was open before the break can be its reason";
        const size_t length = GameStateBuild::m_SelectionBox->m_Points.size() - LineToToolTip;
        if (lengthOfOneMark > 0) {
            EXPECT_EQ(length, 2 * lengthOfOneMark);
        }
        lengthOfOneMark = length;
    }
    // At the right edge of the screen, the words lie beside the broken road. The leftmost point is the end of
    // their line, whose other end has to be at the joint.
    BridgeJoint& joint = *BridgeJoints::FindByGuid("mid");
    const float right = Cameras::MainCamera()->ScreenToWorld({engine::Screen::Size(), 0.0f}).x;
    Cameras::MainTransform().Translate(Vector2(joint.Position().x + 0.5f - right, 0.0f));
    RunFrames();
    const auto end =
        std::ranges::min_element(GameStateBuild::m_SelectionBox->m_Points, {}, &engine::Vector3::x);
    EXPECT_LT(Distance(end[-1].XY(), joint.Position().XY()), 0.6f);
    joint.UnSplit();
    joint.Split();  // loading another bridge that splits the same joint does this too
    RunFrames();
    EXPECT_FALSE(GameStateBuild::m_SelectionBox);
}

// In both drawbridges a piston is missing, so one half hangs down when all other pistons are back.
TEST_F(BuildState, AJointThatPistonsHaveOpenedShouldCloseWithThemHoweverFarItsPartsAre) {
    const struct {
        const char *level, *piston;
        bool isNamed;
        const char* when;
    } cases[] = {{"3-04", "tower2-m", true, "the half is still in the water"},
                 {"3-07", "tower-i", false, "the half comes down only now, and the car will drive over it"}};
    for (const auto& [level, piston, isNamed, when] : cases) {
        OpenLevelWithBridge(level);
        BridgeEdges::FindByGuid(piston)->ForceDisable();
        TryBridge(16.0);
        EXPECT_EQ(GameStateSim::m_NumBridgeBreaks, 0) << when;
        StopRun();
        RunFrames();
        EXPECT_EQ(Shows(Localize::Get("UI_STAYED_OPEN")), isNamed) << when;
    }
}

// The road's middle joint isn't split. Either the piston tears the road apart, or a spring does, while the
// phase is at work without any piston.
TEST_F(BuildState, WhatBreaksWhileAPistonMovesIsNotCalledTooWeak) {
    for (const auto& [hanger, reason] :
         {std::pair{"HYDRAULICS", "UI_PISTONS_MOVED"}, {"SPRING", "UI_WAS_PULLED"}}) {
        OpenLevelText(HangingRoad(hanger, "0.8"));
        BridgeJoints::FindByGuid("mid")->UnSplit();
        StartRun();
        EXPECT_TRUE(RunUntil(GameStateBuild::FirstBreakHasBeenSet)) << hanger;
        StopRun();
        RunFrames();
        EXPECT_TRUE(Shows(Localize::Get("UI_FIRST_BREAK") + "\n" + Localize::Get(reason))) << hanger;
    }
    // Pistons are at work here, too, but what breaks is too weak for a car far away from them, or for its own
    // weight.
    for (const auto& [level, brace] : {std::pair{"5-05", "b-v"}, {"3-08", "j-k"}}) {
        OpenLevelWithBridge(level);
        BridgeEdges::FindByGuid(brace)->ForceDisable();
        StartRun();
        EXPECT_TRUE(RunUntil(GameStateBuild::FirstBreakHasBeenSet, 20.0)) << level;
        StopRun();
        RunFrames();
        EXPECT_TRUE(Shows(Localize::Get("UI_FIRST_BREAK") + "\n" + Localize::Get("UI_WAS_PULLED"))) << level;
    }
}

// The text is above the broken edge or below it, so that the player sees the edge.
TEST_F(BuildState, TheWordsOfTheFirstBreakHideNeitherPiecesNorAnchorsAndGoWithTheirOwn) {
    Edge({0.0f, 0.0f}, {1.0f, 1.0f});
    Edge({2.0f, 0.0f}, {1.0f, 1.0f});
    const BridgeEdgeProxy broken = BridgeEdges::MakeProxy(Edge({0.0f, 0.0f}, {2.0f, 0.0f}));
    StartRun();
    GameStateBuild::SetFirstBreakEdge(broken, {"UI_WAS_PUSHED"});
    StopRun();
    RunFrames();
    const std::string text = Localize::Get("UI_FIRST_BREAK") + "\n" + Localize::Get("UI_WAS_PUSHED");
    ASSERT_TRUE(Shows(text));
    const engine::Element& toolTip = *GameStateBuild::m_FirstBreakToolTip->m_RectTransform;
    EXPECT_LT(toolTip.PixelRect().Max().y, OnScreen({1.0f, 0.0f}).y);
    const Vector2 behind = toolTip.PixelRect().Center();
    BridgeJoints::CreateAnchor(Cameras::MainCamera()->ScreenToWorld({behind, 0.0f}), "behind");
    RunFrames();
    EXPECT_FALSE(toolTip.PixelRect().Contains(behind));
    // The piece now lies at the upper bar.
    Cameras::MainTransform().Translate({0.0f, -0.8f * Cameras::GetOrthographicSize(), 0.0f});
    RunFrames();
    EXPECT_FALSE(toolTip.PixelRect().Overlaps(Ui().m_TopBar->Object().Get<engine::Element>()->PixelRect()));
    // Then it lies far to the left, and a line leads there from the text.
    Cameras::MainTransform().Translate({100.0f, 0.0f, 0.0f});
    RunFrames();
    EXPECT_GT(toolTip.PixelRect().x, toolTip.PixelRect().height / 2.0f);
    EXPECT_LT(toolTip.PixelRect().Max().x, engine::Screen::Width() / 2.0f);
    Key('g');
    RunFrames();
    EXPECT_FALSE(Shows(text)) << "any key should close the text";

    // Touching the broken edge shows the text again. Starting to draw there doesn't.
    Hold({1.0f, 0.0f}, {1.0f, 0.0f});
    RunFrames();
    EXPECT_TRUE(Shows(text));
    Release();
    RunSeconds(2.0);
    Bridge::m_BuildMaterialType = STEEL;
    Hold({0.0f, 0.0f}, {1.0f, 0.0f});
    RunFrames();
    EXPECT_FALSE(Shows(text));
    PointAt({2.0f, 0.0f});
    Release();
    RunFrames();
    EXPECT_FALSE(GameStateBuild::m_SelectionBox);
}

// Undo brings back the edge, but it doesn't count as broken any more.
TEST_F(BuildState, TheFirstBreakIsForgottenWithItsPiece) {
    const BridgeEdgeProxy broken = BridgeEdges::MakeProxy(Edge({0.0f, 0.0f}, {2.0f, 0.0f}));
    StartRun();
    GameStateBuild::SetFirstBreakEdge(broken, {"UI_WAS_PUSHED"});
    StopRun();
    GameToolMode::SetMode(GameToolModeType::ERASE);
    ClickAt({1.0f, 0.0f});
    EXPECT_EQ(NumEdges(), 0);
    GameToolMode::SetMode(GameToolModeType::BUILD);
    Key('z');
    EXPECT_EQ(NumEdges(), 1);
    Hold({1.0f, 0.0f}, {1.0f, 0.0f});
    RunFrames();
    EXPECT_FALSE(Shows(Localize::Get("UI_FIRST_BREAK") + "\n" + Localize::Get("UI_WAS_PUSHED")));
    Release();
}

TEST_F(BuildState, ALoadedBridgeOrLevelShowsTheSlidersOfItsPistonsAtOnce) {
    Edge({0.0f, 0.0f}, {1.0f, 0.0f}, HYDRAULICS);
    const auto showsSlider = [] { return Pistons::m_Pistons.at(0)->m_Slider->Object().IsActiveInTree(); };
    Bridge::ClearAndLoad(BridgeSave::Serialize());
    EXPECT_TRUE(showsSlider());
    StartRun();
    EXPECT_FALSE(showsSlider());
    StopRun();
    EXPECT_TRUE(showsSlider());

    ASSERT_TRUE(Sandbox::Save("Mine.layout", "Mine"));
    Sandbox::LoadLayout("Mine.layout", "Mine");
    RunFrames(2);
    EXPECT_TRUE(showsSlider());
}

// The camera needs a moment to turn back from the view of the run. Presses have no effect until then.
TEST_F(BuildState, InputWaitsForTheCameraToTurnBack) {
    const BridgeJoint& anchor = *Edge({0.0f, 0.0f}, {2.0f, 0.0f}).m_JointA;
    const engine::Vector3 view = Cameras::MainTransform().Position();
    StartRun();
    GameStateManager::SwitchToState(GameState::BUILD);
    RunFrames(2);
    ASSERT_TRUE(GameStateBuild::m_CameraInTransition);
    PointAt({});
    Press();
    EXPECT_FALSE(BridgeJointPlacement::m_SelectedJoint);
    Release();
    EXPECT_TRUE(RunUntil([] { return !GameStateBuild::m_CameraInTransition; }, 1.0));
    EXPECT_NEAR(Distance(Cameras::MainTransform().Position(), view), 0.0f, 1e-3f);
    EXPECT_TRUE(anchor.m_FX->IsActive());
    EXPECT_FALSE(anchor.m_Cap->IsActive());
    EXPECT_EQ(engine::Time::Scale(), 0.0f);

    // From the editor the camera doesn't move at all.
    GoTo(GameState::SANDBOX);
    LookAt({7.0f, 2.0f}, 9.0f);
    GameStateManager::SwitchToState(GameState::BUILD);
    RunFrames(2);
    EXPECT_FALSE(GameStateBuild::m_CameraInTransition);
    EXPECT_EQ(Cameras::MainTransform().Position().XY(), Vector2(7.0f, 2.0f));
}

// A press during the camera's last moments counts as the start of a stroke if it is still held afterwards. If
// the pointer doesn't move, it was a tap, although the joint has moved away below it.
TEST_F(BuildState, AStrokeOutlastsTheCameraThatTurnsBack) {
    Edge({0.0f, 0.0f}, {2.0f, 0.0f});
    for (const bool isTap : {true, false}) {
        StartRun();
        GameStateManager::SwitchToState(GameState::BUILD);
        RunFrames(20);
        PointAt({});
        Press();
        ASSERT_TRUE(GameStateBuild::m_CameraInTransition);
        EXPECT_TRUE(RunUntil([] { return !GameStateBuild::m_CameraInTransition; }, 1.0));
        if (!isTap) PointAt({0.0f, 1.5f});
        Release();
        EXPECT_EQ(NumEdges(), isTap ? 1 : 2);
    }
    EXPECT_TRUE(EdgeAt({0.0f, 0.0f}, {0.0f, 1.5f}));
}

// Keys pressed too early are kept, and take effect once the camera is back.
TEST_F(BuildState, KeysOutlastTheCameraThatTurnsBack) {
    Edge({0.0f, 0.0f}, {2.0f, 0.0f});
    // seconds, on a fast and on a very slow machine
    for (const double frame : {0.005, 0.1}) {
        StartRun();
        // Space stops the run and is pressed once more. F7 opens the window in which a bridge is saved. "G"
        // and the last Space are then typed as part of a name, so they must neither toggle the grid nor start
        // a run.
        engine::Driver::PressKey(KeyCode::Space);
        for (const KeyCode key :
             {KeyCode::Space, engine::FunctionKey(7), engine::LetterKey('G'), KeyCode::Space})
            for (const bool isDown : {true, false}) engine::Input::ReportKey(key, isDown);
        RunFrames(3, frame);
        ASSERT_TRUE(GameStateBuild::m_CameraInTransition);
        EXPECT_FALSE(CanClick("SaveSandboxLayout/SaveButton"));
        RunFrames(static_cast<int>(2.0 / frame), frame);
        EXPECT_EQ(State(), GameState::BUILD);
        EXPECT_FALSE(Profile::m_GridEnabled);
        EXPECT_EQ(Click("SaveSandboxLayout/Cancel"), "");
        RunSeconds(0.5);
    }
}

TEST_F(BuildState, UndoRedoAndStartDoNothingWhileTheCameraTurnsBack) {
    Draw({0.0f, 0.0f}, {1.0f, 1.0f});
    Draw({0.0f, 0.0f}, {2.0f, 0.0f});
    Draw({0.0f, 0.0f}, {1.0f, -1.0f});
    Key('z');
    for (const int frames : {0, 15}) {  // the window of the verdict is still fading out, or has gone
        StartRun();
        GameUI::m_Instance->m_LevelFailed->Open();
        RunSeconds(1.0);
        ASSERT_EQ(Click("LevelFailed/RetryButton"), "");
        RunFrames(frames);
        ASSERT_TRUE(GameStateBuild::m_CameraInTransition);
        for (const char key : {'z', 'z', 'y', ' '}) Key(key);
        EXPECT_FALSE(GameUI::m_Instance->m_TopBar->m_UndoButton->m_IsInteractable);
        RunSeconds(2.0);
        EXPECT_TRUE(GameUI::m_Instance->m_TopBar->m_UndoButton->m_IsInteractable);
        EXPECT_EQ(State(), GameState::BUILD);
        EXPECT_EQ(NumEdges(), 2);
    }
}

// The keys 1 to 6 choose materials. Steel isn't allowed in this level, and there is no cable. "0" would fill
// an arc and "f" flip a copy, and there is neither. Errors beep.
TEST_F(BuildState, KeysChooseWhatTheLevelOffers) {
    Budget::m_AllowSteel = false;
    Budget::m_CableBudget = 0;
    const struct {
        char key;
        BridgeMaterialType inHand;
        bool beeps;
    } cases[] = {{'1', ROAD, false}, {'1', REINFORCED_ROAD, false},
                 {'5', ROPE, false}, {'1', REINFORCED_ROAD, false},
                 {'1', ROAD, false}, {'3', ROAD, true},
                 {'6', ROAD, true},  {'0', ROAD, true},
                 {'f', ROAD, true}};
    for (const auto& [key, inHand, beeps] : cases) {
        Key(key);
        EXPECT_EQ(Bridge::m_BuildMaterialType, inHand) << key;
        EXPECT_EQ(WasSoundPlayed("ui_error"), beeps) << key;
    }
    Key('3');
    EXPECT_TRUE(Shows("Steel: not in this level"));
    TakeSounds();
    Key('1');
    EXPECT_EQ(TakeSounds(), std::vector<std::string>{"ui_build_road_reinforced_select"});
    Budget::m_RoadBudget = 0;
    Key('1');
    EXPECT_TRUE(WasSoundPlayed("ui_error"));
    Key('g');
    Key('r');
    EXPECT_TRUE(Profile::m_GridEnabled);
    EXPECT_TRUE(Profile::m_AutoTriangulateEnabled);
}

TEST_F(BuildState, TheEdgeOfTheWorldThatWasShownStaysBehind) {
    OpenLevel("1-01");
    WorldBounds::ShowBriefly();
    RunFrames();
    EXPECT_TRUE(WorldBounds::m_Outline->IsActiveAndEnabled());
    GameUI::m_Instance->m_TopBar->MoveToNextLevel();
    RunFrames();
    EXPECT_FALSE(WorldBounds::m_Outline->IsActiveAndEnabled());
}

// A vehicle under the finger or the pointer keeps its color, and all others turn gray. That lasts 1.5 seconds
// after the finger is lifted.
TEST_F(BuildState, AFingerOnAVehicleLetsTheOthersFade) {
    OpenLevelText(R"({
      "m_ThemeStubKey": "PineMountains",
      "m_Vehicles": [{"m_Pos": [-3, 5.12], "m_PrefabName": "CompactCar", "m_Guid": "near"},
                     {"m_Pos": [-9, 5.12], "m_PrefabName": "CompactCar", "m_Guid": "far"}],
      "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend"},
                             {"m_Pos": [8, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}]
    })");
    const auto isFaded = [](const char* guid) {
        return Vehicles::FindByGuid(guid)->m_SandboxItem->m_Desaturated;
    };
    LookAt({-4.0f, 5.0f}, 6.0f);
    Hold({-3.0f, 5.8f}, {-3.0f, 5.8f});
    EXPECT_TRUE(GameStateBuild::VehicleHasHoverFocus(*Vehicles::FindByGuid("near")));
    Release();
    RunSeconds(1.4);
    EXPECT_TRUE(isFaded("far"));
    EXPECT_FALSE(isFaded("near"));
    RunSeconds(0.2);
    EXPECT_FALSE(isFaded("far"));
}

}  // namespace
