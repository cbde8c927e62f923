/*
 * Drives the level editor through pointer, keys and widgets, and checks the result in the saved
 * records, in the budget and in a run. The long test is a chain: land, objects, events and rules
 * are made, saved, cleared and loaded, and a bridge is built on what was loaded, so a slip early
 * on shows up as a failure later. Its small steps are static helpers which rely on the panel that
 * the step before has left open. World positions are given in metres, while the helpers for
 * holding and for widgets work in pixels. The other tests look at the still camera, at where
 * vehicles are put, and at a car on a ramp.
 */
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/ui/controls/DropDown.h"
#include "game/input/GameStateCommonInput.h"
#include "level/ramps/Ramp.h"
#include "level/ramps/SplineControlPoint.h"
#include "level/shapes/CustomShape.h"
#include "level/shapes/CustomShapeHandles.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "level/themes/ThemeStub.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/vehicles/Vehicle.h"
#include "tests/Story.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/Panel_SandboxSettings.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

using namespace engine;

namespace {

// Makes levels in the editor as a player does, from the first object to the run.
class MakeALevel : public InTheEditor {
  protected:
    // The result is in pixels, as Hold and Driver::MoveTo want it, unlike the metres that Drag and
    // ClickAt take.
    static Vector2 CenterOf(const SceneObject& widget) { return widget.Get<Element>()->PixelRect().Center(); }
    // Finds the icon through the item's unit in the event timelines. The place is true for this
    // moment alone: it has to be read again after a drop has rearranged the icons.
    static Vector2 IconOf(const SandboxItem& item) {
        return CenterOf(EventTimelines::GetUnitMatchingGameObject(item.Object())->Object());
    }
    // Leaves the button down, so that a test can look at the state in the middle of a drag. The
    // caller has to release it.
    static void Hold(Vector2 fromPixel, Vector2 toPixel) {
        Driver::MoveTo(fromPixel);
        Driver::Press();
        Driver::MoveTo(toPixel);
        Driver::RunFrames(2);
    }
    // Waits until the panel has come to rest, because callers read the pixel positions of its
    // icons next.
    static void ToggleEventEditor() {
        Click("EventEditor/CollapseButton");
        Settle();
    }

    // Moves the left bank with its anchor by 2 m, so that the gap reaches from x = 2 to x = 12, and sets the
    // height of the water.
    static void ShapeTheLand() {
        Drag({-3.0f, 2.0f}, {-1.0f, 2.0f});
        // The middle of the gap, (2 + 12) / 2 = 7, where a click hits the water and opens its
        // panel.
        ClickAt({7.0f, 1.0f});
        TypeInto("SandboxEditWater/InputFieldHeight", "1.5");
    }

    // One of each kind, all clear of the road and of the boat.
    static void PlaceObjects() {
        // Each kind is placed once, since the long test counts one of each after loading. A number
        // is typed right after its object is placed, while that object's panel is still open.
        Place("Objects/Anchor", Vector2(2.0f, 3.0f));
        Place("Objects/Rock", Vector2(-10.0f, 1.0f));
        TypeInto("SandboxEditRock/InputFieldScaleY", "50");
        Place("Objects/SupportPillar", Vector2(-6.0f, 1.0f));
        TypeInto("SandboxEditSupportPillar/InputFieldScaleY", "40");
        Place("Objects/Island", Vector2(-12.0f, 2.0f));
        TypeInto("SandboxEditTerrain/InputFieldPosX", "-20");
        Place("Objects/Pillar", Vector2(13.0f, 5.0f));
        Place("Objects/Platform", Vector2(-12.0f, 10.0f));
        Place("Objects/FlyingObject", Vector2(15.0f, 10.0f));
    }

