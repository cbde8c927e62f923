/*
 * Plays the game with touches and checks that each finger does what was meant by it: drawing,
 * tapping, pinching, dragging a list, or merely resting. Touches are reported to Input in pixels,
 * and frames run in between, so the number and order of the reports shape the gesture just as the
 * distances do. Most checks compare the bridge, the selection, the camera or a panel before and
 * after. Where a gesture must do nothing, several tests also perform one that must work, so that
 * they can't pass just because touches are ignored. Positions on the screen are valid only as long
 * as the view and the layout stay the same, so they are calculated anew or the view is restored.
 */
#include <functional>
#include <sstream>
#include <utility>

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/platform/Device.h"
#include "engine/platform/Input.h"
#include "engine/platform/Screen.h"
#include "engine/platform/Window.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Element.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/controls/ScrollView.h"
#include "engine/ui/controls/Slider.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/ActivePanels.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "view/Cameras.h"
#include "view/PointsOfView.h"

using namespace engine;

namespace {

// Plays FirstBridge with fingers. Its anchors are at (0, 5) and (12, 5).
struct Fingers : Game {
    void SetUp() override {
        Boot();
        OpenLevel("FirstBridge");
    }
    // Takes a point of the level and converts it with the present view, so the same point can mean
    // other pixels after a zoom. With `down` false it reports that the finger is lifted there.
    static void Touch(int finger, Vector2 point, bool down = true) {
        Input::ReportTouch(finger, OnScreen(point), down);
        Driver::RunFrames();
    }
    // As Touch, but the point is in pixels.
    static void TouchPixels(int finger, Vector2 point, bool down = true) {
        Input::ReportTouch(finger, point, down);
        Driver::RunFrames();
    }
    // Touches, moves in three steps and lifts, with frames after each report. If `from` and `to`
    // are equal, it is a tap that doesn't slip.
    static void Stroke(int finger, Vector2 from, Vector2 to) {
        TouchPixels(finger, from);
        for (const float t : {0.3f, 0.7f, 1.0f}) TouchPixels(finger, Lerp(from, to, t));
        TouchPixels(finger, to, false);
    }
    // Returns the object at this path below the game's panels.
    static SceneObject& Find(const std::string& path) {
        SceneObject* object = &Ui().Object();
        std::istringstream names(path);
        // Goes down one name at a time: "TopBar/SimButton" finds TopBar below the panels and then
        // SimButton below that. The path must exist, because a reference can't express that
        // nothing was found.
        for (std::string name; std::getline(names, name, '/');) object = object->FindBelow(name);
        return *object;
    }
    // Read this again after a panel has moved or scrolled, since it gives the place at the time of
    // the call.
    static Vector2 MiddleOf(const std::string& widget) {
        return Find(widget).Get<Element>()->PixelRect().Center();
    }
    // Zooms in with two fingers and then restores the view. The second finger lands a little later, and the
    // first one is lifted first.
    static void PinchFrom(Vector2 point) {
        const PointOfView view = PointsOfView::GetCurrentView();
        // The second finger lands 170 pixels from the first, as 150² + 80² = 170².
        const Vector2 first = OnScreen(point), second = first + Vector2(150.0f, 80.0f);
        const auto touch = [](int finger, Vector2 pixels, bool down) {
            Input::ReportTouch(finger, pixels, down);
            Driver::RunFrames();
        };
        touch(1, first, true);
        // The lone finger slips by 4 pixels before the other lands, so for a moment it looks like
        // the beginning of a stroke.
        touch(1, first + Vector2(4.0f, 0.0f), true);
        touch(2, second, true);
        // The distance grows from about 166 to 249 pixels, which has to zoom in.
        touch(2, second + Vector2(60.0f, 60.0f), true);
        touch(1, first, false);
        touch(2, second, false);
        // Makes sure that the pinch took effect. Otherwise a test that expects no other effect
        // would prove nothing.
        EXPECT_LT(Cameras::GetOrthographicSize(), view.m_OrthographicsSize);
        // The callers pinch several times and convert points in between, so each pinch has to
        // start from the same view.
        PointsOfView::SetCameraImmediate(view);
        Driver::RunFrames();
    }
};

// All three reports arrive before the next frame.
TEST_F(Fingers, AStrokeMayBeQuickerThanTheFrames) {
    Input::ReportTouch(1, OnScreen({0.0f, 5.0f}), true);
    Input::ReportTouch(1, OnScreen({1.0f, 5.0f}), true);
    Input::ReportTouch(1, OnScreen({2.0f, 5.0f}), false);
    // The stroke is over before the first of these frames, so the game has to work through the
    // reports it missed. The road must still reach from x = 0 to x = 2.
    Driver::RunFrames(4);
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    EXPECT_EQ(BridgeEdges::m_Edges[0]->GetLength(), 2.0f);
}

// On a small phone, a square of the grid is hardly wider than this slip.
TEST_F(Fingers, ARoadEndsWhereItWasShownBeforeTheFingerSlipped) {
    Device::SetPhone(true);
    Device::SetPixelsPerMillimeter(12.8f);
    Screen::SetSize(1334, 750);
    // Lets the layout and the view settle at the new size before points are converted to pixels.
    Driver::RunSeconds(1.0);
    // Builds the first piece, whose end at x = 2 is where the next stroke begins.
    Stroke(1, OnScreen({0.0f, 5.0f}), OnScreen({2.0f, 5.0f}));
    const auto [from, to] = std::pair(OnScreen({2.0f, 5.0f}), OnScreen({4.0f, 5.0f}));
    for (const float t : {0.0f, 0.5f, 1.0f}) TouchPixels(1, Lerp(from, to, t));
    // The finger rests on (4, 5) for half a second, so this is the end that the player has seen.
    Driver::RunSeconds(0.5);
    // At 12.8 pixels per millimetre, the slip is about 5 pixels here and nearly 8 when the finger
    // is lifted. The joint must nevertheless be at x = 4.
    TouchPixels(1, to - Vector2(0.4f * 12.8f, 0.0f));
    TouchPixels(1, to - Vector2(0.6f * 12.8f, 0.0f), false);
    EXPECT_TRUE(BridgeJoints::GetJointAtPoint({4.0f, 5.0f}));

    // This time it doesn't rest.
    Driver::RunSeconds(1.0);
    const Vector2 end = OnScreen({6.0f, 5.0f});
    for (const float t : {0.0f, 0.5f, 1.0f}) TouchPixels(1, Lerp(to, end, t));
    // The whole slip happens in the report that lifts the finger, straight after the movement.
    TouchPixels(1, end - Vector2(0.6f * 12.8f, 0.0f), false);
    EXPECT_TRUE(BridgeJoints::GetJointAtPoint({6.0f, 5.0f}));
}

TEST_F(Fingers, APinchNeitherDrawsNorSelectsNorMoves) {
    // With a phase in the level, the check of m_IsSplit below has a meaning: two pinches that
    // begin on the same anchor must not split it like a repeated tap.
    HydraulicsPhases::CreatePhase({}, "phase");
    Driver::RunFrames(60);  // so that the game's clock is well past 0, where timers begin
    PinchFrom({0.0f, 5.0f});
    PinchFrom({0.0f, 5.0f});
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
    EXPECT_FALSE(BridgeJoints::GetJointAtPoint({0.0f, 5.0f})->m_IsSplit);
    // A single finger on the same anchor does draw, so it was the second finger that prevented it
    // above. The edge is also needed by the steps below.
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 1);

