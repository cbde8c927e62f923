/*
 * Checks the input that the game states have in common: moving, zooming and turning the view, and
 * Escape. The tests feed mouse, wheel, touch and keys through Driver and Input, let frames run,
 * and then compare the camera or the place of the level on the screen with what was there before.
 * Much of it is about refusals, where a tool, a slider, a window or a toolbar has a prior claim to
 * the pointer. For these, the tests also read the reason that GameStateCommonInput logs, which
 * requires m_DebugPan to be set first. Tool, game state and camera carry over from one step to the
 * next within a test, so the order of the steps matters.
 */
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "foundation/GameManager.h"
#include "foundation/GameSettings.h"
#include "game/input/GameStateCommonInput.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "progress/Profile.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LevelInfo.h"
#include "ui/build/results/Panel_LevelFailed.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/sandbox/files/Panel_LoadSandboxLayout.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

using namespace engine;

namespace {

// Opens a level with a bridge and gives the camera and the wheel fixed values, since the expected
// zoom sizes are calculated from them. The pointer starts at Sky, away from the interface, because
// a pointer over the interface would forbid panning. The helpers run frames themselves, so a test
// can check the result right after calling them.
struct CommonInput : Game {
    static constexpr Vector2 Sky{640.0f, 520.0f};  // an empty place, in pixels