    // Needs ShapeTheLand first, because the size that it looks for is that of the water made
    // there.
    static void ShapeAShapeAndARamp() {
        const CustomShape& shape =
            *Place("Objects/CustomShape", Vector2(8.0f, 10.0f))->Object().Get<CustomShape>();
        // The gap from x = 2 to x = 12 is 10 m wide, and 1.5 m is the height that was typed.
        const std::string size = "W: 10.00 m\nH: 1.50 m";
        EXPECT_TRUE(Shows(size));
        Push("SandboxEditCustomShape/EditShape");
        EXPECT_FALSE(Shows(size)) << "the size of the water would cover the handles";
        const Vector2 corner = PositionOf(*shape.Object().GetBelow<CustomShapeVert>());
        // Pulls the corner straight away from the centre by half its distance, so one that is 1 m
        // away ends at 1.5 m. Going outwards keeps the shape from folding over itself.
        Drag(corner, corner + (corner - PositionOf(shape)) * 0.5f);
        // One handle for each mode. The loaded level is expected to have exactly one pin and one
        // anchor.
        for (const char* mode : {"EditStaticPins", "EditDynamicAnchors"}) {
            Push(std::string("SandboxEditCustomShapeTools/") + mode);
            Push("SandboxEditCustomShapeTools/DuplicateButton");
        }
        Push("SandboxEditCustomShapeTools/ButtonBack");

        const Ramp& ramp = *Place("Objects/Ramp", Vector2(-2.0f, 10.0f))->Object().Get<Ramp>();
        Push("SandboxEditRamp/ButtonEditSpline");
        // Taken before the drag, as the value to compare with afterwards.
        const Vector2 end = PositionOf(*ramp.m_ControlPoints.front());
        Drag(end, end + Vector2(0.0f, 1.0f));
        EXPECT_NEAR(PositionOf(*ramp.m_ControlPoints.front()).y, end.y + 1.0f, 0.2f);
        Push("SandboxEditRampSpline/ButtonBack");
    }

    // Leaves the panel of checkpoints open, so a caller can go on adding to the same vehicle.
    static const SandboxItem& AddVehicleWithCheckpoint(const std::string& name) {
        const SandboxItem& vehicle = *Place("Vehicles/" + name);
        Push("SandboxEditVehicle/ButtonCheckpoints");
        Push("SandboxEditVehicleCheckpoints/ButtonAdd");
        return vehicle;
    }

    static void SetRulesAndTheme() {
        Click("SandboxResourcesButton");
        TypeInto("SandboxResources/CashBudget", "20000");
        TypeInto("SandboxResources/Wood", "30");
        // Switches steel off. The long test expects it to be forbidden after loading.
        Push("SandboxResources/Steel/Toggle");
        Click("SandboxSettingsButton");
        Click("SandboxSettings/ThemeDropdown");
        // An entry of the open list is named by its index and its text, so the text is read from
        // the dropdown itself. Entry 1 is the second one.
        Click("Dropdown List/Item 1: " + Ui().m_SandboxSettings->Object().GetBelow<DropDown>()->Options()[1]);
        Click("SandboxSettings/CancelButton");
    }