    GameToolMode::SetMode(GameToolModeType::MOVE);
    // Without the grid, even the slip of 4 pixels would show in the position of the joint.
    // Snapping could hide it.
    GameUI::m_Grid->SetActive(false);
    PinchFrom({2.0f, 5.0f});
    EXPECT_EQ(BridgeEdges::m_Edges[0]->m_JointB->Position(), Vector3(2.0f, 5.0f));
    GameUI::m_Grid->SetActive(true);

    GameToolMode::SetMode(GameToolModeType::SELECT);
    PinchFrom({1.0f, 5.0f});
    EXPECT_TRUE(BridgeSelectionSet::IsEmpty());
    // The same place with one finger selects the beam, which proves that the tool was ready to.
    Touch(1, {1.0f, 5.0f});
    Touch(1, {1.0f, 5.0f}, false);
    EXPECT_FALSE(BridgeSelectionSet::IsEmpty());

    BridgeSelectionSet::CopySelectionSet();
    // A reference to the copy that hangs on the pointer, while its position is saved by value for
    // the comparison.
    const Transform& copy = ClipboardManager::m_ClipboardContainer->transform;
    const Vector3 copyPosition = copy.Position();
    PinchFrom({4.0f, 7.0f});
    EXPECT_EQ(copy.Position(), copyPosition);