    void SetUp() override {
        Boot();
        OpenLevelWithBridge("MainMenuPineMountains1");
        Cameras::SetOrthographicSize(10.0f);
        Profile::m_MouseWheelSpeedNormalized = 0.08f;
        Driver::MoveTo(Sky);
    }
    // Returns by how many pixels the level has moved on the screen during the action.
    static Vector2 MovedBy(const std::function<void()>& action) {
        // Follows the origin of the level. It stays where it is in the level, so a change of its
        // pixels comes from the view.
        const Vector2 before = OnScreen({});
        action();
        const Vector2 offset = OnScreen({}) - before;
        // Rounding to whole pixels lets the tests compare with EXPECT_EQ despite small errors of
        // the projection.
        return {std::round(offset.x), std::round(offset.y)};
    }
    static Vector2 MovedByDrag(int button) {
        return MovedBy([&] {
            // Moves to the start before pressing, so that the way there is not part of the drag.
            Driver::MoveTo(Sky);
            Driver::Press(button);
            Driver::MoveTo(Sky + Vector2(100.0f, 20.0f));
            Driver::Release(button);
        });
    }
    // Runs frames after the report. Where two fingers must move at the same moment, a test reports
    // the first with Input::ReportTouch and only the second with this.
    static void Touch(int finger, Vector2 offset, bool down = true) {
        Input::ReportTouch(finger, Sky + offset, down);
        Driver::RunFrames();
    }
    static void Hold(KeyCode key, int frames) {
        Input::ReportKey(key, true);
        Driver::RunFrames(frames);
        Input::ReportKey(key, false);
        // Lets the game notice the release, so that the key doesn't act on the next step.
        Driver::RunFrames();
    }
};

// Each tool leaves another mouse button free to move the view.
TEST_F(CommonInput, DraggingCarriesTheLevelAlongWithTheButtonThatIsFree) {
    const Vector2 along(100.0f, 20.0f), still;
    EXPECT_EQ(MovedByDrag(0), along);
    EXPECT_EQ(MovedByDrag(2), along);
    // Erasing and selecting need the left button for themselves, so it must no longer pan. With
    // the selection tool the right one takes over.
    GameToolMode::SetMode(GameToolModeType::ERASE);
    EXPECT_EQ(MovedByDrag(0), still);
    GameToolMode::SetMode(GameToolModeType::SELECT);
    EXPECT_EQ(MovedByDrag(0), still);
    EXPECT_EQ(MovedByDrag(1), along);
    GoTo(GameState::SANDBOX);
    EXPECT_EQ(MovedByDrag(0), along);
    StartRun();
    EXPECT_EQ(MovedByDrag(0), along);
    GoTo(GameState::MAIN_MENU);
    EXPECT_EQ(MovedByDrag(0), still);
}

// Puts the slider of a piston at the end of the drag, and then at its beginning.
TEST_F(CommonInput, ASliderKeepsTheViewStillOnlyWhenItIsPressed) {
    OpenLevelWithBridge("3-04");
    // A reference, so that putSliderAt reads the present position on each call.
    const Transform& slider = Pistons::m_Pistons[0]->m_Slider->GetTransform();
    const auto putSliderAt = [&](Vector2 pixels) {
        const Vector3 point = Cameras::MainCamera()->ScreenToWorld(pixels);
        // Moves the camera by the distance between the slider and the point now below the pixel.
        // If the pixel shows x = 3 and the slider is at x = 5, the camera moves by 2, and the
        // pixel then shows the slider.
        Cameras::MainTransform().Translate((slider.Position() - point).XY());
        Driver::RunFrames();
    };
    const Vector2 along(100.0f, 20.0f);
    putSliderAt(Sky + along);
    // The pointer only arrives at the slider while already dragging, so the view follows as usual.
    EXPECT_EQ(MovedByDrag(0), along);
    putSliderAt(Sky);
    Driver::MoveTo(Sky);
    // Hovering over the slider without a press doesn't stop the arrow keys.
    EXPECT_NE(MovedBy([] { Hold(KeyCode::RightArrow, 10); }), Vector2());
    // The keys have just moved the view, so the slider must be brought back below the pointer.
    putSliderAt(Sky);
    EXPECT_EQ(MovedByDrag(0), Vector2());
}

// The button was pressed before the run began, so it must not move the new view.
TEST_F(CommonInput, ThePressThatChangedTheStateDoesNotPan) {
    // Without this the reason for a refusal would not reach the log that is read below.
    GameStateCommonInput::m_DebugPan = true;
    Driver::Press();
    GoTo(GameState::SIM);
    EXPECT_EQ(MovedBy([] { Driver::MoveTo(Sky + Vector2(50.0f, 0.0f)); }), Vector2());
    EXPECT_GT(TakeLogged("NO PAN REASON: Waiting for button up"), 0);
    Driver::Release();
    // Once the old press has ended, a new one pans again.
    EXPECT_NE(MovedByDrag(0), Vector2());
}

TEST_F(CommonInput, AStrokeThatBeganOnAWindowLeavesTheViewAlone) {
    OpenLevel("1-01");
    Panel_LevelInfo& window = *GameUI::m_Instance->m_LevelInfo;
    window.Open();
    const Vector2 along(100.0f, 20.0f), inWindow = Screen::Size() * 0.5f;
    // Gives the window time to open fully before the pointer goes there.
    Driver::RunSeconds(1.0);
    Driver::MoveTo(inWindow);
    EXPECT_EQ(MovedBy([&] {
                  // The window closes just before the press, and by the time the pointer moves, a
                  // second has passed. The stroke must still count as one that began on the
                  // window, although nothing may be left there.
                  window.Close();
                  Driver::Press();
                  Driver::RunSeconds(1.0);
                  Driver::MoveTo(inWindow + along);
                  Driver::Release();
              }),
              Vector2());
    // The block ends with that stroke, so both buttons pan again afterwards.
    EXPECT_EQ(MovedByDrag(2), along);
    EXPECT_EQ(MovedByDrag(0), along);
}

// A drag that begins on a toolbar belongs to that, even if it ends in the level.
TEST_F(CommonInput, APressBelongsToWhomItBeganWith) {
    // The drags end on a joint, where each tool would find something to act on if it took the
    // press for its own.
    const Vector2 joint = OnScreen(BridgeEdges::m_Edges[0]->m_JointA->Position().XY());
    const int numEdges = BridgeEdges::GetNumActiveEdges();
    const auto dragFromBar = [&](int button) {
        return MovedBy([&] {
            // MoveOver returns an empty text on success. The top bar offers other buttons during a
            // run, hence the choice.
            EXPECT_EQ(
                Driver::MoveOver(State() == GameState::SIM ? "TopBar/FasterButton" : "TopBar/UndoButton"),
                "");
            Driver::Press(button);
            Driver::MoveTo(joint + Vector2(0.0f, 40.0f));
            Driver::MoveTo(joint);
            Driver::Release(button);
        });
    };
    using enum GameToolModeType;
    for (const bool isFinger : {false, true}) {
        Driver::UseFinger(isFinger);
        for (const GameToolModeType tool : {BUILD, SELECT, MOVE, ERASE}) {
            GameToolMode::SetMode(tool);
            for (const int button : {0, 1, 2}) EXPECT_EQ(dragFromBar(button), Vector2()) << button;
            // Checked for each tool after all three buttons, as a stray stroke could select or
            // build instead of moving the view.
            EXPECT_TRUE(BridgeSelectionSet::IsEmpty());
            EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), numEdges);
        }
    }
    Driver::UseFinger(false);
    StartRun();
    // In a run the right button turns the view, which MovedBy alone might not show, so the
    // direction is compared too.
    const Vector3 before = Cameras::MainTransform().Forward();
    for (const int button : {0, 1, 2}) EXPECT_EQ(dragFromBar(button), Vector2()) << button;
    EXPECT_EQ(Cameras::MainTransform().Forward(), before);
}