    // Spans the gap from x = 2 to x = 12 with 5 pieces of deck, 10 diagonals and 4 pieces on top,
    // which makes the 19 edges that the test counts.
    static void BuildATruss() {
        for (float x = 2.0f; x < 12.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
        Click("WoodButton");
        for (float x = 2.0f; x < 12.0f; x += 2.0f) {
            Drag({x, 5.0f}, {x + 1.0f, 6.5f});
            Drag({x + 1.0f, 6.5f}, {x + 2.0f, 5.0f});
            // Joins this triangle's tip to the one before. For x = 4 that is from (3, 6.5) to (5,
            // 6.5); the first triangle has none before it.
            if (x > 2.0f) Drag({x - 1.0f, 6.5f}, {x + 1.0f, 6.5f});
        }
    }
};

struct Hardware {
    std::string name;
    bool hasFinger = false;
    int width = 1280, height = 720;
};

// Runs the long test once for each kind of screen and pointer.
class MakeALevelOn : public MakeALevel, public testing::WithParamInterface<Hardware> {
  protected:
    void SetUp() override {
        // Pointer and screen size are set before the editor starts, so that it is laid out for
        // them from its first frame.
        Driver::UseFinger(GetParam().hasFinger);
        Screen::SetSize(GetParam().width, GetParam().height);
        MakeALevel::SetUp();
        // Just the phone has another height, 1080. The others keep the camera as the base class
        // has set it up.
        if (GetParam().height == 720) return;
        Cameras::SetOrthographicSize(15.0f);  // a phone's trays cover more of the screen
        Driver::RunFrames();
    }
};

// The names become the endings of the test names, so they must differ and consist of letters,
// digits or underscores.
INSTANTIATE_TEST_SUITE_P(, MakeALevelOn,
                         testing::Values(Hardware{"Desktop"}, Hardware{"Tablet", true},
                                         Hardware{"Phone", true, 2400, 1080}),
                         [](const auto& info) { return info.param.name; });

TEST_P(MakeALevelOn, FromNothingToAPassedRun) {
    Story story;
    CHAPTER(story, "Land and objects are placed.");
    ShapeTheLand();
    PlaceObjects();
    ShapeAShapeAndARamp();
    const SandboxItem& buggy = AddVehicleWithCheckpoint("DuneBuggy");
    const SandboxItem& scooter = AddVehicleWithCheckpoint("Vespa");
    // The boat gets no checkpoint, which leaves two in the level: the buggy's and the scooter's.
    const SandboxItem& boat = *Place("Vehicles/SpeedBoat");
    Click("SandboxCreateVehicles/CancelButton");

    CHAPTER(story, "The events are put into order.");
    ToggleEventEditor();
    Click("AddHydraulicsPhaseButton");
    // Puts the boat into a stage of its own before the buggy's, and the phase into the boat's stage.
    const Vector2 column = IconOf(scooter) - IconOf(buggy);
    // One column is the distance between the icons of two neighbouring stages. With the buggy at x
    // = 100 and the scooter at x = 180, the boat is dropped at x = 60, before the buggy's stage
    // and not into it.
    Hold(IconOf(boat), IconOf(buggy) - column * 0.5f);
    Driver::Release();
    // Lets the icons move to their new places, since the next line reads them again.
    Driver::RunFrames(2);
    // The phase was added last, so its icon is one column after the scooter's.
    Hold(IconOf(scooter) + column, IconOf(boat));
    Driver::Release();
    ToggleEventEditor();

    CHAPTER(story, "The level is saved.");
    const std::string oldTheme = Theme::Stub().m_ThemeName;
    SetRulesAndTheme();
    Click("TopBar/MainMenuButton");
    Settle();
    Click("PauseMenu/Save");
    Settle();
    Click("SaveSandboxLayout/SaveButton");
    Driver::Type("All in one");
    Click("PopUpInputField/OkButton");
    // Recorded before the level is cleared, to be compared with what is loaded.
    const Bytes made = SandboxLayout::SerializeToProxies()->SerializeBinary();

    CHAPTER(story, "The level is cleared and loaded.");
    Click("TopBar/TrashButton");
    Click("PopUpMessage/OkButton");
    // Proves that the level is really empty, so that all that is found later must come from the
    // saved one.
    EXPECT_TRUE(SandboxLayout::SerializeToProxies()->m_Vehicles.empty());
    Click("TopBar/MainMenuButton");
    Settle();
    Click("PauseMenu/Load");
    Settle();
    Click("LoadSandboxLayout/LoadButton");
    Settle();

    CHAPTER(story, "The loaded level has everything that was made.");
    const SandboxLayoutData level = *SandboxLayout::SerializeToProxies();
    // Equal lengths show that nothing was lost or doubled. The checks that follow look at single
    // values.
    EXPECT_EQ(level.SerializeBinary().size(), made.size());
    EXPECT_NE(level.m_ThemeStubKey, oldTheme);
    EXPECT_EQ(TerrainIslands::DistanceBetweenBookends(), 10.0f);
    EXPECT_EQ(level.m_WaterBlocks.at(0).m_Height, 1.5f);
    for (const size_t count : {level.m_Rocks.size(), level.m_SupportPillars.size(), level.m_Pillars.size(),
                               level.m_Platforms.size(), level.m_FlyingObjects.size(), level.m_Ramps.size(),
                               level.m_CustomShapes.at(0).m_StaticPins.size(),
                               level.m_CustomShapes.at(0).m_DynamicAnchorGuids.size()})
        EXPECT_EQ(count, 1u);
    // The two banks and the island.
    EXPECT_EQ(level.m_TerrainStretches.size(), 3u);
    EXPECT_EQ(level.m_Checkpoints.size(), 2u);
    const auto& stages = level.m_EventTimelines.at(0).m_Stages;
    // The boat with the phase, then the buggy, then the scooter. These are assertions that end the
    // test, because the next lines index into the lists.
    ASSERT_EQ(stages.size(), 3u);
    ASSERT_EQ(stages[0].m_Units.size(), 2u);
    EXPECT_EQ(stages[0].m_Units[0].m_Guid, level.m_ZedAxisVehicles.at(0).m_Guid);
    EXPECT_EQ(stages[0].m_Units[1].m_Guid, level.m_HydraulicsPhases.at(0).m_Guid);
    EXPECT_EQ(Budget::m_CashBudget, 20000);
    EXPECT_EQ(Budget::m_WoodBudget, 30);
    EXPECT_FALSE(Budget::m_AllowSteel);

    CHAPTER(story, "A bridge passes the level.");
    Click("TopBar/BuildButton");
    Settle();
    BuildATruss();
    // Checked before the run, so that a piece that wasn't built isn't mistaken for a bridge that
    // broke.
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 19);
    Click("TopBar/SimButton");
    EXPECT_EQ(FinishRun(), Outcome::Passed);
}

TEST_F(MakeALevel, WhatIsBeingDraggedKeepsTheViewStill) {
    // With m_DebugPan, the game logs why the camera can't be moved.
    const auto expectStill = [](const std::string& reason) {
        // Switched on for this one question alone. The frames of a drag may ask too, and their
        // lines would spoil the count of one.
        GameStateCommonInput::m_DebugPan = true;
        EXPECT_FALSE(GameStateCommonInput::AllowedToPanCamera(false)) << reason;
        GameStateCommonInput::m_DebugPan = false;
        EXPECT_EQ(TakeLogged("NO PAN REASON: " + reason), 1) << reason;
    };
    // Holds the button, moves on, and asks for the reason in the middle of the drag. After the
    // release the view must be exactly where it was, and panning must be allowed again.
    const auto drag = [&](Vector2 fromPixel, const std::string& reason) {
        const Vector3 view = Cameras::MainTransform().Position();
        Hold(fromPixel, fromPixel + Vector2(0.0f, 12.0f));
        Driver::MoveTo(fromPixel + Vector2(0.0f, 24.0f));
        expectStill(reason);
        Settle();  // rests before letting go, so that a list doesn't roll on
        Driver::Release();
        Settle();
        EXPECT_EQ(Cameras::MainTransform().Position(), view) << reason;
        EXPECT_TRUE(GameStateCommonInput::AllowedToPanCamera(false)) << reason;
    };

    const Ramp& ramp = *Place("Objects/Ramp", Vector2(-2.0f, 9.0f))->Object().Get<Ramp>();
    Push("SandboxEditRamp/ButtonEditSpline");
    drag(OnScreen(PositionOf(*ramp.m_ControlPoints.front())), "Moving Spline Point");

    const SceneObject& shape = Place("Objects/CustomShape", Vector2(8.0f, 9.0f))->Object();
    drag(CenterOf(*Ui().Object().FindBelow("SandboxEditCustomShape")->FindBelow("FlipToggle")),
         "scrolling custom shape");
    Push("SandboxEditCustomShape/ColorButton");
    // An open picker blocks the camera without any drag, so there is nothing to hold.
    expectStill("Color Picker Active");
    Driver::PressKey(KeyCode::Escape);
    Push("SandboxEditCustomShape/EditShape");
    drag(OnScreen(PositionOf(*shape.GetBelow<CustomShapeVert>())), "Moving Custom Shape");
    Push("SandboxEditCustomShapeTools/EditStaticPins");
    Push("SandboxEditCustomShapeTools/DuplicateButton");
    drag(OnScreen(PositionOf(*shape.GetBelow<CustomShapePin>())), "Moving Custom Shape");
    Push("SandboxEditCustomShapeTools/EditDynamicAnchors");
    Push("SandboxEditCustomShapeTools/DuplicateButton");
    drag(OnScreen(PositionOf(*shape.GetBelow<CustomShapeAnchor>())), "Moving Custom Shape");

    const SandboxItem& van = AddVehicleWithCheckpoint("Van");
    for (int i = 0; i < 12; i++) Push("SandboxEditVehicleCheckpoints/ButtonAdd");  // enough to scroll
    drag(CenterOf(Ui().m_SandboxMenu->Object()), "scrolling vehicle checkpoints");

    Click("SandboxCreateVehicles/CancelButton");
    ToggleEventEditor();
    // The icon, a place beside it and the bar of the panel all give the same reason.
    drag(IconOf(van), "Event Editor icon");
    drag(IconOf(van) + Vector2(300.0f, -20.0f), "Event Editor icon");
    drag(CenterOf(*Ui().m_EventEditor->Object().FindBelow("CollapseBar")), "Event Editor icon");
}

TEST_F(MakeALevel, EachNewVehicleStandsInSightBehindTheOthers) {
    // Starting at 0 demands that the first vehicle, too, stands at a negative x.
    float last = 0.0f;
    for (const char* name : {"SteamCar", "Vespa", "CompactCar", "Van", "Van", "Van", "Van", "Van"}) {
        SCOPED_TRACE(name);
        const SandboxItem& vehicle = *Place(std::string("Vehicles/") + name);
        Settle();
        // A point 1 m to the left of the vehicle must still be on the screen, so that its rear
        // isn't cut off.
        EXPECT_GT(OnScreen(PositionOf(vehicle) - Vector2(1.0f, 0.0f)).x, 0.0f);
        EXPECT_LT(PositionOf(vehicle).x, last)
            << "a new vehicle starts last, and would block those behind it";
        last = PositionOf(vehicle).x;
    }
}

}  // namespace