    GoTo(GameState::SANDBOX);
    const Transform& car = Vehicles::m_Vehicles[0]->GetTransform();
    const Vector3 position = car.Position();
    // Half a metre above the position of the car, so that the first finger lands on its body.
    PinchFrom(position.XY() + Vector2(0.0f, 0.5f));
    EXPECT_EQ(car.Position(), position);
    Ui().m_TopBar->OnSelectionMode();
    // Begins beside the car, where a stroke in selection mode would draw a frame around things.
    PinchFrom(position.XY() - Vector2(1.0f, 1.0f));
    EXPECT_TRUE(SandboxSelectionSet::IsEmpty());
}

// Two fingers that tap together are a pinch. Widgets that react as soon as they are pressed must take that
// back.
TEST_F(Fingers, TwoThatTapTogetherPressNothing) {
    // The first finger lands, slips by 5 pixels and is lifted last. The second comes and goes in
    // between. The final second keeps this tap apart from the next one.
    const auto tapWith = [](Vector2 first) {
        const Vector2 second = first + Vector2(90.0f, 60.0f);
        TouchPixels(1, first);
        TouchPixels(1, first + Vector2(3.0f, 4.0f));
        for (const bool isDown : {true, false}) TouchPixels(2, second, isDown);
        TouchPixels(1, first, false);
        Driver::RunSeconds(1.0);
    };
    tapWith(MiddleOf("WoodButton"));
    // The wood button would have changed the material, so it must still be the road.
    EXPECT_EQ(Bridge::m_BuildMaterialType, BridgeMaterialType::ROAD);
    tapWith(MiddleOf("TopBar/MainMenuButton"));
    EXPECT_TRUE(ActivePanels::None());

    ASSERT_EQ(Driver::Tap("TopBar/MainMenuButton"), "");
    Driver::RunSeconds(1.0);
    ASSERT_EQ(Driver::Tap("PauseMenu/Settings"), "");
    Driver::RunSeconds(1.0);
    ASSERT_EQ(Driver::Tap("Settings/AudioTab"), "");
    Driver::RunSeconds(1.0);
    const auto& slider = *Find("Settings/AudioPanel").GetBelow<Slider>();
    const float value = slider.Value();
    // A slider would jump to the place of the touch as soon as it is pressed, so its old value
    // must come back.
    tapWith(slider.GetElement().PixelRect().Center());
    EXPECT_EQ(slider.Value(), value);
    // Leaves the settings and then the pause menu, which were opened above.
    for (int i = 0; i < 2; i++) Driver::PressKey(KeyCode::Escape), Driver::RunSeconds(1.0);

    GoTo(GameState::SANDBOX);
    SandboxItem* car = Vehicles::m_Vehicles[0]->m_SandboxItem;
    // The car is selected beforehand, so that the checks below notice if a new item took over the
    // selection, even for a moment.
    SandboxSelectionSet::SelectItem(car);
    ASSERT_EQ(Driver::Tap("SandboxCreateObjectsButton"), "");
    Driver::RunSeconds(1.0);
    const size_t numItems = SandboxItems::m_Items.size();
    // Pressing a tile makes a new item at once. Once the second finger lands, that item has to
    // disappear again.
    tapWith(MiddleOf("SandboxCreateObjects/Tiles/Rock"));
    EXPECT_EQ(SandboxItems::m_Items.size(), numItems);
    EXPECT_EQ(SandboxSelectionSet::GetSelectedItem(), car);

    // The bar would open the order of events. As long as that is closed, the button inside can't
    // be clicked.
    tapWith(MiddleOf("EventEditor/CollapseBar"));
    EXPECT_FALSE(CanClick("EventEditor/AddHydraulicsPhaseButton"));
}

// The finger slips a few pixels during the tap.
TEST_F(Fingers, AnUnsteadyTapOpensTheOrderOfEventsAndChoosesThere) {
    GoTo(GameState::SANDBOX);
    const auto tap = [](Vector2 point) {
        // The finger is lifted about 6 pixels from where it landed, which must still be a tap.
        Stroke(1, point, point + Vector2(3.0f, 5.0f));
        Driver::RunSeconds(1.0);
    };
    tap(MiddleOf("EventEditor/CollapseBar"));
    EXPECT_TRUE(CanClick("EventEditor/AddHydraulicsPhaseButton"));
    const SandboxItem& car = *Vehicles::m_Vehicles[0]->Object().Get<SandboxItem>();
    // The icon that stands for the car in the order of events. Tapping it has to select the car
    // itself in the level.
    const SceneObject& icon = EventTimelines::GetUnitMatchingGameObject(car.Object())->Object();
    tap(icon.Get<Element>()->PixelRect().Center());
    EXPECT_EQ(SandboxSelectionSet::GetSelectedItem(), &car);
}