// The view must not move while something else needs the pointer. `reason` is the game's own explanation in
// the log.
TEST_F(CommonInput, WhatNeedsThePointerKeepsTheViewStill) {
    OpenLevel("1-01");
    GameUI& ui = *GameUI::m_Instance;
    // An inactive object that carries the two sliders needed below. The checks only need a pointer
    // to a slider, not one that works.
    SceneObject& spare = SceneObject::Make("Spare");
    spare.SetActive(false);
    const auto show = [](Component& panel) { return [&panel](bool on) { panel.Object().SetActive(on); }; };
    // Makes a switch for a pointer variable: on stores the address of `what`, off stores null. It
    // is a template because the three variables have different types.
    const auto hold = []<class Holder>(Holder& holder, auto& what) {
        return [&holder, &what](bool on) { holder = on ? &what : nullptr; };
    };
    const auto pointAtBar = [](bool on) { Driver::MoveTo(on ? Vector2(400.0f, 5.0f) : Sky); };
    // Gives the tutorial the id of the open level, which is what makes it count as active here.
    const auto teach = [](bool on) {
        CampaignTutorial::m_LevelId = on ? Campaign::m_CurrentLevel->m_Id : "";
    };
    // `keysPan` is the expected answer of AllowedToPanCamera(false), and `wheelZooms` that of
    // AllowedToZoomCamera. A pointer over a bar, for example, stops only panning with the pointer,
    // whereas the pause menu stops all three.
    const struct {
        std::string reason;
        std::function<void(bool)> set;
        bool keysPan, wheelZooms;
    } cases[] = {
        {"Tutorial Active", teach, false, false},
        {"Pause Menu active", show(*ui.m_PauseMenu), false, false},
        {"Pointer over UI", pointAtBar, true, true},
        {"Unplaced sandbox item", hold(SandboxItems::m_NewUnPlacedItem, *SandboxItems::m_Items[0]), false,
         true},
        {"moving piston slider", hold(Pistons::m_SliderFollowingMouse, spare.Add<PistonSlider>()), false,
         true},
        {"moving spring slider", hold(BridgeSprings::m_SliderFollowingMouse, spare.Add<BridgeSpringSlider>()),
         false, true},
        {"Pointer over UI", show(*ui.m_LoadSandboxLayout), false, false},
        {"SaveLoad or LevelEnd panel active", show(*ui.m_LevelFailed), false, false},
    };
    GameStateCommonInput::m_DebugPan = true;
    for (const auto& [reason, set, keysPan, wheelZooms] : cases) {
        SCOPED_TRACE(reason);
        set(true);
        TakeLogged("");
        EXPECT_FALSE(GameStateCommonInput::AllowedToPanCamera(true));
        // The log is read before the next two calls, so the single entry comes from the call with
        // `true`.
        EXPECT_EQ(TakeLogged("NO PAN REASON: " + reason), 1);
        EXPECT_EQ(GameStateCommonInput::AllowedToPanCamera(false), keysPan);
        EXPECT_EQ(GameStateCommonInput::AllowedToZoomCamera(), wheelZooms);
        set(false);
        // Shows that `set(false)` has removed the obstacle, so that the next case is refused for
        // its own reason.
        EXPECT_TRUE(GameStateCommonInput::AllowedToPanCamera(true));
    }
}

// Pixels relative to `Sky`. Two fingers that were 200 pixels apart move to a distance of 260.
TEST_F(CommonInput, OneFingerPansAndTwoPinch) {
    Touch(1, {});
    EXPECT_EQ(MovedBy([] { Touch(1, {-60.0f, 0.0f}); }), Vector2(-60.0f, 0.0f));
    // Finger 1 is at -60, so a second one at 140 makes a distance of 200. Moving it to 200 makes
    // 260, and the size falls from 10 to about 7.69.
    Touch(2, {140.0f, 0.0f});
    Touch(2, {200.0f, 0.0f});
    EXPECT_NEAR(Cameras::GetOrthographicSize(), 10.0f * 200.0f / 260.0f, 0.001f);
    // Lifting one finger must not make the view jump to the other. After that, the remaining
    // finger moves it by its own 10 pixels only.
    EXPECT_EQ(MovedBy([] { Touch(1, {-60.0f, 0.0f}, false); }), Vector2());
    EXPECT_EQ(MovedBy([] { Touch(2, {210.0f, 0.0f}); }), Vector2(10.0f, 0.0f));
}