TEST_F(MakeALevel, ARampDroppedAtTheGroundTakesCarsUpWithoutAStep) {
    const SandboxItem& car = *Place("Vehicles/CompactCar", Vector2(-12.0f, 5.0f));
    Click("SandboxCreateVehicles/CancelButton");
    for (const float height : {5.0f, 5.2f}) {
        Place("Objects/Ramp", Vector2(-5.0f, height));
        GoTo(GameState::SIM);
        // The sine of the car's steepest angle. On the ramp it stays between 0.5 and 0.65; a step would throw
        // the front up further.
        float steepest = 0.0f;
        // The ramp is at x = -5 and the car starts at x = -12, so by x = -3 it has been on the
        // slope. If it got stuck, this condition would not be met.
        EXPECT_TRUE(RunUntil([&] {
            steepest = std::max(steepest, (car.GetTransform().Rotation() * Vector3(1.0f, 0.0f)).y);
            return PositionOf(car).x > -3.0f;
        })) << height;
        // Above 0.5, or 30 degrees, the car has really climbed; 0.65 is about 40 degrees.
        EXPECT_GT(steepest, 0.5f) << height;
        EXPECT_LT(steepest, 0.65f) << height << ": its front was thrown up";
        StopRun();
        Settle();
        // Takes the ramp away again, so that the next height is tried with one ramp alone.
        Undo();
    }
}