// The first tap is 0.8 metres away from the beam, which is too far. While the finger is down, the beam that
// will go is lit.
TEST_F(Fingers, TheEraserMeansTheNearestBeam) {
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    const BridgeEdge& beam = *BridgeEdges::m_Edges.back();
    GameToolMode::SetMode(GameToolModeType::ERASE);
    Touch(1, {1.0f, 5.8f});
    EXPECT_FALSE(beam.IsSelected());
    Touch(1, {1.0f, 5.8f}, false);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    // Now the finger is 0.25 metres from the beam, which is near enough. Touching only marks it,
    // and lifting the finger erases it.
    Touch(1, {1.0f, 5.25f});
    EXPECT_TRUE(beam.IsSelected());
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    Touch(1, {1.0f, 5.25f}, false);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
}

// The two fingers lie on the order of events, which can be zoomed.
TEST_F(Fingers, TwoAtRestZoomNothing) {
    GoTo(GameState::SANDBOX);
    const Panel_EventEditor& events = *Ui().m_EventEditor;
    const auto corners = events.m_StagesRectTransform->Corners();
    // The midpoint of two opposite corners is the middle of the area, and that of two neighbours
    // is on its edge. So the fingers are half the area apart.
    Input::ReportTouch(1, (corners[0] + corners[2]) * 0.5f, true);
    Input::ReportTouch(2, (corners[1] + corners[2]) * 0.5f, true);
    const float before = events.m_ZoomScale;
    // Both fingers arrive together and then don't move. Their first distance must not be taken for
    // a change from an earlier one.
    Driver::RunFrames(5);
    EXPECT_EQ(events.m_ZoomScale, before);
}

// The stroke ends on one of the bars, or a call interrupts it.
TEST_F(Fingers, AStrokeThatEndsOutsideTheLevelOrIsCutShortBuildsNothing) {
    // A call takes the fingers away and pauses the game. The tap on Resume also checks that the
    // pause menu has opened.
    const auto leave = [] {
        Input::ReleaseAll();
        engine::Window::ReportPause(true);
        Driver::RunFrames();
        EXPECT_EQ(Driver::Tap("PauseMenu/Resume"), "");
    };
    const std::function<void()> endings[] = {[] {
                                                 Stroke(1, OnScreen({0.0f, 5.0f}), MiddleOf("TopBar"));
                                             },
                                             [] {
                                                 Stroke(1, OnScreen({0.0f, 5.0f}), MiddleOf("BottomBar"));
                                             },
                                             [&] {
                                                 // In the last two cases the finger is never lifted
                                                 // properly, although the road to (2, 5) is already
                                                 // shown.
                                                 Touch(1, {0.0f, 5.0f});
                                                 Touch(1, {2.0f, 5.0f});
                                                 leave();
                                             },
                                             [] {
                                                 Touch(1, {0.0f, 5.0f});
                                                 Touch(1, {2.0f, 5.0f});
                                                 Input::ReleaseAll();
                                             }};
    for (const auto& end : endings) {
        end();
        Driver::RunSeconds(1.0);
        // A tap in the sky, which would finish a stroke that was still pending. Since there must
        // be no edges after each ending, one test can try them in turn.
        Stroke(1, OnScreen({4.0f, 9.0f}), OnScreen({4.0f, 9.0f}));
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
    }
}

TEST_F(Fingers, FromASplitJointAStrokeDrawsAndATapChooses) {
    OpenLevelWithBridge("3-04");
    const BridgeEdge& road = *BridgeEdges::GetEdgeFromJoints(BridgeJoints::GetJointAtPoint({8.75f, 6.0f}),
                                                             BridgeJoints::GetJointAtPoint({7.0f, 6.0f}));
    // The road has to begin on part B, or the switch to part A at the end would prove nothing.
    ASSERT_EQ(road.m_JointBPart, SplitJointPart::B);
    int numEdges = BridgeEdges::GetNumActiveEdges();
    // The badge is the small number that tells the part of the joint.
    const Vector2 joint = OnScreen({7.0f, 6.0f}), badge = OnScreen({7.5f, 6.0f});
    // The first stroke starts 12 pixels beside the joint and the second on the badge. Both must
    // draw a new edge and leave the part of the old road alone.
    for (const auto& [start, end] : {std::pair(joint + Vector2(12.0f, 0.0f), Vector2(7.0f, 4.5f)),
                                     std::pair(badge, Vector2(8.0f, 4.75f))}) {
        // Keeps the strokes apart, so that two of them in the same place don't count as a double
        // tap.
        Driver::RunSeconds(1.0);
        Stroke(1, start, OnScreen(end));
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), ++numEdges);
        EXPECT_EQ(road.m_JointBPart, SplitJointPart::B);
    }
    // The same badge, but this time without a movement. Now the part switches from B to A, and
    // nothing is built.
    Stroke(1, badge, badge);
    EXPECT_EQ(road.m_JointBPart, SplitJointPart::A);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), numEdges);
}