TEST_F(CommonInput, WhileOneFingerSelectsTwoPan) {
    GameToolMode::SetMode(GameToolModeType::SELECT);
    Touch(1, {});
    EXPECT_EQ(MovedBy([] { Touch(1, {-60.0f, 0.0f}); }), Vector2());
    Touch(2, {100.0f, 0.0f});
    // Reported without running a frame, so that both fingers move at once. They go from -60 and
    // 100 to -30 and 130, which keeps them 160 apart. The result is a pan of 30 without any zoom.
    Input::ReportTouch(1, Sky + Vector2(-30.0f, 0.0f), true);
    EXPECT_EQ(MovedBy([] { Touch(2, {130.0f, 0.0f}); }), Vector2(30.0f, 0.0f));
}

// One notch of the wheel is 1/6 here. 0.08 is the speed set in SetUp, and each step makes the view 1.33%
// smaller.
TEST_F(CommonInput, WheelAndKeysMoveTheViewWhileTimeStandsStill) {
    Input::ReportWheel(1.0f / 6.0f);
    Driver::RunFrames();
    // The step is 0.08 / 6 = 0.0133, and 10 * (1 - 0.0133) is 9.867.
    EXPECT_NEAR(Cameras::GetOrthographicSize(), 9.867f, 0.001f);
    Hold(KeyCode::Equals, 15);  // a first step at once, and a second one after 0.15 seconds
    EXPECT_NEAR(Cameras::GetOrthographicSize(), 9.867f * 0.9867f * 0.9867f, 0.001f);
    // A huge step outwards has to stop exactly at the largest size allowed.
    GameStateCommonInput::DoZoom(-1000.0f, false);
    EXPECT_EQ(Cameras::GetOrthographicSize(), GameSettings::MaxOrthographicSize());

    const float x = Cameras::MainTransform().Position().x;
    // The 60 frames make one second, so the distance equals the speed.
    Hold(KeyCode::RightArrow, 60);
    EXPECT_NEAR(Cameras::MainTransform().Position().x - x,
                GameSettings::PanCameraSpeedX() * Profile::m_CameraPanSpeedNormalized, 0.01f);
}

TEST_F(CommonInput, TheRightButtonTurnsARunFromLevelToStraightDown) {
    const auto turn = [](Vector2 offset) {
        Driver::MoveTo(Sky);
        Driver::Press(1);
        Driver::MoveTo(Sky + offset);
        Driver::Release(1);
        return Cameras::MainTransform().Forward();
    };
    // While building, the same drag must leave the camera looking straight at the level.
    EXPECT_EQ(turn({100.0f, 0.0f}), Vector3(0.0f, 0.0f, 1.0f));
    StartRun();
    const Vector3 before = Cameras::MainTransform().Forward(), pivot = PointsOfView::m_Pivot;
    EXPECT_GT(AngleBetween(turn({100.0f, 0.0f}), before), 10.0f);
    // 5000 pixels are far more than the turn needs, so both drags run into a limit. A forward y of
    // 0 is a level view, and -1 looks straight down.
    EXPECT_NEAR(turn({0.0f, 5000.0f}).y, 0.0f, 1e-4f);
    EXPECT_NEAR(turn({0.0f, -5000.0f}).y, -1.0f, 1e-4f);
    // Looking straight down, the camera must be above the pivot, so their x agree.
    EXPECT_NEAR(Cameras::MainTransform().Position().x, pivot.x, 0.01f);
}

// The bars are hidden, and an arc is being drawn. Each Escape ends one of these or opens the menu.
TEST_F(CommonInput, EscapeTakesBackOneThingAtATime) {
    Driver::PressKey(LetterKey('H'));
    EXPECT_FALSE(GameUI::HudIsActive());
    Driver::PressKey(DigitKey(9));
    EXPECT_TRUE(BridgeTrace::IsTracingActive());
    // Drawing the arc is what Escape ends first, and the menu must stay closed at this press.
    Driver::PressKey(KeyCode::Escape);
    EXPECT_FALSE(BridgeTrace::IsTracingActive());
    EXPECT_FALSE(GameManager::IsPaused());
    Driver::PressKey(KeyCode::Escape);
    EXPECT_TRUE(GameManager::IsPaused());
    // Opening the menu also brings back the bars that H had hidden.
    EXPECT_TRUE(GameUI::HudIsActive());

    // While the menu is open, keys and wheel don't move the level.
    Input::ReportWheel(1.0f);
    EXPECT_EQ(MovedBy([] { Hold(KeyCode::RightArrow, 10); }), Vector2());
}

}  // namespace