// A thumb that holds the phone rests on the screen's edge or in the sky, while another finger draws.
TEST_F(Fingers, OneThatRestsTakesNothingFromTheOneThatActs) {
    // The first place is 3 pixels from the left edge of the screen, and the second is high above
    // the bridge.
    const Vector2 edge(3.0f, 350.0f), sky = OnScreen({6.0f, 9.0f});
    int numEdges = 0;
    Vector2 end(0.0f, 5.0f);
    const auto draws = [&] {
        // Each call carries on where the last one ended: from x = 0 to 1.5, then to 3, then to
        // 4.5. std::exchange returns the old end and stores the new one.
        const Vector2 start = std::exchange(end, end + Vector2(1.5f, 0.0f));
        Stroke(2, OnScreen(start), OnScreen(end));
        Driver::RunSeconds(1.0);
        // Adds to the expected number itself, so each call must stand for exactly one new road.
        return BridgeEdges::GetNumActiveEdges() == ++numEdges;
    };
    TouchPixels(1, edge);
    EXPECT_TRUE(draws());
    TouchPixels(1, edge, false);
    TouchPixels(1, sky);
    Driver::RunSeconds(0.5);
    // The finger has been resting for half a second now. Two roads in a row show that the first
    // stroke didn't end its rest.
    EXPECT_TRUE(draws() && draws());
    TouchPixels(1, sky, false);

    // While a finger draws, the palm of the hand touches the screen and moves.
    Touch(2, end);
    // The road is already being drawn when the palm lands, so the two must not become a pinch.
    Touch(2, end + Vector2(1.0f, 0.0f));
    TouchPixels(1, sky);
    TouchPixels(1, sky + Vector2(20.0f, 0.0f));
    Touch(2, end + Vector2(1.5f, 0.0f));
    Touch(2, end + Vector2(1.5f, 0.0f), false);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), ++numEdges);
    Driver::RunSeconds(0.5);
    // The interface has to answer too once both touches have ended.
    Stroke(2, MiddleOf("TopBar/SimButton"), MiddleOf("TopBar/SimButton"));
    EXPECT_TRUE(RunUntil([] { return State() == GameState::SIM; }));
}

// On both phones the screen is about 62 mm high. The thumb moves by 1 mm to both sides.
TEST_F(Fingers, AThumbThatTremblesRests) {
    for (const Vector2 screen : {Vector2(2400.0f, 1080.0f), Vector2(1334.0f, 750.0f)}) {
        Screen::SetSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
        // Opens the level again, so that the count of edges starts from 0 on the second screen.
        OpenLevel("FirstBridge");
        // 1080 / 62 gives about 17 pixels for a millimetre on the first screen, and 750 / 62 about
        // 12 on the second.
        const float millimetre = screen.y / 62.0f;
        const Vector2 thumb(6.0f * millimetre, screen.y * 0.4f);
        // Counts on across the calls of `tremble`, so that the thumb keeps changing sides. Between
        // two reports it moves by 2 mm.
        int frame = 0;
        const auto tremble = [&](int frames) {
            for (; frames > 0; frames--)
                TouchPixels(3, thumb + Vector2(frame++ % 2 ? millimetre : -millimetre, 0.0f));
        };
        TouchPixels(3, thumb);
        // Each round builds a road of 1.5 metres that joins the last one. In round 2 the finger
        // goes from x = 1.5 over 2.25 to 3.
        for (int numEdges = 1; numEdges <= 3; numEdges++) {
            tremble(40);
            const Vector2 end(static_cast<float>(numEdges) * 1.5f, 5.0f);
            for (const float t : {0.0f, 0.5f, 1.0f}) {
                Touch(1, end - Vector2(1.5f * (1.0f - t), 0.0f));
                // The thumb also moves while the other finger draws, which must not be read as a
                // pinch.
                tremble(2);
            }
            Touch(1, end, false);
            EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), numEdges) << screen.x;
        }
        TouchPixels(3, thumb, false);
    }
}

// The second finger lands 0, 1 or 3 frames after the first.
TEST_F(Fingers, TwoNeverEraseHoweverLateTheSecondLands) {
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    GameToolMode::SetMode(GameToolModeType::ERASE);
    // The first finger lies right on the beam, so a game that acted too early would erase it.
    const Vector2 first = OnScreen({1.0f, 5.0f}), second = first + Vector2(150.0f, 80.0f);
    for (const int framesLater : {0, 1, 3}) {
        const float size = Cameras::GetOrthographicSize();
        TouchPixels(1, first);
        Driver::RunFrames(framesLater);
        TouchPixels(2, second);
        for (const float offset : {10.0f, 30.0f, 60.0f}) {
            // Reported without running a frame, so that both fingers move outwards at the same
            // time.
            Input::ReportTouch(1, first - Vector2(offset, 0.0f), true);
            TouchPixels(2, second + Vector2(offset, 0.0f));
        }
        TouchPixels(1, first - Vector2(60.0f, 0.0f), false);
        TouchPixels(2, second + Vector2(60.0f, 0.0f), false);
        EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
        // The fingers did zoom, so they were understood as a pinch and not just ignored.
        EXPECT_LT(Cameras::GetOrthographicSize(), size);
        // The view has to go back, because `first` was calculated only once and must lie on the
        // beam in the next round.
        Cameras::SetOrthographicSize(size);
        PointsOfView::SnapTo(PointOfViewType::BUILD);
        Driver::RunSeconds(0.5);
    }
    const Vector2 point = OnScreen({1.0f, 5.0f});
    Stroke(1, point, point);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0) << "one tap should erase";
}

// The resting finger lies 31 pixels from the button, so that a click there could count as the second one of a
// double click.
TEST_F(Fingers, OneThatHasRestedWasNoFirstClick) {
    const Vector2 button = MiddleOf("TopBar/SimButton");
    // Rests long enough that it can't be the first half of a double click with the tap that
    // follows.
    TouchPixels(1, button - Vector2(0.0f, 31.0f));
    Driver::RunSeconds(1.0);
    IgnoreSecondClick();
    Stroke(2, button, button);
    EXPECT_TRUE(RunUntil([] { return State() == GameState::SIM; }));
}

// In the editor a press on a bank would select and move it.
TEST_F(Fingers, AThumbMayRestOnABankOfTheEditor) {
    GoTo(GameState::SANDBOX);
    const auto height = [] { return Vehicles::m_Vehicles[0]->GetTransform().Position().y; };
    // One thumb lies at the very edge of the screen and the other well inside it.
    for (const float x : {3.0f, 150.0f}) {
        const Vector2 thumb(x, 100.0f);
        // Makes sure that there really is a bank below the thumb, as the test would otherwise say
        // nothing about it.
        ASSERT_EQ(SandboxItems::GetItemUnderPos(thumb)->m_Type, SandboxItemType::TERRAIN);
        TouchPixels(1, thumb);
        Driver::RunSeconds(0.5);
        // Calculated in each round, because the stroke of the previous round has lifted the car.
        // The point is 0.7 metres above its position, on the body.
        const Vector2 car =
            OnScreen(Vehicles::m_Vehicles[0]->GetTransform().Position().XY() + Vector2(0, 0.7f));
        const float before = height();
        Stroke(2, car, car + Vector2(0.0f, 60.0f));
        // The car follows the second finger upwards, though the thumb was there first.
        EXPECT_GT(height(), before + 0.5f);
        TouchPixels(1, thumb, false);
        Driver::RunSeconds(1.0);
    }
}

// The points of the level under both fingers have to stay under them.
TEST_F(Fingers, WhatTheyPinchStaysBelowThem) {
    for (const Vector2 screen : {Vector2(1280.0f, 720.0f), Vector2(2400.0f, 1080.0f)}) {
        Screen::SetSize(static_cast<int>(screen.x), static_cast<int>(screen.y));
        Cameras::SetOrthographicSize(10.0f);
        Driver::RunFrames(2);
        const Vector2 left = screen * 0.4f, right = screen * 0.5f;
        // Converts with the camera as it is at the time of the call. So the same function gives
        // the points before the pinch and those after it.
        const auto below = [](Vector2 pixels) { return Cameras::MainCamera()->ScreenToWorld(pixels).XY(); };
        const Vector2 first = below(left), second = below(right);
        TouchPixels(1, left);
        TouchPixels(2, right);
        // On the first screen, the fingers go from (512, 288) and (640, 360) to (448, 252) and
        // (768, 432). That is 2.5 times the distance. The movement is uneven, so zooming around
        // the middle of the screen alone would miss both points.
        const Vector2 newLeft = left - screen * 0.05f, newRight = right + screen * 0.1f;
        Input::ReportTouch(1, newLeft, true);
        TouchPixels(2, newRight);
        EXPECT_LT(Distance(below(newLeft), first), 0.01f);
        EXPECT_LT(Distance(below(newRight), second), 0.01f);
        TouchPixels(1, newLeft, false);
        TouchPixels(2, newRight, false);
    }
}

// The finger lands beside the slider or the joint, but nothing else is as near.
TEST_F(Fingers, TheNearestOfWhatLiesBelowTheTipIsMeant) {
    OpenLevelWithBridge("3-04");
    const PistonSlider& slider = *Pistons::m_Pistons[0]->m_Slider;
    const float before = slider.GetNormalizedValue();
    const Vector2 knob = OnScreen(slider.GetTransform().Position().XY());
    // Starts nearly 20 pixels from the middle of the slider and pulls it to the right and down,
    // which has to raise its value.
    Stroke(1, knob + Vector2(10.0f, 17.0f), knob + Vector2(40.0f, -20.0f));
    EXPECT_GT(slider.GetNormalizedValue(), before);

    const int numEdges = BridgeEdges::GetNumActiveEdges();
    // About 21 pixels beside the joint at (2.5, 7.25).
    const Vector2 besideJoint = OnScreen({2.5f, 7.25f}) + Vector2(12.0f, 17.0f);
    // A tap there builds nothing. The drag from the same place has to begin at the joint and does
    // build.
    Stroke(1, besideJoint, besideJoint);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), numEdges);
    Driver::RunSeconds(1.0);
    Stroke(1, besideJoint, OnScreen({3.25f, 8.5f}));
    EXPECT_GT(BridgeEdges::GetNumActiveEdges(), numEdges);
}

// Points beside each object, which fingers should still find. The tap slips by a few pixels.
TEST_F(Fingers, InTheEditorTheyMeanTheNearestThingAndMoveNothingByATap) {
    OpenLevelWithBridge("Everything");
    GoTo(GameState::SANDBOX);
    using enum SandboxItemType;
    const std::pair<Vector2, SandboxItemType> cases[] = {
        {{-0.4f, 9.4f}, ANCHOR},                 // beside the anchor, on the road
        {{22.4f, 6.0f}, ANCHOR},                 // nearer than the other anchor in this bank
        {{10.0f, 9.1f}, CHECKPOINT},             // below the checkpoint
        {{25.6f, 10.0f}, VEHICLE_STOP_TRIGGER},  // to the left of the flag's pole
        {{-4.0f, 9.7f}, VEHICLE},
        {{12.8f, 4.4f}, PLATFORM},  // only a thin platform
        {{7.0f, 3.3f}, WATER},
        {{-3.0f, 6.0f}, TERRAIN}};
    for (const auto& [point, kind] : cases) {
        const Vector2 pixels = OnScreen(point);
        TouchPixels(1, pixels);
        // The slip is nearly 8 pixels, which must not count as dragging the object.
        TouchPixels(1, pixels + Vector2(6.0f, 5.0f));
        TouchPixels(1, pixels + Vector2(6.0f, 5.0f), false);
        const SandboxItem* item = SandboxSelectionSet::GetSelectedItem();
        ASSERT_TRUE(item) << point.x;
        EXPECT_EQ(item->m_Type, kind) << point.x;
        // Still a single state to undo, so the slip was not recorded as a movement.
        EXPECT_EQ(SandboxUndo::m_States.size(), 1u) << point.x;
        // Without this, the next tap could pass thanks to the old selection, or could land on its
        // panel.
        SandboxSelectionSet::CancelSelection();
        Driver::RunSeconds(1.0);
    }
}

// The anchor is dropped at the right edge, where the panel of the selected object opens.
TEST_F(Fingers, WhatTheyPutAtTheEdgeStaysInSight) {
    GoTo(GameState::SANDBOX);
    ASSERT_EQ(Driver::Tap("SandboxCreateObjectsButton"), "");
    Driver::RunSeconds(1.0);
    // Drags the tile out of the panel, which creates the anchor and drops it where the finger is
    // lifted.
    Stroke(1, MiddleOf("SandboxCreateObjects/Tiles/Anchor"), {1250.0f, 360.0f});
    Driver::RunSeconds(1.0);
    const SandboxItem* anchor = SandboxSelectionSet::GetSelectedItem();
    ASSERT_TRUE(anchor);
    // The anchor must be to the left of the panel, so the view has to make room for it if
    // necessary.
    EXPECT_LT(OnScreen(anchor->GetTransform().Position().XY()).x,
              Find("SandboxMenu").Get<Element>()->PixelRect().x);
}

TEST_F(Fingers, AGestureBelongsToWhereItBegan) {
    const Vector3 view = Cameras::MainTransform().Position();
    // The stroke ends in the sky, where one that had begun there would pan the view.
    Stroke(1, MiddleOf("WoodButton"), OnScreen({6.0f, 8.0f}));
    EXPECT_EQ(Cameras::MainTransform().Position(), view);

    // The slider is behind a button of the bar, so a tap there means the button.
    OpenLevelWithBridge("3-04");
    const Vector2 button = MiddleOf("WoodButton");
    const Vector2 slider = Pistons::m_Pistons[0]->m_Slider->GetTransform().Position().XY();
    // Moves the camera until the slider of the piston lies exactly below the button. One frame
    // later both are under the same pixel.
    Cameras::MainTransform().Translate(slider - Cameras::MainCamera()->ScreenToWorld(button).XY());
    Driver::RunFrames();
    Stroke(1, button, button);
    EXPECT_FALSE(Pistons::m_SliderFollowingMouse);

    Screen::SetSize(2400, 1080);
    GoTo(GameState::SANDBOX);
    ASSERT_EQ(Driver::Tap("SandboxResourcesButton"), "");
    Driver::RunSeconds(1.0);
    const int32_t budget = Budget::m_RoadBudget;
    // Drags the list by widgets that would react to a tap. It has to scroll without changing them.
    for (const char* start : {"Road/Count/InputField", "Road/Count/ButtonIncrease", "Wood/Toggle"}) {
        // These are a field, a button and a switch, so a touch could otherwise be taken for
        // typing, counting or toggling.
        const Vector2 point = MiddleOf(start);
        TouchPixels(1, point);
        TouchPixels(1, point + Vector2(0.0f, 60.0f));
        TouchPixels(1, point + Vector2(0.0f, 120.0f));
        // The finger stays down while waiting, so the list can't glide on, and it must have
        // followed the finger by 120 pixels.
        Driver::RunSeconds(1.0);
        EXPECT_NEAR(MiddleOf(start).y, point.y + 120.0f, 2.0f) << start;
        TouchPixels(1, point + Vector2(0.0f, 120.0f), false);
        // The drag began on a field in the first round, and that must not have received the focus.
        EXPECT_EQ(FocusedWidget(), nullptr);
        // Brings the list back, so that the next widget is in its usual place and can be reached.
        Find("SandboxResources/Body").Get<ScrollView>()->ScrollToTop();
    }
    EXPECT_EQ(Budget::m_RoadBudget, budget);
}

// The keyboard of a phone covers the lower half of the screen.
TEST_F(Fingers, TheKeyboardComesAndGoesWithTheFieldWhichStaysInSight) {
    Device::SetPhone(true);
    Screen::SetSize(2400, 1080);
    GoTo(GameState::SANDBOX);
    // Begins with the keyboard closed, so that the check below shows that the tap opened it.
    engine::Window::StopTextInput();
    ASSERT_EQ(Driver::Tap("SandboxResourcesButton"), "");
    Driver::RunSeconds(1.0);
    const std::string field = "Steel/Count/InputField";
    const Vector2 point = MiddleOf(field);
    Stroke(1, point, point);
    Driver::RunFrames();
    EXPECT_TRUE(engine::Window::IsTextInputActive());
    // 540 is half the height of 1080. The field must have moved above that, out of the part that
    // the keyboard covers.
    EXPECT_GT(MiddleOf(field).y, 540.0f);
    // The place of the button is read only now, since the panel may have moved with the field.
    Stroke(1, MiddleOf("SandboxResources/CancelButton"), MiddleOf("SandboxResources/CancelButton"));
    Driver::RunSeconds(1.0);
    EXPECT_FALSE(engine::Window::IsTextInputActive());
    EXPECT_FALSE(Ui().m_SandboxResources->IsActiveAndEnabled());

    OpenLevelWithBridge("Everything");
    GoTo(GameState::SANDBOX);
    // (17, 13.4) is on a custom shape.
    Stroke(1, OnScreen({17.0f, 13.4f}), OnScreen({17.0f, 13.4f}));
    Driver::RunSeconds(1.0);
    // Opens the choice of colors for the shape that was just tapped.
    ASSERT_EQ(Driver::Tap("SandboxEditCustomShape/ColorButton"), "");
    Driver::RunFrames();
    EXPECT_FALSE(engine::Window::IsTextInputActive())
        << "the keyboard should stay closed, because it would hide the colors";
}

}  // namespace
