#include "bridge/BridgeSave.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/picking/BoxCollider.h"
#include "engine/platform/Device.h"
#include "engine/platform/Fingers.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "engine/ui/Interface.h"
#include "foundation/Localize.h"
#include "foundation/ValueText.h"
#include "game/GameStateSandbox.h"
#include "level/SandboxItems.h"
#include "level/WorldBounds.h"
#include "level/editor/SandboxInput.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "progress/Profile.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/SandboxLayout.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleStopTrigger.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/events/EventTimelines.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/water/WaterBlocks.h"
#include "tests/ui/sandbox/InTheEditor.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/menus/pause/Panel_PauseMenu.h"
#include "ui/popups/PopUpMessage.h"
#include "ui/sandbox/Panel_SandboxMenu.h"
#include "ui/sandbox/create/SandboxCreateObjectListener.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

using namespace engine;

namespace {

class Editing : public InTheEditor {
  protected:
    // An empty place in the level.
    static constexpr Vector2 Sky{-8.0f, 10.0f};

    static std::string ShownPanel() {
        Driver::RunFrames(2);
        const SceneObject* panel = Ui().m_SandboxMenu->GetActiveSubMenu();
        return panel ? panel->name : "";
    }
    // The button repeats about 20 times a second.
    static void Hold(const std::string& button, double seconds) {
        Driver::RunFrames(2);
        ScrollTo(button);
        EXPECT_EQ(Driver::MoveOver(button), "");
        Driver::Press();
        Driver::RunSeconds(seconds);
        Driver::Release();
        Driver::RunFrames();
    }
    // With Alt, a click adds an object to the selection or removes it.
    static void AddToSelection(Vector2 point) {
        WhileHolding(KeyCode::LeftAlt, [&] { ClickAt(point); });
    }
};

TEST_F(Editing, AClickOnAPicturePlacesItsKindInItsUsualPlace) {
    EXPECT_TRUE(Selection::IsEmpty())
        << "the click that opened the editor should not select anything in the level";
    const Vector2 center(6.0f, 6.0f);
    const struct {
        const char *tile, *panel, *sound;
        std::optional<Vector2> place;  // if there is none, the object stands on the ground below its tile
    } cases[] = {
        {"Objects/Platform", "Platform", "terrain", center},
        {"Objects/Ramp", "Ramp", "terrain", center},
        {"Objects/Pillar", "Pillar", "generic", center},
        {"Objects/SupportPillar", "SupportPillar", "terrain", Vector2(center.x, 0.0f)},
        {"Objects/FlyingObject", "FlyingObject", "terrain", center},
        {"Objects/CustomShape", "CustomShape", "generic", center},
        {"Vehicles/Sailboat", "ZedAxisVehicle", "vehicle", Vector2(6.0f, 3.0f)},
        {"Vehicles/Blimp", "ZedAxisVehicle", "vehicle", Vector2(6.0f, 10.0f)},
        {"Objects/Rock", "Rock", "terrain", {}},
        {"Objects/Island", "Terrain", "terrain", {}},
        {"Objects/Anchor", "Anchor", "generic", center},
        // A second anchor would cover the first one, so it is placed a metre beside it.
        {"Objects/Anchor", "Anchor", "generic", center + Vector2(1.0f, 0.0f)},
    };
    for (const auto& [tile, panel, sound, place] : cases) {
        SCOPED_TRACE(tile);
        const size_t steps = Steps();
        const SandboxItem* item = Place(tile);
        ASSERT_TRUE(item);
        // The place on the ground directly below the pointer, which is on the tile.
        const Vector2 below(Cameras::MainCamera()->ScreenToWorld(Input::PointerPosition()).x, 0.0f);
        EXPECT_LT(Distance(PositionOf(*item), place.value_or(below)), place ? 0.001f : 0.13f);
        EXPECT_EQ(ShownPanel(), std::string("SandboxEdit") + panel);
        EXPECT_EQ(std::ranges::count(TakeSounds(), std::string("ui_build_") + sound + "_place"), 1);
        EXPECT_EQ(Steps(), steps + 1);
        // The next object needs the place and the view.
        if (item->m_Type != SandboxItemType::ANCHOR) Selection::Delete();
        Settle();
        ZoomOut();
    }

    // A right click on a tile does nothing. Then a tile with a kind that trays can't create.
    const size_t steps = Steps();
    EXPECT_EQ(Driver::Click("SandboxCreateObjects/Rock", 1), "");
    Ui().Object().FindBelow("Rock")->Get<SandboxCreateObjectListener>()->m_Category = SandboxItemType::WATER;
    Click("SandboxCreateObjects/Rock");
    EXPECT_EQ(TakeLogged("unsupported Sandbox Item type WATER"), 1);
    EXPECT_EQ(Steps(), steps);

    Driver::PressKey(KeyCode::Escape);
    EXPECT_NE(Driver::GetClickFailureReason("SandboxCreateObjects/Rock"), "");
    EXPECT_FALSE(Ui().m_PauseMenu->IsActiveAndEnabled());
}

// Wherever the player looks. In the first view, the picture of the island lies over the right bank.
TEST_F(Editing, WhatWasPressedCanBeSeen) {
    for (const Vector2 view : {Vector2(25.0f, 3.0f), {6.0f, 6.0f}, {-50.0f, 30.0f}})
        for (const char* tile :
             {"Objects/Island", "Objects/CustomShape", "Vehicles/Van", "Vehicles/ShowJet"}) {
            SCOPED_TRACE(ValueText(view) + tile);
            Cameras::SetOrthographicSize(6.0f);
            Cameras::MainTransform().SetPosition({view, Cameras::MainTransform().Position().z});
            const SandboxItem& item = *Place(tile);
            Settle();
            const Vector2 middle = OnScreen(item.Bounds().center.XY());
            EXPECT_TRUE(Rect::FromCorners({}, Screen::Size()).Contains(middle)) << ValueText(middle);
            EXPECT_TRUE(HitTest(middle).empty());
            EXPECT_TRUE(CanClick(std::string("SandboxCreate") + tile)) << "the tray should stay open";
        }
    EXPECT_EQ(PositionOf(*TerrainIslands::m_Terrains[2]), Vector2(6.0f, 0.0f))
        << "an island should not lie inside the bank";
}

// The timelines and the tray have no room beside each other.
TEST_F(Editing, ATrayStaysOpenThoughTheTimelinesWereJustRising) {
    Profile::m_EventEditorScreenHeightNormalized = 0.8f;
    if (Ui().m_EventEditor->m_CollapsePanel->GetState() != PanelCollapseState::COLLAPSED) {
        Click("EventEditor/CollapseButton");
        Settle();
    }
    Click("EventEditor/CollapseButton");
    Click("SandboxCreateVehiclesButton");
    Settle();
    EXPECT_EQ(Driver::GetClickFailureReason("SandboxCreateVehicles/Van"), "");

    // A tray that is opened again begins with its hint, not with the vehicle that was described last.
    EXPECT_EQ(Driver::MoveOver("SandboxCreateVehicles/Van"), "");
    EXPECT_NE(Driver::TextOf("SandboxCreateVehicles/Description"), "");
    Driver::PressKey(KeyCode::Escape);
    Driver::MoveTo({1.0f, 1.0f});
    Click("SandboxCreateVehiclesButton");
    Settle();
    EXPECT_EQ(Driver::TextOf("SandboxCreateVehicles/Description"), "");
}

TEST_F(Editing, NoNewObjectHidesBehindItsTwin) {
    for (const char* tile :
         {"Objects/Platform", "Objects/CustomShape", "Objects/Rock", "Objects/Island", "Vehicles/Sailboat"}) {
        const Vector2 first = PositionOf(*Place(tile)), second = PositionOf(*Place(tile));
        EXPECT_GT(Distance(first, second), 1.0f) << tile;
    }
    // Anchors are caught from half a metre away, so they need more room. The platform is now in their way.
    ZoomOut();
    for (int i = 0; i < 4; i++) {
        const auto* anchor = Place("Objects/Anchor")->Object().Get<BridgeJoint>();
        EXPECT_FALSE(BridgeJoints::JointOverlapsOtherAnchors(*anchor, 0.99f));
    }
}

TEST_F(Editing, EscapeTakesBackWhatWasDraggedOutOfATray) {
    for (const char* tile : {"Objects/Rock", "Vehicles/Van"}) {
        PointAtTile(tile);
        Driver::Press();
        PointAt({6.0f, 8.0f});
        Driver::PressKey(KeyCode::Escape);
        Driver::Release();
        Driver::RunFrames();
        EXPECT_TRUE(Selection::IsEmpty());
        EXPECT_EQ(Driver::GetClickFailureReason(std::string("SandboxCreate") + tile), "")
            << "the tray should stay open";
    }
    EXPECT_EQ(Steps(), 0u);
    EXPECT_TRUE(Rocks::m_Rocks.empty() && Vehicles::m_Vehicles.empty());
    EXPECT_TRUE(EventTimelines::Serialize()[0].m_Stages.empty());
}

TEST_F(Editing, EscapePutsBackWhatIsDragged) {
    Place("Objects/SupportPillar", Vector2(8.0f, 2.0f));
    GoTo(GameState::BUILD);
    Drag({12.0f, 5.0f}, {10.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    const auto record = [] { return SandboxLayout::SerializeToProxies()->SerializeBinary(); };
    const auto before = record();
    const size_t steps = Steps();
    // The right anchor, the right bank, the water and the pillar are dragged in turn.
    for (const Vector2 grip : {Vector2(12.0f, 5.0f), {14.0f, 2.0f}, {5.0f, 1.5f}, {8.0f, 3.0f}}) {
        PointAt(grip);
        Driver::Press();
        PointAt(grip + Vector2(1.0f, 2.0f));
        EXPECT_NE(record(), before) << grip.x;
        Driver::PressKey(KeyCode::Escape);
        PointAt(grip + Vector2(2.0f, 2.0f));
        Driver::Release();
        EXPECT_EQ(record(), before) << grip.x;
        EXPECT_TRUE(Selection::GetSelectedItem());
    }
    EXPECT_EQ(Steps(), steps);
    EXPECT_FALSE(Ui().m_PauseMenu->IsActiveAndEnabled());
}

TEST_F(Editing, KeysLeaveAloneWhatIsDragged) {
    const auto level = [] { return SandboxLayout::SerializeToProxies()->SerializeWithoutBridgeBinary(); };
    for (const char* tile : {"Objects/Rock", "Objects/CustomShape", "Vehicles/Van"}) {
        SCOPED_TRACE(tile);
        const SandboxItem& item = *Place(tile, Vector2(6.0f, 7.0f));
        GameUI::CloseSandboxDropdownPanels();
        const auto before = level();
        const size_t steps = Steps();
        const Vector2 place = PositionOf(item), grip = place + Vector2(0.0f, 0.5f), offset(2.0f, 0.0f);
        PointAt(grip);
        Driver::Press();
        PointAt(grip + offset);
        const auto dragged = level();
        // They flip the object and turn it to both sides.
        for (const char key : {'F', 'Q', 'E'}) {
            PressKey(key);
            EXPECT_EQ(PositionOf(item), place + offset) << key;
            EXPECT_TRUE(level() == dragged) << key;
        }
        Driver::PressKey(KeyCode::Escape);
        Driver::Release();
        EXPECT_TRUE(level() == before);
        EXPECT_EQ(Steps(), steps);
        PressKey('F');
        EXPECT_EQ(Steps(), steps + 1);
        Driver::PressKey(KeyCode::Delete);
        if (CanClick("PopUpMessage/OkButton")) Click("PopUpMessage/OkButton");
    }
}

// The selected object moves, even where another one lies above it. Clicks at one place select all objects
// there, one after the other.
TEST_F(Editing, WhatIsSelectedIsWhatMoves) {
    const SandboxItem& balloon = *Place("Objects/FlyingObject");
    const SandboxItem& shape = *Place("Objects/CustomShape", PositionOf(balloon));
    const SandboxItem& other = *Place("Objects/CustomShape", PositionOf(balloon) + Vector2(0.5f, 0.0f));
    const Vector2 center = PositionOf(balloon), up(0.0f, 1.0f);
    const auto click = [&] {
        Driver::RunSeconds(1.0);
        ClickAt(center);
        return Selection::GetSelectedItem();
    };
    Drag(center, center + up);
    EXPECT_EQ(PositionOf(other).y, center.y + 1.0f);
    EXPECT_EQ(PositionOf(balloon), center);
    Undo();

    using Items = std::vector<const SandboxItem*>;
    EXPECT_EQ((Items{click(), click(), click(), click()}), (Items{&balloon, &shape, &other, &balloon}));
    ClickAt(center);
    EXPECT_EQ(Selection::GetSelectedItem(), &balloon) << "a double click should not go on to the next object";
}

TEST_F(Editing, ANewObjectFollowsThePointerUntilItIsLetGo) {
    Click("SandboxSelectionModeButton");  // taking a tile ends the selection mode
    PointAtTile("Objects/Platform");
    Driver::Press();
    const Vector2 pressed = Input::PointerPosition();
    const SandboxItem& platform = *SandboxItems::m_NewUnPlacedItem;
    Driver::MoveTo(pressed + Vector2(1.0f, 1.0f));
    EXPECT_FALSE(platform.Object().IsActive());
    EXPECT_TRUE(SandboxItems::ShouldUndoPlacementOnClick());
    PointAt({3.1f, 8.9f});
    EXPECT_TRUE(platform.Object().IsActive());
    EXPECT_EQ(PositionOf(platform), Vector2(3.0f, 9.0f));
    WhileHolding(KeyCode::LeftShift, [&] { EXPECT_NEAR(PositionOf(platform).x, 3.1f, 0.01f); });
    EXPECT_EQ(Driver::MoveOver("TopBar/SimButton"), "");
    Driver::Release();
    EXPECT_LT(Distance(PositionOf(platform), Vector2(6.0f, 6.0f)), 0.001f)
        << "released over a toolbar, the object should go to its usual place";

    constexpr Vector2 BehindTheTray(6.0f, 13.0f);
    PointAtTile("Objects/Platform");
    PointAt(BehindTheTray);
    EXPECT_TRUE(GameUI::IsPointerOverGameObject());
    EXPECT_EQ(PositionOf(*Place("Objects/Platform", BehindTheTray)), BehindTheTray);
    EXPECT_NE(Driver::GetClickFailureReason("SandboxCreateObjects/Platform"), "")
        << "the tray should close, because it would cover the new object";

    // F1 opens a window, and Ctrl turns the left button into the right one. In both cases the editor doesn't
    // get the release, and still has to place the object.
    for (const KeyCode key : {FunctionKey(1), KeyCode::LeftControl}) {
        const size_t steps = Steps();
        PointAtTile("Objects/Platform");
        Driver::Press();
        PointAt({3.0f, 9.0f});
        Input::ReportKey(key, true);
        Driver::RunFrames();
        Driver::Release();
        Input::ReportKey(key, false);
        Driver::RunFrames();
        EXPECT_FALSE(SandboxItems::m_NewUnPlacedItem);
        EXPECT_EQ(Steps(), steps + 1);
        Driver::PressKey(KeyCode::Escape);
        Settle();
    }

    // New vehicles don't overlap. Each gets a flag at the other bank, and a stage of its own in the order of
    // events.
    const SandboxItem *first = Place("Vehicles/Van"), *second = Place("Vehicles/Taxi");
    EXPECT_NEAR(PositionOf(*first).y, 5.12f, 0.01f);
    EXPECT_LT(PositionOf(*first).x, 0.0f);
    EXPECT_FALSE(second->Object().Get<Vehicle>()->OverlapsAnyVehicle());
    EXPECT_EQ(PositionOf(*Place("Vehicles/Limo", Vector2(-10.0f, 8.0f))).x, -10.0f);
    for (const Vehicle* vehicle : Vehicles::m_Vehicles)
        EXPECT_GT(PositionOf(*VehicleStopTriggers::FindTriggerThatStopsVehicle(vehicle->m_Guid)).x, 12.0f);
    EXPECT_EQ(Vehicles::m_Vehicles.back()->GetTextMeshString(), "C");

    // Leaving the editor removes an object that is still being dragged out of the tray.
    PointAtTile("Vehicles/Van");
    Driver::Press();
    GoTo(GameState::BUILD);
    Driver::Release();
    EXPECT_EQ(Vehicles::m_Vehicles.size(), 3u);
    EXPECT_EQ(EventTimelines::Serialize()[0].m_Stages.size(), 3u);
}

// The panel at the right side of the screen must not cover the new level.
TEST_F(Editing, ANewLevelLiesBesideTheMenu) {
    Click("TopBar/TrashButton");
    Click("PopUpMessage/OkButton");
    const SandboxItem& van = *Place("Vehicles/Van");
    EXPECT_GT(OnScreen(PositionOf(van)).x, 0.0f);
    EXPECT_LT(OnScreen(PositionOf(*VehicleStopTriggers::m_Triggers[0])).x,
              Ui().m_SandboxMenu->Object().Get<Element>()->PixelRect().x);
}

TEST_F(Editing, TheViewMovesAsideIfAPanelCoversWhatItIsFor) {
    const Vector2 bank(12.0f, 5.0f);
    for (const bool isFinger : {false, true}) {
        SCOPED_TRACE(isFinger);
        ClickAt(Sky);
        Driver::UseFinger(isFinger);
        Cameras::MainTransform().Translate(Vector2(-7.0f, 0.0f));
        ClickAt(bank);
        EXPECT_EQ(ShownPanel(), "SandboxEditAnchor");
        Settle();
        EXPECT_LT(OnScreen(bank).x, Ui().m_SandboxMenu->Object().Get<Element>()->PixelRect().x);
        // It doesn't follow a player who moves on.
        Drag(Sky, Sky + Vector2(7.0f, 0.0f));
        const Vector3 view = Cameras::MainTransform().Position();
        Settle();
        EXPECT_EQ(Cameras::MainTransform().Position(), view);
        EXPECT_EQ(ShownPanel(), "SandboxEditAnchor");
        Driver::UseFinger(false);
        ZoomOut();
    }
}

// Moving the right bank to x = 60 also changes how much of the level a run shows.
TEST_F(Editing, ARunShowsTheLevelAsItIsNow) {
    const auto runShows = [](Vector2 point) {
        Click("TopBar/SimButton");
        Settle();
        Settle();
        const bool shows = PointOfView::WorldPosVisible({point, 0.0f});
        Driver::PressKey(KeyCode::Space);
        Settle();
        Settle();
        return shows;
    };
    const Vector2 farBank(60.0f, 5.0f);
    EXPECT_FALSE(runShows(farBank));
    ClickAt({14.0f, 2.0f});
    TypeInto("SandboxEditTerrain/InputFieldPosX", "60");
    EXPECT_TRUE(runShows(farBank));
    EXPECT_EQ(Cameras::GetOrthographicSize(), 12.0f) << "the editor should get its own view back";
}

TEST_F(Editing, APressSelectsAndDragsInOneGo) {
    const SandboxItem& anchor = *BridgeJoints::m_Joints[0]->m_SandboxItem;
    ClickAt({0.0f, 5.0f});
    EXPECT_EQ(Selection::GetSelectedItem(), &anchor);
    EXPECT_EQ(Steps(), 0u);
    ClickAt(Sky);
    EXPECT_EQ(ShownPanel(), "");

    Drag({0.0f, 5.0f}, {2.1f, 7.1f});
    EXPECT_EQ(PositionOf(anchor), Vector2(2.0f, 7.0f));
    EXPECT_EQ(Driver::TextOf("SandboxEditAnchor/InputFieldPosY/InputField/Text"), "7.00");
    EXPECT_EQ(Steps(), 1u);
    // "X" keeps the drag horizontal, "C" vertical.
    WhileHolding(LetterKey('X'), [] { Drag({2.0f, 7.0f}, {4.0f, 9.0f}); });
    EXPECT_EQ(PositionOf(anchor), Vector2(4.0f, 7.0f));
    WhileHolding(LetterKey('C'), [] { Drag({4.0f, 7.0f}, {8.0f, 5.0f}); });
    EXPECT_EQ(PositionOf(anchor), Vector2(4.0f, 5.0f));
    Drag({4.0f, 5.0f}, {12.0f, 5.0f});
    EXPECT_EQ(PositionOf(anchor), Vector2(8.0f, 5.0f)) << "it should stop before the other anchor";

    // A drag from an empty place moves the view and keeps the selection.
    const size_t steps = Steps();
    ClickAt({8.0f, 5.0f});
    Drag(Sky, Sky + Vector2(3.0f, 0.0f));
    EXPECT_NEAR(Cameras::MainTransform().Position().x, 3.0f, 0.01f);
    EXPECT_EQ(Selection::GetSelectedItem(), &anchor);
    EXPECT_EQ(Steps(), steps);

    // The middle button also moves the view.
    Drag(Sky, Sky + Vector2(3.0f, 0.0f), 2);
    EXPECT_NEAR(Cameras::MainTransform().Position().x, 0.0f, 0.01f);
    EXPECT_EQ(Selection::GetSelectedItem(), &anchor);
    ClickAt(Sky);
    EXPECT_TRUE(Selection::IsEmpty()) << "a click on an empty place should end the selection";
}

// Moves the finger a little less than it may slip during a tap. After 0.4 seconds the press is no tap any
// more.
TEST_F(Editing, AFingerThatHoldsOnMovesByOneSquareAndATapByNone) {
    const SandboxItem& anchor = *BridgeJoints::m_Joints[0]->m_SandboxItem;
    Driver::UseFinger();
    for (const double seconds : {0.0, 0.4}) {
        const Vector2 place = PositionOf(anchor);
        PointAt(place);
        Driver::Press();
        Driver::RunSeconds(seconds);
        Driver::MoveTo(OnScreen(place) + Vector2(0.9f * Fingers::TapRadius(), 0.0f));
        Driver::Release();
        EXPECT_EQ(PositionOf(anchor) != place, seconds > 0.0);
        EXPECT_EQ(Steps(), seconds > 0.0 ? 1u : 0u);
    }
}

// F7 opens a window and Tab another tool while the anchor is being dragged.
TEST_F(Editing, ADragThatIsCutShortIsAStepAllTheSame) {
    for (const KeyCode key : {FunctionKey(7), KeyCode::Tab}) {
        const size_t steps = Steps();
        const Vector2 anchor = PositionOf(*BridgeJoints::m_Joints[0]);
        PointAt(anchor);
        Driver::Press();
        PointAt(anchor + Vector2(0.0f, 1.0f));
        Driver::PressKey(key);
        Driver::RunFrames();
        Driver::Release();
        EXPECT_FALSE(Selection::SelectionFollowsMouse());
        EXPECT_EQ(Steps(), steps + 1);
        Driver::PressKey(KeyCode::Escape);
        Settle();
    }
}

// Banks move in both directions, water only changes its height, and rocks only move sideways. At first, the
// banks end at x = 0 and x = 12, the water between them is 3 m high, and the middle of the world is between
// them.
TEST_F(Editing, LandAndWaterStayOnTheGround) {
    TerrainIsland &left = *TerrainIslands::GetLeftTerrain(), &right = *TerrainIslands::GetRightTerrain();
    Drag({-3.0f, 2.0f}, {-5.0f, 3.0f});
    EXPECT_EQ(PositionOf(left).x, -2.0f);
    EXPECT_EQ(left.m_HeightAdded, 1.0f);
    EXPECT_EQ(WorldBounds::m_Bounds.center.x, 5.0f);
    TypeInto("SandboxEditTerrain/InputFieldPosX", "-4");
    EXPECT_EQ(WorldBounds::m_Bounds.center.x, 4.0f);
    Undo();

    Drag({5.0f, 2.0f}, {7.0f, 3.0f});
    EXPECT_EQ(WaterBlocks::m_WaterBlocks[0]->m_Height, 4.0f);
    EXPECT_EQ(PositionOf(*WaterBlocks::m_WaterBlocks[0]).x, 5.0f);

    const SandboxItem& rock = *Place("Objects/Rock", Vector2(5.0f, 8.0f));
    Drag({5.0f, 0.5f}, {6.0f, 2.0f});
    EXPECT_EQ(PositionOf(rock), Vector2(6.0f, 0.0f));

    EXPECT_TRUE(right.m_SandboxItem->SetPosX(12.2f));  // closer to the next line of the grid
    Drag({-4.0f, 2.0f}, {15.0f, 2.0f});
    EXPECT_EQ(PositionOf(left).x, 12.2f);
    for (const TerrainIsland* bank : {&left, &right}) EXPECT_TRUE(bank->m_SandboxItem->SetPosX(12.0f));
    const float most = TerrainIslands::MAX_BOOKEND_SEPARATION();
    EXPECT_EQ(Selection::ClampTerrainTargetPosToValidValue(left, {-9999.0f, 0.0f}).x, 12.0f - most);
    EXPECT_EQ(Selection::ClampTerrainTargetPosToValidValue(right, {9999.0f, 0.0f}).x, 12.0f + most);

    ClickAt(Sky);
    right.m_LockPosition = true;
    Drag({15.0f, 2.0f}, {17.0f, 2.0f});
    EXPECT_EQ(PositionOf(right).x, 12.0f);
    EXPECT_TRUE(Selection::IsEmpty());
    EXPECT_NEAR(Cameras::MainTransform().Position().x, 4.0f, 0.01f);

    TerrainIslands::DestroyTerrain(right);
    EXPECT_EQ(Selection::ClampTerrainTargetPosToValidValue(left, {40.0f, 0.0f}).x, 40.0f);
}

TEST_F(Editing, SeveralAreSelectedCopiedAndMovedTogether) {
    const SandboxItem *a = Place("Objects/Anchor", Vector2(2.0f, 8.0f)),
                      *b = Place("Objects/Anchor", Vector2(3.0f, 9.0f));
    const SandboxItem* c = Place("Objects/Anchor", Vector2(9.0f, 8.0f));
    // Selects everything in a rectangle.
    const auto box = [](Vector2 from, Vector2 to) {
        Click("SandboxSelectionModeButton");
        Drag(from, to);
    };
    box({1.0f, 10.0f}, {4.0f, 7.0f});
    EXPECT_TRUE(Selection::IsSelected(a));
    EXPECT_TRUE(Selection::IsSelected(b));
    EXPECT_FALSE(Selection::IsSelected(c));
    EXPECT_FALSE(Panel_TopBar::IsInSandboxSelectionMode());
    EXPECT_EQ(ShownPanel(), "SandboxEdit");
    EXPECT_FALSE(Selection::GetSelectedAnchor());
    EXPECT_EQ(Selection::CalculateSelectSetCenter(), Vector2(2.5f, 8.5f));

    Drag({2.0f, 8.0f}, {2.0f, 7.0f});
    EXPECT_EQ(PositionOf(*b), Vector2(3.0f, 8.0f));
    AddToSelection(Sky);
    AddToSelection(PositionOf(*a));
    EXPECT_EQ(Selection::GetSelectedItem(), b);
    EXPECT_EQ(ShownPanel(), "SandboxEditAnchor");

    // A bank is selected as well.
    AddToSelection({-3.0f, 2.0f});
    const size_t steps = Steps();
    Click("SandboxEdit/DuplicateButton");
    EXPECT_EQ(PositionOf(*Selection::GetSelectedItem()), Vector2(5.0f, 8.0f))
        << "only the anchor can be copied, not the bank";
    EXPECT_EQ(Steps(), steps + 1);

    ClickAt({-3.0f, 2.0f});
    AddToSelection({15.0f, 2.0f});
    Click("SandboxEdit/DuplicateButton");
    EXPECT_EQ(TakeSounds().back(), "ui_error");
    EXPECT_EQ(Selection::m_Items.size(), 2u);
    AddToSelection({6.0f, 1.0f});
    Click("SandboxEdit/DeleteButton");
    EXPECT_EQ(TerrainIslands::m_Terrains.size() + WaterBlocks::Serialize().size(), 3u);
    EXPECT_TRUE(Selection::IsEmpty());
}

// The selection rectangle includes the bank, its anchor and the van on it.
TEST_F(Editing, AFrameTakesABankAlongWithAllThatStandsOnIt) {
    const TerrainIsland& left = *TerrainIslands::GetLeftTerrain();
    const Vehicle& van = *Place("Vehicles/Van")->Object().Get<Vehicle>();
    Click("SandboxCreateVehicles/CancelButton");
    ClickAt(Sky);
    const BridgeJoint& anchor = *BridgeJoints::m_Joints.at(0);
    const Vector2 bank = PositionOf(left), stand = PositionOf(van), top = PositionOf(anchor);

    Click("SandboxSelectionModeButton");
    Drag({-13.0f, 8.0f}, {0.5f, 4.0f});
    EXPECT_TRUE(Shows(Localize::Get("UI_GROUND_IN_FRAME")));
    const Vector2 way(-2.0f, 1.0f);
    Drag({-3.0f, 2.0f}, Vector2(-3.0f, 2.0f) + way);
    EXPECT_EQ(PositionOf(left), bank + way);
    EXPECT_EQ(PositionOf(anchor), top + way);
    EXPECT_NEAR(Distance(PositionOf(van), stand + way), 0.0f, 0.01f);
    Undo();
    EXPECT_EQ(PositionOf(anchor), top);
    EXPECT_EQ(PositionOf(left), bank);

    // The height of ground is always on the grid. So off the grid, the others also rise by whole squares.
    Driver::RunSeconds(7.0);
    Click("SandboxSelectionModeButton");
    Drag({-13.0f, 8.0f}, {0.5f, 4.0f});
    EXPECT_TRUE(Shows(Localize::Get("UI_GROUND_IN_FRAME")));
    WhileHolding(KeyCode::LeftShift, [] { Drag({-3.0f, 2.0f}, {-3.1f, 3.1f}); });
    const Vector2 freeWay(-0.1f, 1.0f);
    EXPECT_NEAR(Distance(PositionOf(left), bank + freeWay), 0.0f, 0.01f);
    EXPECT_NEAR(Distance(PositionOf(anchor), top + freeWay), 0.0f, 0.01f);
    EXPECT_NEAR(Distance(PositionOf(van), stand + freeWay), 0.0f, 0.01f);
    Undo();

    Click("SandboxSelectionModeButton");
    Drag({-13.0f, 8.0f}, {6.0f, 1.0f});
    EXPECT_TRUE(Shows(Localize::Get("UI_GROUND_AND_WATER_IN_FRAME")));
    Driver::RunFrames(2);
    const auto edges = [](const Component& widget) { return widget.Object().Get<Element>()->PixelRect(); };
    EXPECT_FALSE(
        edges(*Ui().m_TopBar->m_MessageTopCenter).Overlaps(edges(*Ui().m_SandboxMenu->m_DeleteButton)))
        << "the message should not cover the buttons for the selection";
}

// In each case, one object of the selection can't follow the pointer all the way.
TEST_F(Editing, AGroupStopsAsOneWhereOneOfItStops) {
    for (const Vector2 place : {Vector2(2.0f, 8.0f), {4.0f, 8.0f}, {8.0f, 8.0f}})
        Place("Objects/Anchor", place);
    Click("SandboxCreateObjects/CancelButton");
    ClickAt({0.0f, 5.0f});
    Driver::PressKey(KeyCode::Delete);  // the anchor of the left bank, which would keep the right one away
    ClickAt({-3.0f, 2.0f});
    TypeInto("SandboxEditTerrain/InputFieldPosX", "-0.2");
    ClickAt({6.0f, 2.0f});
    TypeInto("SandboxEditWater/InputFieldHeight", "2.9");
    const struct {
        const char* name;
        Vector2 cornerA, cornerB, grip, pull, way;
    } drags[] = {
        {"the bank is as low as can be",
         {16.5f, 8.0f},
         {11.5f, 4.0f},
         {14.0f, 2.0f},
         {1.0f, -1.0f},
         {1.0f, 0.0f}},
        {"and so is the water beside it", {16.5f, 8.0f}, {5.0f, 1.0f}, {14.0f, 2.0f}, {0.0f, -1.0f}, {}},
        {"the bank comes down only 1 m",
         {16.5f, 8.0f},
         {11.5f, 4.0f},
         {14.0f, 2.0f},
         {0.0f, -3.0f},
         {0.0f, -1.0f}},
        {"the banks meet", {16.5f, 8.0f}, {11.5f, 4.0f}, {13.0f, 2.0f}, {-15.0f, 0.0f}, {-12.0f, 0.0f}},
        {"another anchor is in the way",
         {1.0f, 9.0f},
         {5.0f, 7.0f},
         {2.0f, 8.0f},
         {4.0f, 0.0f},
         {2.0f, 0.0f}},
        {"water between two lines of the grid comes along",
         {16.5f, 8.0f},
         {5.0f, 1.0f},
         {14.0f, 2.0f},
         {0.0f, -0.5f},
         {0.0f, -0.5f}},
        {"water rises no higher than its banks",
         {1.0f, 9.0f},
         {9.0f, 1.0f},
         {2.0f, 8.0f},
         {0.0f, 3.0f},
         {0.0f, 1.5f}},
        {"one of them stays", {16.5f, 9.0f}, {5.0f, 1.0f}, {14.0f, 2.0f}, {0.0f, 3.0f}, {0.0f, 1.5f}},
        {"both rise with it", {16.5f, 9.0f}, {-3.0f, 1.0f}, {14.0f, 2.0f}, {0.0f, 3.0f}, {0.0f, 3.0f}},
    };
    const SandboxUndo::State start = SandboxUndo::m_CurrentState;
    const auto places = [] {
        std::vector<Vector2> all;
        for (const SandboxItem* item : Selection::m_Items) {
            const auto* water = item->Object().Get<WaterBlock>();
            all.push_back(water ? Vector2(0.0f, water->m_Height) : PositionOf(*item));
        }
        return all;
    };
    for (const auto& [name, cornerA, cornerB, grip, pull, way] : drags) {
        SCOPED_TRACE(name);
        if (way.y < 0.0f) {  // the bank has to be raised first
            Click("SandboxSelectionModeButton");
            Drag(cornerA, cornerB);
            Drag(grip, grip + Vector2(0.0f, 1.0f));
        }
        Click("SandboxSelectionModeButton");
        Drag(cornerA, cornerB);
        const std::vector<Vector2> before = places();
        ASSERT_GE(before.size(), 2u);
        Drag(grip, grip + pull);
        const std::vector<Vector2> after = places();
        for (size_t i = 0; i < before.size(); i++)
            EXPECT_LT(Distance(after[i], before[i] + way), 0.001f) << i;
        EXPECT_EQ(Shows(Localize::Get("UI_GROUP_STOPS")), Distance(pull, way) >= 0.25f);
        SandboxUndo::LoadState(start);
    }
}

TEST_F(Editing, AFrameAroundAllTakesTheBridgeAlongAndUndoTakesItBack) {
    // A joint of the bridge that isn't on the grid.
    const Vector2 offGrid(8.1f, 8.0f), beside(7.5f, 8.0f);
    WhileHolding(KeyCode::LeftShift, [&] { Place("Objects/Anchor", offGrid); });
    Place("Objects/Anchor", beside);
    GoTo(GameState::BUILD);
    for (float x = 0.0f; x < 12.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
    Drag({8.0f, 5.0f}, {8.0f, 7.0f});
    Drag({8.0f, 7.0f}, offGrid);
    GoTo(GameState::SANDBOX);
    ZoomOut();
    const BridgeSaveData bridge = BridgeSave::Serialize();
    ASSERT_EQ(bridge.m_BridgeEdges.size(), 8u);
    const auto expectMoved = [&](Vector2 way, size_t numEdges = 8) {
        const BridgeSaveData now = BridgeSave::Serialize();
        EXPECT_EQ(now.m_BridgeEdges.size(), numEdges);
        for (const BridgeJointProxy& joint : bridge.m_BridgeJoints) {
            const auto own = std::ranges::find(now.m_BridgeJoints, joint.m_Guid, &BridgeJointProxy::m_Guid);
            if (own == now.m_BridgeJoints.end()) continue;
            EXPECT_NEAR(Distance(own->m_Pos.XY(), joint.m_Pos.XY() + way), 0.0f, 0.001f);
        }
    };
    const Vector2 grip(-3.0f, 2.0f), way(-2.5f, 1.0f);
    Click("SandboxSelectionModeButton");
    Drag({-13.0f, 10.0f}, {16.5f, 0.5f});
    PointAt(grip);
    Driver::Press();
    PointAt(grip + way);
    expectMoved(way);  // the bridge also follows during the drag
    Driver::Release();
    expectMoved(way);
    Undo();
    EXPECT_EQ(BridgeSave::Serialize(), bridge);
    Redo();
    expectMoved(way);

    // An edge that was built after the move goes back together with the bridge.
    GoTo(GameState::BUILD);
    Drag(Vector2(4.0f, 5.0f) + way, Vector2(4.0f, 7.0f) + way);
    GoTo(GameState::SANDBOX);
    Undo();
    expectMoved({}, 9);
    EXPECT_TRUE(BridgeJoints::GetJointAtPoint({4.0f, 7.0f}));
    Redo();
    expectMoved(way, 9);
    Undo();

    // Moving only one of several anchors leaves the bridge where it is. The edges that no longer reach it
    // disappear.
    ClickAt(Sky);
    Drag({12.0f, 5.0f}, {14.0f, 5.0f});
    expectMoved({}, 8);
}

// In the air, on a ramp, below a platform, inside another vehicle, under water: what the maker lets go stays
// there, and so does what he drags after that, alone or in a group.
TEST_F(Editing, WhatIsPutDownStaysThere) {
    const struct {
        const char* tile;
        Vector2 place;
        bool isOnRoad = false;  // stands slightly above the lines of the grid
    } things[] = {
        {"Objects/Ramp", {-8.0f, 5.5f}},         {"Vehicles/Van", {-8.0f, 6.5f}, true},
        {"Objects/Platform", {6.0f, 9.0f}},      {"Vehicles/Taxi", {6.0f, 7.5f}, true},
        {"Vehicles/Taxi", {5.5f, 7.5f}, true},   {"Vehicles/Sailboat", {3.0f, 1.0f}},
        {"Vehicles/Sailboat", {-4.0f, 7.0f}},    {"Vehicles/Blimp", {9.0f, 2.0f}},
        {"Objects/FlyingObject", {-4.0f, 4.0f}}, {"Objects/CustomShape", {14.0f, 4.5f}},
    };
    std::vector<const SandboxItem*> items;
    for (const auto& [tile, place, isOnRoad] : things) {
        SCOPED_TRACE(tile);
        items.push_back(Place(tile, place));
        const Vector2 found = PositionOf(*items.back());
        EXPECT_LT(Distance(found, place + Vector2(0.0f, isOnRoad ? 0.12f : 0.0f)), 0.01f);
        GameUI::CloseSandboxDropdownPanels();
        const Vector2 way(0.5f, 0.25f), grip = found + Vector2(0.0f, isOnRoad ? 0.5f : 0.1f);
        Drag(grip, grip + way);
        EXPECT_LT(Distance(PositionOf(*items.back()), found + way), 0.001f);
        Undo();
        EXPECT_EQ(PositionOf(*items.back()), found);
    }
    EXPECT_TRUE(GameStateSandbox::m_ErrorParticleSystem->IsPlaying()) << "it should mark the two taxis";

    // The van doesn't stand on the grid.
    Selection::ForceSelection(Vehicles::m_Vehicles[0]->m_SandboxItem);
    Ui().m_SandboxMenu->MaybeActivateEditSubmenu();
    Driver::RunFrames(2);
    TypeInto("SandboxEditVehicle/InputFieldPosX", "-8.1");
    const auto places = [&] {
        std::vector<Vector2> all;
        for (const SandboxItem* item : items) all.push_back(PositionOf(*item));
        return all;
    };
    const std::vector<Vector2> before = places();
    for (SandboxItem* item : SandboxItems::m_Items)
        if (std::ranges::count(items, item)) Selection::SelectItem(item);
    const Vector2 grip = PositionOf(*Vehicles::m_Vehicles[0]) + Vector2(0.0f, 0.5f), way(1.0f, -1.0f);
    Drag(grip, grip + way);
    const std::vector<Vector2> after = places();
    for (size_t i = 0; i < items.size(); i++)
        EXPECT_LT(Distance(after[i], before[i] + way), 0.001f) << things[i].tile;
}

// The ground is 5 m high, and vehicles stand 0.12 m above it.
TEST_F(Editing, OnlyAVehicleThatIsLetGoInTheGroundIsLiftedOntoIt) {
    const SandboxItem& van = *Place("Vehicles/Van", Vector2(-4.0f, 3.0f));
    EXPECT_NEAR(PositionOf(van).y, 5.12f, 0.01f);
    EXPECT_EQ(PositionOf(van).x, -4.0f);
    GameUI::CloseSandboxDropdownPanels();
    const Vector2 grip(0.0f, 0.5f);
    Drag(PositionOf(van) + grip, {-6.0f, 2.0f});
    EXPECT_NEAR(PositionOf(van).y, 5.12f, 0.01f);
    EXPECT_EQ(PositionOf(van).x, -6.0f);
    EXPECT_EQ(Driver::TextOf("SandboxEditVehicle/InputFieldPosY/InputField/Text"), "5.12");

    // Just above the ground counts as on it. Whoever wants the vehicle in the air drops it higher.
    for (const auto& [height, found] : {Vector2(0.25f, 5.12f), {0.5f, 5.12f}, {0.75f, 5.87f}}) {
        Drag(PositionOf(van) + grip, PositionOf(van) + grip + Vector2(0.0f, height));
        EXPECT_NEAR(PositionOf(van).y, found, 0.01f) << height;
    }
    Undo();
    EXPECT_NEAR(PositionOf(van).y, 5.12f, 0.01f);

    // Its flag is no vehicle. Typed values hold in any case, and the editor says what is wrong with them.
    const SandboxItem& flag = *VehicleStopTriggers::m_Triggers.at(0)->m_SandboxItem;
    const Vector2 stand = PositionOf(flag);
    Drag(stand + grip, stand + grip - Vector2(0.0f, 1.0f));
    EXPECT_NEAR(Distance(PositionOf(flag), stand - Vector2(0.0f, 1.0f)), 0.0f, 0.001f);
    ClickAt(PositionOf(van) + grip);
    TypeInto("SandboxEditVehicle/InputFieldPosY", "3");
    EXPECT_EQ(PositionOf(van), Vector2(-6.0f, 3.0f));
    EXPECT_TRUE(Shows(Localize::Get("UI_VEHICLE_IN_GROUND")));
    TypeInto("SandboxEditVehicle/InputFieldPosY", "5.12");
    EXPECT_FALSE(Shows(Localize::Get("UI_VEHICLE_IN_GROUND"))) << "this is where it stood before";
    TypeInto("SandboxEditVehicle/InputFieldPosY", "8.12");
    Place("Objects/Platform", Vector2(-6.0f, 8.0f));
    GameUI::CloseSandboxDropdownPanels();
    EXPECT_FALSE(Shows(Localize::Get("UI_VEHICLE_IN_OBJECT"))) << "the van stands on the platform";
    Undo();
    Place("Objects/Platform", Vector2(-6.0f, 8.25f));
    GameUI::CloseSandboxDropdownPanels();
    EXPECT_TRUE(Shows(Localize::Get("UI_VEHICLE_IN_OBJECT")));
    Undo();
    const SandboxItem& taxi = *Place("Vehicles/Taxi", Vector2(-5.0f, 7.0f));
    EXPECT_TRUE(Shows(Localize::Get("UI_VEHICLES_OVERLAP")));
    GameUI::CloseSandboxDropdownPanels();
    Selection::SelectItem(van.Object().Get<SandboxItem>());
    Drag(PositionOf(taxi) + grip, PositionOf(taxi) + grip - Vector2(2.0f, 4.0f));
    EXPECT_LT(Distance(PositionOf(taxi), Vector2(-7.0f, 5.12f)), 0.01f);
    EXPECT_LT(Distance(PositionOf(van), Vector2(-8.0f, 6.12f)), 0.01f) << "they should stop together";
    TerrainIsland& bank = *TerrainIslands::GetLeftTerrain();
    bank.m_LockPosition = true;
    SandboxUndo::SnapShotIfChanged();
    Selection::SelectItem(bank.m_SandboxItem);
    Drag(PositionOf(taxi) + grip, PositionOf(taxi) + grip - Vector2(0.0f, 1.0f));
    EXPECT_LT(Distance(PositionOf(van), Vector2(-8.0f, 6.12f)), 0.01f) << "locked ground stops them, too";

    // Beside the bank they can go down, though the pointer strays to where the ground is.
    Drag(PositionOf(taxi) + grip, PositionOf(taxi) + grip + Vector2(10.0f, 0.0f));
    WhileHolding(LetterKey('C'),
                 [&] { Drag(PositionOf(taxi) + grip, PositionOf(taxi) + grip - Vector2(5.0f, 1.0f)); });
    EXPECT_LT(Distance(PositionOf(taxi), Vector2(3.0f, 4.12f)), 0.01f);
    EXPECT_LT(Distance(PositionOf(van), Vector2(2.0f, 5.12f)), 0.01f);

    // Sideways, a vehicle that meets higher ground lifts nothing else.
    Selection::SelectItem(WaterBlocks::m_WaterBlocks.at(0)->m_SandboxItem);
    Drag(PositionOf(taxi) + grip, PositionOf(taxi) + grip - Vector2(9.0f, 0.0f));
    EXPECT_LT(Distance(PositionOf(taxi), Vector2(-6.0f, 5.12f)), 0.01f);
    EXPECT_LT(Distance(PositionOf(van), Vector2(-7.0f, 5.12f)), 0.01f);
    EXPECT_EQ(WaterBlocks::m_WaterBlocks.at(0)->m_Height, 3.0f);

    // One that is already in the ground doesn't keep the others up.
    taxi.Object().Get<SandboxItem>()->SetPosY(3.0f);
    SandboxUndo::SnapShotIfChanged();
    Selection::ForceSelection(taxi.Object().Get<SandboxItem>());
    Selection::SelectItem(flag.Object().Get<SandboxItem>());
    const Vector2 raised = PositionOf(flag);
    Drag(raised + grip, raised + grip - Vector2(0.0f, 1.0f));
    EXPECT_LT(Distance(PositionOf(flag), raised - Vector2(0.0f, 1.0f)), 0.01f);

    // What it would sink into holds it up, even if roads pass through it or belong to the bridge.
    auto* shape = Place("Objects/CustomShape", Vector2(-11.0f, 4.5f))->Object().Get<CustomShape>();
    shape->m_CollidesWithRoad = false;
    BridgeEdges::CreateEdgeWithPistonOrSpring(BridgeJoints::CreateAnchor({-4.0f, 5.5f}, "a"),
                                              BridgeJoints::CreateAnchor({-2.0f, 5.5f}, "b"),
                                              BridgeMaterialType::ROAD);
    GameUI::CloseSandboxDropdownPanels();
    for (const float x : {-12.0f, -3.0f}) {
        Selection::ForceSelection(van.Object().Get<SandboxItem>());
        Drag(PositionOf(van) + grip, Vector2(x, 5.62f) + grip);
        EXPECT_LT(Distance(PositionOf(van), Vector2(x, 5.62f)), 0.01f);
    }
}

// In a run, nobody would see them.
TEST_F(Editing, BoatsAndAircraftInTheGroundArePointedOut) {
    const std::string words = Localize::Get("UI_VEHICLE_IN_GROUND");
    const struct {
        const char* tile;
        Vector2 place;
        bool isInGround;
    } cases[] = {
        {"Vehicles/Sailboat", {-4.0f, 3.0f}, true},   {"Vehicles/Blimp", {15.0f, 3.0f}, true},
        {"Vehicles/Sailboat", {1.0f, 3.0f}, false},  // along the bank
        {"Vehicles/BiPlane", {-5.0f, 6.0f}, false},  // on the bank
        {"Vehicles/Submarine", {6.0f, 0.25f}, false},
    };
    for (const auto& [tile, place, isInGround] : cases) {
        Place(tile, place);
        EXPECT_EQ(Shows(words), isInGround) << tile;
        Undo();
        EXPECT_FALSE(GameStateSandbox::m_ErrorParticleSystem->IsPlaying()) << tile;
    }

    Place("Objects/Island", Vector2(6.0f, 5.0f));
    const SandboxItem& boat = *Place("Vehicles/Sailboat", Vector2(6.0f, 3.0f));
    GameUI::CloseSandboxDropdownPanels();
    EXPECT_TRUE(Shows(words));
    Drag(PositionOf(boat), PositionOf(boat) + Vector2(4.0f, 0.0f));
    EXPECT_FALSE(Shows(words));
    Undo();
    Driver::RunFrames();
    EXPECT_TRUE(Shows(words));
}

// The car is held in the ground while the run starts. So the drag ends there, as if it had been let go.
TEST_F(Editing, ARunThatStartsDuringADragFindsEverythingLetGo) {
    const SandboxItem& van = *Place("Vehicles/Van");
    GameUI::CloseSandboxDropdownPanels();
    const size_t steps = Steps();
    const Vector2 start = PositionOf(van), grip = start + Vector2(0.0f, 0.5f);
    PointAt(grip);
    Driver::Press();
    PointAt(grip - Vector2(2.0f, 2.0f));
    Driver::PressKey(KeyCode::Space);
    Driver::Release();
    Settle();
    ASSERT_EQ(State(), GameState::SIM);
    Driver::PressKey(KeyCode::Space);
    Settle();
    Settle();
    EXPECT_NEAR(Distance(PositionOf(van), start - Vector2(2.0f, 0.0f)), 0.0f, 0.001f);
    EXPECT_EQ(Steps(), steps + 1);
    Undo();
    EXPECT_EQ(PositionOf(van), start);
}

// The van is held in the ground, and the taxi still comes out of the tray. Both are let go before the file is
// written.
TEST_F(Editing, ALevelThatIsSavedDuringADragHasEverythingLetGo) {
    Sandbox::Save("Half", "Half");
    ASSERT_TRUE(RunUntil([] { return Sandbox::m_CurrentLayoutName == "Half"; }));
    const SandboxItem& van = *Place("Vehicles/Van");
    GameUI::CloseSandboxDropdownPanels();
    const Vector2 start = PositionOf(van), grip = start + Vector2(0.0f, 0.5f);
    const auto saveAndRelease = [] {
        Driver::PressKey(FunctionKey(6));
        Driver::Release();
        Settle();
        EXPECT_FALSE(Sandbox::m_UnsavedChanges);
    };
    PointAt(grip);
    Driver::Press();
    PointAt(grip - Vector2(2.0f, 2.0f));
    saveAndRelease();
    EXPECT_NEAR(Distance(PositionOf(van), start - Vector2(2.0f, 0.0f)), 0.0f, 0.001f);
    EXPECT_EQ(Selection::GetSelectedItem(), &van);

    PointAtTile("Vehicles/Taxi");
    Driver::Press();
    PointAt({-9.0f, 3.0f});
    saveAndRelease();
    EXPECT_NEAR(Distance(PositionOf(*Selection::GetSelectedItem()), {-9.0f, 5.12f}), 0.0f, 0.01f);
    EXPECT_EQ(VehicleStopTriggers::m_Triggers.size(), 2u);
}

// `way` is in pixels. The pointer returns to where it started, so nothing has changed, even objects that are
// not on the grid.
TEST_F(Editing, ADragOutAndBackChangesNothing) {
    WhileHolding(KeyCode::LeftShift, [&] { Place("Objects/Platform", Vector2(5.1f, 9.1f)); });
    Place("Vehicles/Van");
    Place("Vehicles/Taxi");
    Click("SandboxCreateVehicles/CancelButton");
    const size_t steps = Steps();
    for (SandboxItem* item : std::vector(SandboxItems::m_Items)) {
        if (item->m_Type == SandboxItemType::WATER || item->m_Type == SandboxItemType::TERRAIN) continue;
        const Vector2 place = PositionOf(*item), grip = OnScreen(place + Vector2(0.0f, 0.3f));
        for (const Vector2 way : {Vector2(60.0f, 0.0f), Vector2(-60.0f, 20.0f), Vector2(9.0f, 60.0f)}) {
            ClickAt(Sky);
            Driver::MoveTo(grip);
            Driver::Press();
            for (const float share : {0.3f, 1.0f, 0.6f, 0.0f}) Driver::MoveTo(grip + way * share);
            Driver::Release();
            EXPECT_EQ(PositionOf(*item).x, place.x) << item->Object().name << way.x;
            EXPECT_EQ(PositionOf(*item).y, place.y) << item->Object().name << way.x;
        }
    }
    EXPECT_EQ(Steps(), steps);
}

// Anchors on top of a bank move with it when its height changes. Those at its side or in the air stay.
TEST_F(Editing, AnchorsRiseAndSinkWithTheirBankAndTheBridgeWithThem) {
    const Vector2 edge(12.0f, 5.0f), up(0.0f, 2.0f), grip(13.0f, 2.0f);
    const BridgeJoint &corner = *BridgeJoints::m_Joints.at(1), &across = *BridgeJoints::m_Joints.at(0);
    const SandboxItem &onTop = *Place("Objects/Anchor", edge + Vector2(2.0f, 0.0f)),
                      &onCliff = *Place("Objects/Anchor", edge - Vector2(0.0f, 2.0f)),
                      &inSky = *Place("Objects/Anchor", edge + Vector2(3.0f, 1.0f));
    Click("SandboxCreateObjects/CancelButton");
    GoTo(GameState::BUILD);
    Drag(edge, edge + Vector2(1.0f, 1.5f));
    Drag(edge + Vector2(1.0f, 1.5f), edge + Vector2(2.0f, 0.0f));
    GoTo(GameState::SANDBOX);
    ZoomOut();
    const BridgeSaveData bridge = BridgeSave::Serialize();
    ASSERT_EQ(bridge.m_BridgeEdges.size(), 2u);
    const auto expectRaised = [&](Vector2 way) {
        EXPECT_EQ(PositionOf(corner), edge + way);
        EXPECT_EQ(PositionOf(onTop), edge + way + Vector2(2.0f, 0.0f));
        EXPECT_TRUE(BridgeJoints::GetJointAtPoint(edge + way + Vector2(1.0f, 1.5f)));
        EXPECT_EQ(PositionOf(across), Vector2(0.0f, 5.0f));
        EXPECT_EQ(PositionOf(onCliff), edge - Vector2(0.0f, 2.0f));
        EXPECT_EQ(PositionOf(inSky), edge + Vector2(3.0f, 1.0f))
            << "the bank has only passed this anchor, which should stay";
        EXPECT_EQ(BridgeSave::Serialize().m_BridgeEdges.size(), 2u);
    };
    const size_t steps = Steps();
    ClickAt(grip);
    for (const bool isTyped : {true, false}) {
        isTyped ? TypeInto("SandboxEditTerrain/InputFieldStretch", "2") : Drag(grip, grip + up);
        expectRaised(up);
        EXPECT_EQ(Steps(), steps + 1);
        Undo();
        expectRaised({});
        EXPECT_EQ(BridgeSave::Serialize(), bridge);
        Redo();
        expectRaised(up);
        Undo();
    }
    Drag(grip, grip + up);
    Drag(grip, grip - up);
    expectRaised({});

    // An anchor stays if moving it would make an edge too long.
    GoTo(GameState::BUILD);
    Drag(edge, edge - Vector2(1.0f, 1.0f));
    Drag(edge - Vector2(1.0f, 1.0f), edge - Vector2(0.0f, 2.0f));
    GoTo(GameState::SANDBOX);
    ZoomOut();
    const BridgeSaveData between = BridgeSave::Serialize();
    ASSERT_EQ(between.m_BridgeEdges.size(), 4u);
    Drag(grip, grip + up);
    EXPECT_EQ(BridgeSave::Serialize().m_BridgeEdges.size(), 4u);
    EXPECT_EQ(PositionOf(corner), edge);
    Undo();
    EXPECT_EQ(BridgeSave::Serialize(), between);

    // Anchors at both edges of an island also move with it.
    const Vector2 island = PositionOf(*Place("Objects/Island", Vector2(6.0f, 5.0f))) + Vector2(0.0f, 5.0f);
    const SandboxItem &left = *Place("Objects/Anchor", island - Vector2(2.0f, 0.0f)),
                      &right = *Place("Objects/Anchor", island + Vector2(2.0f, 0.0f));
    Click("SandboxCreateObjects/CancelButton");
    ClickAt(island - Vector2(0.0f, 2.0f));
    TypeInto("SandboxEditTerrain/InputFieldStretch", "1");
    EXPECT_EQ(PositionOf(left), island + Vector2(-2.0f, 1.0f));
    EXPECT_EQ(PositionOf(right), island + Vector2(2.0f, 1.0f));
}

// What stands on a bank goes with it in every direction, and what touches its side goes along sideways.
TEST_F(Editing, ABankTakesAlongWhatItCarries) {
    const SandboxItem &van = *Place("Vehicles/Van"), &onCliff = *Place("Objects/Anchor", Vector2(0.0f, 3.0f)),
                      &ramp = *Place("Objects/Ramp", Vector2(-9.0f, 6.0f)),
                      &inSky = *Place("Objects/Anchor", Vector2(-2.0f, 9.0f));
    const BridgeJoint &corner = *BridgeJoints::m_Joints.at(0), &across = *BridgeJoints::m_Joints.at(1);
    GameUI::CloseSandboxDropdownPanels();
    const auto places = [&] {
        return std::vector{PositionOf(van),
                           PositionOf(ramp),
                           PositionOf(corner),
                           PositionOf(onCliff),
                           PositionOf(inSky),
                           PositionOf(across),
                           PositionOf(*VehicleStopTriggers::m_Triggers.at(0))};
    };
    const std::vector<Vector2> before = places();
    const Vector2 grip(-6.0f, 2.0f);
    const auto expectCarried = [&](Vector2 way) {
        const std::vector<Vector2> now = places();
        for (size_t i = 0; i < now.size(); i++) {
            const Vector2 own = i < 3 ? way : i == 3 ? Vector2(way.x, 0.0f) : Vector2();
            EXPECT_NEAR(Distance(now[i], before[i] + own), 0.0f, 0.001f) << i << " " << way.x << " " << way.y;
        }
    };
    for (const Vector2 way : {Vector2(-2.0f, 0.0f), {1.5f, 1.0f}, {0.0f, 1.0f}}) {
        PointAt(grip);
        Driver::Press();
        PointAt(grip + Vector2(3.0f, 2.0f));
        PointAt(grip + way);
        Driver::Release();
        expectCarried(way);
        Undo();
        expectCarried({});
        Redo();
        expectCarried(way);
        Drag(grip + way, grip);
        expectCarried({});
    }
    ClickAt(grip);
    TypeInto("SandboxEditTerrain/InputFieldPosX", "-3");
    expectCarried({-3.0f, 0.0f});
}

// An anchor in the air doesn't become the bank's when that rises to it, but when it is put there.
TEST_F(Editing, AnAnchorThatIsPutOnABankAgainBelongsToIt) {
    const Vector2 place(14.0f, 6.0f), grip(16.0f, 2.0f), up(0.0f, 1.0f), aside(0.0f, 2.0f);
    const SandboxItem& anchor = *Place("Objects/Anchor", place);
    GameUI::CloseSandboxDropdownPanels();
    Drag(grip, grip + up);
    Drag(place, place + aside);
    Drag(place + aside, place);
    Drag(grip, grip - up);
    EXPECT_EQ(PositionOf(anchor), place - up);
}

// The anchor on the edge of the bank also touches the island beside it, which leaves it there. That on the
// island goes with it. Neither belongs to a copy of the island.
TEST_F(Editing, EachAnchorBelongsToOneGround) {
    const SandboxItem &island = *Place("Objects/Island", Vector2(10.0f, 5.0f)),
                      &anchor = *Place("Objects/Anchor", Vector2(8.0f, 5.0f));
    GameUI::CloseSandboxDropdownPanels();
    TerrainIsland& bank = *TerrainIslands::GetRightTerrain();
    bank.m_LockPosition = true;
    Selection::SelectItem(bank.m_SandboxItem);
    const Vector2 grip = PositionOf(island) + Vector2(0.0f, 2.0f), up(0.0f, 1.0f);
    Drag(grip, grip + up);
    EXPECT_EQ(PositionOf(*BridgeJoints::m_Joints.at(1)), Vector2(12.0f, 5.0f));
    EXPECT_EQ(PositionOf(anchor), Vector2(8.0f, 6.0f));
    ClickAt(grip);
    Push("SandboxEditTerrain/Duplicate");
    const SandboxItem& copy = *Selection::GetSelectedItem();
    Drag(PositionOf(copy) + Vector2(0.0f, 2.0f), PositionOf(copy) + Vector2(-6.0f, 2.0f));
    EXPECT_EQ(PositionOf(anchor), Vector2(8.0f, 6.0f));

    // The copied anchor stands on both islands at first, and belongs to the copied one.
    ClickAt(Sky);
    AddToSelection(PositionOf(island) + Vector2(0.0f, 2.0f));
    AddToSelection(PositionOf(anchor));
    Click("SandboxEdit/DuplicateButton");
    const std::vector copies(Selection::m_Items.begin(), Selection::m_Items.end());
    ClickAt(Sky);
    const Vector2 before = PositionOf(*copies[1]), on = PositionOf(*copies[0]) + Vector2(0.5f, 2.0f);
    Drag(on, on + up);
    EXPECT_EQ(PositionOf(*copies[1]), before + up);
}

// The road holds the anchor back while its bank is moved. Without the road, it belongs to the corner again.
TEST_F(Editing, AnAnchorThatWasHeldBackReturnsToItsPlaceOnTheGround) {
    const BridgeJoint& corner = *BridgeJoints::m_Joints.at(1);
    const auto moveBank = [](const char* x) {
        ClickAt({17.0f, 2.0f});
        TypeInto("SandboxEditTerrain/InputFieldPosX", x);
    };
    GoTo(GameState::BUILD);
    Drag({12.0f, 5.0f}, {10.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    ZoomOut();
    moveBank("15");
    EXPECT_EQ(PositionOf(corner), Vector2(12.0f, 5.0f));
    GoTo(GameState::BUILD);
    Undo();
    GoTo(GameState::SANDBOX);
    ZoomOut();
    for (const char* x : {"12", "14"}) {
        moveBank(x);
        EXPECT_EQ(PositionOf(corner), Vector2(x[1] == '2' ? 12.0f : 14.0f, 5.0f));
    }
}

TEST_F(Editing, FlagsSignsAndBoatsRiseAndSinkWithWhatBearsThem) {
    Place("Vehicles/Van");
    Click("SandboxCreateVehicles/CancelButton");
    Push("SandboxEditVehicle/ButtonCheckpoints");
    Push("SandboxEditVehicleCheckpoints/ButtonAdd");
    const VehicleStopTrigger& flag = *VehicleStopTriggers::m_Triggers.at(0);
    const Checkpoint& sign = *Checkpoints::m_Checkpoints.at(0);
    ClickAt(Sky);
    Drag(PositionOf(sign), {13.0f, 6.0f});
    const Vector2 bank(15.0f, 2.0f), up(0.0f, 2.0f), flagsPlace = PositionOf(flag);
    for (const Vector2 way : {up, Vector2()}) {
        Drag(way == up ? bank : bank + up, bank + way);
        EXPECT_NEAR(Distance(PositionOf(flag), flagsPlace + way), 0.0f, 0.01f);
        EXPECT_NEAR(Distance(PositionOf(sign), Vector2(13.0f, 6.0f) + way), 0.0f, 0.01f);
    }
    const SandboxItem& platform = *Place("Objects/Platform", Vector2(-2.5f, 5.25f));
    GameUI::CloseSandboxDropdownPanels();
    const Vehicle& van = *Vehicles::m_Vehicles.at(0);
    const Vector2 vansPlace = PositionOf(van);
    ClickAt(vansPlace + Vector2(0.0f, 1.0f));
    TypeInto("SandboxEditVehicle/InputFieldRot", "-2");
    Drag({-12.5f, 2.0f}, {-12.5f, 3.0f});
    EXPECT_EQ(PositionOf(van), vansPlace + Vector2(0.0f, 1.0f))
        << "it rises, though its hood dips into the bank";
    EXPECT_EQ(PositionOf(platform), Vector2(-2.5f, 5.25f)) << "what is built stays where it was put";

    // Dragging the water's surface changes its height, and boats stay on it.
    const SandboxItem& boat = *Place("Vehicles/Sailboat");
    for (const float height : {4.0f, 2.0f}) {
        Drag({2.0f, 2.5f}, {2.0f, 2.5f + height - PositionOf(boat).y});
        EXPECT_EQ(PositionOf(boat).y, height);
    }
    // The surface rises past a boat in the air, and leaves it there.
    const SandboxItem& ship = *Place("Vehicles/Sailboat", Vector2(9.0f, 3.0f));
    GameUI::CloseSandboxDropdownPanels();
    Drag({2.0f, 1.5f}, {2.0f, 3.5f});
    EXPECT_EQ(PositionOf(boat).y, 4.0f);
    EXPECT_EQ(PositionOf(ship).y, 3.0f);
}

// Water rises past a boat in the air, ground past an anchor, and an anchor moves past a joint of the bridge.
TEST_F(Editing, WhatAHeldButtonPassesIsLeftAlone) {
    GoTo(GameState::BUILD);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    ZoomOut();
    const SandboxItem &boat = *Place("Vehicles/Sailboat", Vector2(6.0f, 3.5f)),
                      &inSky = *Place("Objects/Anchor", Vector2(14.0f, 6.0f)),
                      &moved = *Place("Objects/Anchor", Vector2(1.0f, 5.0f));
    GameUI::CloseSandboxDropdownPanels();
    Hold("SandboxEditAnchor/InputFieldPosX/ButtonIncrease", 0.9);
    EXPECT_GT(PositionOf(moved).x, 3.0f);
    EXPECT_FALSE(BridgeJoints::GetJointAtPoint({2.0f, 5.0f})->m_IsAnchor);
    ClickAt({3.0f, 3.0f});
    Hold("SandboxEditWater/InputFieldHeight/ButtonIncrease", 0.9);
    EXPECT_GT(WaterBlocks::m_WaterBlocks[0]->m_Height, 4.0f);
    EXPECT_EQ(PositionOf(boat).y, 3.5f);
    ClickAt({13.0f, 2.0f});
    Hold("SandboxEditTerrain/InputFieldStretch/ButtonIncrease", 0.9);
    EXPECT_GT(TerrainIslands::GetRightTerrain()->m_HeightAdded, 2.0f);
    EXPECT_EQ(PositionOf(inSky).y, 6.0f);
}

// In steps, the bank rises to the anchor and the water to the boat, and both sink again. What they only
// touched stays, and what stood on them is back where it was.
TEST_F(Editing, UpAndDownAgainInStepsChangesNothing) {
    const SandboxItem &boat = *Place("Vehicles/Sailboat", Vector2(6.0f, 4.0f)),
                      &afloat = *Place("Vehicles/Sailboat", Vector2(9.0f, 3.0f)),
                      &inSky = *Place("Objects/Anchor", Vector2(14.0f, 6.0f)),
                      &onTop = *Place("Objects/Anchor", Vector2(16.0f, 5.0f));
    GameUI::CloseSandboxDropdownPanels();
    const std::pair<Vector2, const char*> fields[] = {
        {{3.0f, 2.0f}, "SandboxEditWater/InputFieldHeight"},
        {{13.0f, 2.0f}, "SandboxEditTerrain/InputFieldStretch"}};
    for (const auto& [place, field] : fields) {
        ClickAt(place);
        const bool isWater = place.x == 3.0f;
        for (const char* height : {isWater ? "4" : "1", isWater ? "4.25" : "1.5", isWater ? "4" : "1"})
            TypeInto(field, height);
        EXPECT_EQ(isWater ? PositionOf(afloat).y : PositionOf(onTop).y, isWater ? 4.0f : 6.0f);
        TypeInto(field, isWater ? "3" : "0");
        EXPECT_EQ(PositionOf(boat).y, 4.0f);
        EXPECT_EQ(PositionOf(afloat).y, 3.0f);
        EXPECT_EQ(PositionOf(inSky).y, 6.0f);
        EXPECT_EQ(PositionOf(onTop).y, 5.0f);
    }
}

// Anchors that are dragged keep a distance. A typed place holds, unless another anchor is exactly there.
TEST_F(Editing, ATypedPlaceOfAnAnchorHolds) {
    const SandboxItem& anchor = *Place("Objects/Anchor", Vector2(10.0f, 5.0f));
    TypeInto("SandboxEditAnchor/InputFieldPosX", "11.6");
    EXPECT_EQ(PositionOf(anchor).x, 11.6f);
    EXPECT_EQ(Steps(), 2u);
    TypeInto("SandboxEditAnchor/InputFieldPosX", "12");
    EXPECT_EQ(PositionOf(anchor).x, 11.6f);
    EXPECT_EQ(Driver::TextOf("SandboxEditAnchor/InputFieldPosX/InputField/Text"), "11.60");
    EXPECT_EQ(Steps(), 2u);
    EXPECT_TRUE(Shows(Localize::Get("UI_JOINT_IS_THERE")));

    // The world ends at 250. There is room only until another anchor stands there.
    ClickAt({0.0f, 5.0f});
    TypeInto("SandboxEditAnchor/InputFieldPosX", "255.9");
    EXPECT_TRUE(Shows(Localize::Get("UI_CLOSEST_VALUE", "250.00")));
    ClickAt(PositionOf(anchor));
    TypeInto("SandboxEditAnchor/InputFieldPosX", "255.9");
    EXPECT_EQ(PositionOf(anchor).x, 11.6f);
    EXPECT_TRUE(Shows(Localize::Get("UI_JOINT_IS_THERE")));
}

// Copies stand 2 metres to the right of their originals. The copy of the first anchor would be exactly where
// the second one is, so both copies go on by half a metre.
TEST_F(Editing, CopiesKeepTheirArrangement) {
    Place("Objects/Anchor", Vector2(10.0f, 5.0f));
    const SandboxItem *van = Place("Vehicles/Van", Vector2(-10.0f, 8.0f)),
                      *platform = Place("Objects/Platform", Vector2(-9.0f, 7.0f));
    GameUI::CloseSandboxDropdownPanels();
    const auto copy = [](std::initializer_list<SandboxItem*> items) {
        Selection::CancelSelection();
        for (SandboxItem* item : items) Selection::SelectItem(item);
        Driver::RunFrames(2);
        Click("SandboxEdit/DuplicateButton");
        std::vector<Vector2> places;
        for (const SandboxItem* each : Selection::m_Items) places.push_back(PositionOf(*each));
        return places;
    };
    const auto itemAt = [](const SandboxItem* item) { return SandboxItems::FindByGuid(item->m_UndoGuid); };
    const Vector2 way(2.0f, 0.0f);
    EXPECT_EQ(copy({itemAt(van), itemAt(platform)}),
              (std::vector{PositionOf(*van) + way, PositionOf(*platform) + way}));
    EXPECT_EQ(copy({BridgeJoints::m_Joints[2]->m_SandboxItem, BridgeJoints::m_Joints[1]->m_SandboxItem}),
              (std::vector{Vector2(12.5f, 5.0f), Vector2(14.5f, 5.0f)}));

    // The bank's edge is there, too, but a bank doesn't hide an island that reaches out of it.
    Place("Objects/Island", Vector2(8.0f, 5.0f));
    Push("SandboxEditTerrain/Duplicate");
    EXPECT_EQ(PositionOf(*Selection::GetSelectedItem()).x, 12.0f);
}

TEST_F(Editing, TheCopyOfAGroupSaysThatItLacksThePillars) {
    Place("Objects/SupportPillar", Vector2(8.0f, 2.0f));
    AddToSelection({12.0f, 5.0f});
    ASSERT_EQ(Selection::m_Items.size(), 2u);
    Click("SandboxEdit/DuplicateButton");
    EXPECT_EQ(Selection::m_Items.size(), 1u);
    EXPECT_TRUE(Shows(Localize::Get("UI_PILLARS_ARE_NOT_COPIED")));
}

// Deleting shapes by mistake would lose much work, so the editor asks first. It doesn't ask when the key
// Delete removes a mixed selection.
TEST_F(Editing, DeletingAsksAboutShapes) {
    const Vector2 one(2.0f, 8.0f), other(6.0f, 8.0f), anchor(12.0f, 5.0f);
    Place("Objects/CustomShape", one);
    Place("Objects/CustomShape", other);
    const struct {
        std::vector<Vector2> selected;
        bool byButton;
        const char* question;
        size_t shapesLeft;
    } cases[] = {
        {{one}, false, "POPUP_DELETE_SHAPE_CONFIRM", 1},
        {{one, other}, false, "POPUP_DELETE_SHAPES_CONFIRM", 0},
        {{one, anchor}, false, nullptr, 1},
        {{one, anchor}, true, "POPUP_DELETE_SHAPES_CONFIRM", 1},
    };
    for (const auto& [selected, byButton, question, shapesLeft] : cases) {
        ClickAt(Sky);
        for (const Vector2 point : selected) AddToSelection(point);
        byButton ? Click("SandboxEdit/DeleteButton") : Driver::PressKey(KeyCode::Delete);
        ASSERT_EQ(PopUpMessage::IsActive(), question != nullptr);
        if (question) {
            EXPECT_EQ(std::ranges::count(Driver::ShownTexts(), Localize::Get(question)), 1);
            Click("PopUpMessage/OkButton");
        }
        EXPECT_EQ(CustomShapes::m_Shapes.size(), shapesLeft);
        Undo();
    }
    ClickAt(Sky);
    Driver::PressKey(KeyCode::Delete);
    EXPECT_TRUE(SandboxUndo::CanRedo()) << "deleting nothing should not be an undo step";

    for (const Vector2 point : {one, anchor}) AddToSelection(point);
    Click("SandboxEdit/DeleteButton");
    Driver::PressKey(KeyCode::Escape);
    Settle();
    EXPECT_TRUE(Selection::MultipleItemsSelected());
    ClickAt(Sky);
    EXPECT_TRUE(Selection::IsEmpty());
}

TEST_F(Editing, AJointThatIsMadeAnAnchorAgainCanBePicked) {
    BridgeJoint& joint = *BridgeJoints::m_Joints[0];
    joint.RevertAnchor();
    joint.MakeAnchor();
    ClickAt({0.0f, 5.0f});
    EXPECT_EQ(Selection::GetSelectedAnchor(), &joint);
}

// A held button repeats after 0.3 seconds, and then about 20 times a second.
TEST_F(Editing, AHeldButtonRepeatsAfterAWhile) {
    int repeats = 0;
    const auto hold = [&](int frames) {
        for (int i = 0; i < frames; i++) {
            Driver::RunFrames(1, 0.04);
            SandboxInput::AddDeltaContinuous(1.0f, [&](float) { repeats++; });
        }
        return std::exchange(repeats, 0);
    };
    EXPECT_EQ(hold(7), 0);
    EXPECT_EQ(hold(1), 1);
    EXPECT_NEAR(hold(25), 20, 1);
    ClickAt(Sky);
    EXPECT_EQ(hold(7), 0);
}

// The panel of the selected anchor opens under the pointer, with its delete button exactly there. The second
// click of a double click must not press it.
TEST_F(Editing, APanelThatComesUpUnderThePointerTakesNoSecondClick) {
    const Vector2 anchor(0.0f, 5.0f);
    ClickAt(anchor);
    Driver::RunFrames();
    ASSERT_EQ(Driver::MoveOver("SandboxEditAnchor/ButtonDelete"), "");
    const Vector2 button = Input::PointerPosition();
    ClickAt(Sky);
    // Moves the view so that the anchor is where the delete button will appear.
    Cameras::MainTransform().Translate(anchor - Cameras::MainCamera()->ScreenToWorld({button, 0.0f}).XY());
    Driver::RunSeconds(1.0);
    for (int click = 0; click < 2; click++) ClickAt(anchor);
    EXPECT_EQ(ShownPanel(), "SandboxEditAnchor");
    EXPECT_TRUE(BridgeJoints::GetJointAtPoint(anchor));
    EXPECT_EQ(Steps(), 0u);
    Driver::RunSeconds(1.0);
    Driver::Press();
    Driver::Release();
    EXPECT_FALSE(BridgeJoints::GetJointAtPoint(anchor)) << "a later click should press the button";

    for (int click = 0; click < 2; click++) Place("Objects/Platform");
    EXPECT_EQ(Platforms::m_Platforms.size(), 2u) << "two quick clicks on a tile should create two objects";
}

TEST_F(Editing, ThePanelOfAnotherObjectBeginsAtItsTop) {
    const std::string panel = "SandboxEditCustomShape/", first = panel + "EditShape";
    const auto scrollDown = [&] {
        Driver::RunFrames();
        ScrollTo(panel + "InputFieldBounciness");
        Driver::RunFrames();
        ASSERT_FALSE(CanClick(first));
    };
    const Vector2 left(3.0f, 7.0f), right(8.0f, 7.0f), up(0.0f, 1.0f);
    Place("Objects/CustomShape", left);
    scrollDown();
    Drag(left, left + up);
    EXPECT_FALSE(CanClick(first)) << "it is still the same object";
    Place("Objects/CustomShape", right);
    Driver::RunFrames();
    EXPECT_TRUE(CanClick(first));
    scrollDown();
    ClickAt(left + up);
    Driver::RunFrames();
    EXPECT_TRUE(CanClick(first));

    Push(panel + "Duplicate");
    scrollDown();
    Undo();  // selects the original again
    EXPECT_TRUE(CanClick(first));

    // To the player, an object in another style is still the same one.
    Device::SetPhone(true);
    Driver::RunFrames(2);
    const Vector2 rock(8.0f, 0.5f);
    Place("Objects/Rock", rock);
    const auto expectNoScrolling = [](const char* after) {
        Driver::RunFrames(2);
        EXPECT_TRUE(CanClick("SandboxEditRock/CycleVariant")) << after;
        EXPECT_FALSE(CanClick("SandboxEditRock/InputFieldPosX")) << after;
    };
    Push("SandboxEditRock/CycleVariant");
    expectNoScrolling("a change of the style");
    Undo();
    expectNoScrolling("undo");
    Drag(rock, rock + Vector2(1.0f, 0.0f));
    expectNoScrolling("a drag");

    // The panel goes on to the copy, so presses in the same place make one copy after the other.
    const size_t rocks = Rocks::m_Rocks.size();
    ScrollTo("SandboxEditRock/Duplicate");
    Driver::RunFrames();
    EXPECT_EQ(Driver::MoveOver("SandboxEditRock/Duplicate"), "");
    for (size_t copies = 1; copies <= 3; copies++) {
        Driver::Press();
        Driver::Release();
        Driver::RunFrames(2);
        EXPECT_EQ(Rocks::m_Rocks.size(), rocks + copies);
    }
}

TEST_F(Editing, AClickThatTremblesIsAClick) {
    GoTo(GameState::BUILD);
    for (float x = 0.0f; x < 12.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    ZoomOut();
    const BridgeSaveData bridge = BridgeSave::Serialize();
    ASSERT_EQ(bridge.m_BridgeEdges.size(), 6u);
    const size_t steps = Steps();
    const Vector2 anchor(0.0f, 5.0f);
    for (const KeyCode key : {KeyCode::None, KeyCode::LeftShift})
        // Pixels by which the pointer moves during the click.
        for (const Vector2 way : {Vector2(1.0f, 0.0f), Vector2(-4.0f, 0.0f), Vector2(3.0f, 3.0f)}) {
            Driver::RunSeconds(1.0);
            WhileHolding(key, [&] {
                PointAt(anchor);
                Driver::Press();
                Driver::MoveTo(OnScreen(anchor) + way);
                Driver::RunSeconds(0.5);
                Driver::Release();
            });
            EXPECT_EQ(Selection::GetSelectedAnchor(), BridgeJoints::GetJointAtPoint(anchor));
            EXPECT_EQ(BridgeSave::Serialize(), bridge) << way.x;
        }
    EXPECT_EQ(Steps(), steps);

    // After a drag the object stays selected, even if the pointer is no longer over it.
    const Vector2 surface(6.0f, 3.0f);
    ClickAt(surface);
    ASSERT_EQ(ShownPanel(), "SandboxEditWater");
    Drag(surface, surface + Vector2(0.0f, 4.0f));
    EXPECT_EQ(ShownPanel(), "SandboxEditWater");
}

// A road of 12 metres between the banks is fully stretched. So raising one bank can't take its anchor along.
TEST_F(Editing, WhereTheRoadCannotFollowItsAnchorStays) {
    GoTo(GameState::BUILD);
    for (float x = 0.0f; x < 12.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
    GoTo(GameState::SANDBOX);
    ZoomOut();
    const BridgeSaveData bridge = BridgeSave::Serialize();
    ClickAt({13.0f, 2.0f});
    TypeInto("SandboxEditTerrain/InputFieldStretch", "0.25");
    EXPECT_EQ(TerrainIslands::GetRightTerrain()->m_HeightAdded, 0.25f);
    EXPECT_EQ(BridgeSave::Serialize(), bridge);
    EXPECT_TRUE(Shows(Localize::Get("UI_ANCHOR_STAYED")));
    Undo();
    EXPECT_FALSE(Shows(Localize::Get("UI_ANCHOR_STAYED")));

    // While the bank is dragged, the words come and go with what they are about.
    PointAt({13.0f, 2.0f});
    Driver::Press();
    for (const float way : {1.0f, 0.0f}) {
        PointAt({13.0f, 2.0f + way});
        Driver::RunFrames(2);
        EXPECT_EQ(Shows(Localize::Get("UI_ANCHOR_STAYED")), way > 0.0f);
    }
    Driver::Release();

    // If both banks rise, the whole road rises with them.
    AddToSelection({-3.0f, 2.0f});
    Drag({-3.0f, 2.0f}, {-3.0f, 3.0f});
    EXPECT_TRUE(BridgeJoints::GetJointAtPoint({6.0f, 6.0f}));
    EXPECT_EQ(BridgeSave::Serialize().m_BridgeEdges.size(), 6u);
}

// The van was put into the ground by typing its position. Ground that is added or moved elsewhere doesn't
// lift it out.
TEST_F(Editing, GroundLeavesAloneWhatWasBuriedElsewhere) {
    const SandboxItem& van = *Place("Vehicles/Van");
    Click("SandboxCreateVehicles/CancelButton");
    TypeInto("SandboxEditVehicle/InputFieldPosY", "3");
    const Vector2 buried = PositionOf(van);
    ASSERT_LT(buried.y, 4.0f);
    const SandboxItem& island = *Place("Objects/Island", Vector2(6.0f, 5.0f));
    EXPECT_EQ(PositionOf(van), buried);
    Click("SandboxCreateObjects/CancelButton");
    Drag(PositionOf(island) + Vector2(0.0f, 2.0f), PositionOf(island) + Vector2(1.0f, 3.0f));
    Drag({-5.0f, 1.0f}, {-5.0f, 2.0f});
    EXPECT_EQ(PositionOf(van), buried) << "its own bank should not lift it either";
}

// A pillar that is placed below a road keeps its top under the road, and joints of the next row of the grid
// rest on it. A shape across the road is reported.
TEST_F(Editing, ABridgeRestsOnANewSupportPillar) {
    Place("Objects/SupportPillar", Vector2(6.0f, 2.0f));
    GoTo(GameState::BUILD);
    for (float x = 0.0f; x < 12.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
    EXPECT_EQ(BridgeSave::Serialize().m_BridgeEdges.size(), 6u);
    BridgeJoint& joint = *BridgeJoints::CreateJoint(Vector2(6.0f, 4.5f), "low");
    for (const float x : {4.0f, 6.0f, 8.0f})
        BridgeEdges::CreateEdgeWithPistonOrSpring(BridgeJoints::GetJointAtPoint({x, 5.0f}), &joint,
                                                  BridgeMaterialType::STEEL);
    StartRun();
    Driver::RunSeconds(1.0);
    EXPECT_NEAR(joint.Position().y, 4.5f, 0.05f);
    StopRun();
    GoTo(GameState::SANDBOX);
    Place("Objects/CustomShape", Vector2(6.0f, 5.0f));
    EXPECT_TRUE(Shows(Localize::Get("UI_BRIDGE_HITS_SOMETHING")));
    Undo();
    Driver::RunSeconds(1.0);
    EXPECT_FALSE(Shows(Localize::Get("UI_BRIDGE_HITS_SOMETHING")));
}

// The ground that is dragged covers the boat and closes a gap. Afterwards the water is as high as before.
TEST_F(Editing, GroundThatIsDraggedOverWaterAndBackChangesNothing) {
    OpenLevelWithBridge("Everything");
    GoTo(GameState::SANDBOX);
    ZoomOut();
    ClickAt({10.0f, 3.0f});
    Driver::RunFrames(2);
    Click("SandboxEditTerrain/Duplicate");
    const SandboxItem& boat = *Place("Vehicles/Sailboat", Vector2(15.0f, 2.0f));
    Click("SandboxCreateVehicles/CancelButton");
    const Vector2 place = PositionOf(boat);
    const auto level = [] { return SandboxLayout::SerializeToProxies()->SerializeBinary(); };
    const engine::Bytes before = level();
    const size_t steps = Steps();
    for (const TerrainIsland* ground : std::vector(TerrainIslands::m_Terrains)) {
        if (ground->m_LockPosition) continue;
        for (const float way : {-10.0f, 10.0f}) {
            const Vector2 grip = PositionOf(*ground) + Vector2(-0.5f, 2.0f);
            PointAt(grip);
            Driver::Press();
            for (const float share : {0.5f, 1.0f, 0.5f, 0.0f}) PointAt(grip + Vector2(way * share, 0.0f));
            EXPECT_EQ(PositionOf(boat), place) << "while the ground is still held";
            Driver::Release();
            EXPECT_EQ(level(), before) << ground->Object().name << way;
            EXPECT_EQ(Steps(), steps);
            Driver::RunSeconds(1.0);
        }
    }
}

// The water sinks with the bank that is dragged, and is gone when the banks meet.
TEST_F(Editing, ABoatIsWhereItWasWhenItsWaterIsGone) {
    for (TerrainIsland* bank : TerrainIslands::m_Terrains) bank->SetHeightAdded(2.0f);
    WaterBlocks::m_WaterBlocks.at(0)->SetHeight(6.0f);
    const SandboxItem& boat = *Place("Vehicles/Sailboat", Vector2(6.0f, 6.0f));
    GameUI::CloseSandboxDropdownPanels();
    PointAt({13.0f, 3.0f});
    Driver::Press();
    PointAt({13.0f, 1.0f});
    EXPECT_EQ(PositionOf(boat).y, 4.5f);
    PointAt({0.5f, 1.0f});
    Driver::Release();
    EXPECT_EQ(PositionOf(boat).y, 6.0f);
}

// Between the banks at 0 and 16 is an island from 10 to 14. The water to its left is 1.5 m high, and that to
// its right 2 m and locked. A boat floats on each. A new island is 4 m wide.
TEST_F(Editing, OnlyTheGapThatANewIslandMakesHasNewWater) {
    ClickAt({15.0f, 2.0f});
    TypeInto("SandboxEditTerrain/InputFieldPosX", "16");
    Place("Objects/Island", Vector2(12.0f, 0.0f));
    WaterBlocks::m_WaterBlocks.at(0)->SetHeight(1.5f);
    WaterBlocks::m_WaterBlocks.at(1)->SetHeight(2.0f);
    WaterBlocks::m_WaterBlocks.at(1)->m_LockPosition = true;
    const SandboxItem* boats[] = {Place("Vehicles/Sailboat", Vector2(8.0f, 1.5f)),
                                  Place("Vehicles/Sailboat", Vector2(15.0f, 2.0f))};
    GameUI::CloseSandboxDropdownPanels();

    using Waters = std::vector<std::pair<float, bool>>;  // the height of each, and whether it is locked
    const auto waters = [] {
        Waters found;
        for (const WaterBlockProxy& water : WaterBlocks::Serialize())
            found.emplace_back(water.m_Height, water.m_LockPosition);
        return found;
    };
    const auto expectBoatsAfloat = [&] {
        for (const SandboxItem* boat : boats) {
            const Vector2 place = PositionOf(*boat);
            const WaterBlock* water = WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(place.x);
            if (!water) continue;  // an island covers it
            EXPECT_EQ(place.y, water->m_Height) << place.x;
        }
    };
    const Waters before{{1.5f, false}, {2.0f, true}}, split{{1.5f, false}, {3.0f, false}, {2.0f, true}};
    const auto dragIsland = [](std::initializer_list<float> way) {
        PointAt({12.0f, 2.0f});
        Driver::Press();
        for (const float x : way) PointAt({x, 2.0f});
        Driver::Release();
    };
    const auto drop = [](std::initializer_list<float> way) {
        PointAtTile("Objects/Island");
        Driver::Press();
        for (const float x : way) PointAt({x, 0.0f});
        Driver::Release();
    };
    const struct {
        const char* name;
        std::function<void()> edit;
        Waters after;
    } edits[] = {{"drop", [&] { drop({5.0f}); }, split},
                 {"drop on the way back",
                  [&] {
                      drop({9.0f, 13.0f, 15.0f, 12.5f, 5.0f});
                  },
                  split},
                 {"drop beside the island, where it makes no gap",
                  [&] {
                      drop({13.0f, 8.0f});
                  },
                  before},
                 {"drag",
                  [&] {
                      dragIsland({8.0f, 3.0f, 11.0f});
                  },
                  before},
                 {"hold a button that moves it behind the left bank",
                  [] {
                      ClickAt({12.0f, 2.0f});
                      Hold("SandboxEditTerrain/InputFieldPosX/ButtonDecrease", 3.5);
                  },
                  {{1.5f, false}}},
                 {"copy",
                  [&] {
                      dragIsland({5.0f});
                      Click("SandboxEditTerrain/Duplicate");
                  },
                  before},
                 {"change its look",
                  [] {
                      ClickAt({12.0f, 2.0f});
                      Click("SandboxEditTerrain/CycleVariant");
                  },
                  before},
                 {"delete",
                  [] {
                      ClickAt({12.0f, 2.0f});
                      Driver::PressKey(KeyCode::Delete);
                  },
                  {{1.5f, false}}}};
    for (const auto& [name, edit, after] : edits) {
        SCOPED_TRACE(name);
        const SandboxUndo::State start = SandboxUndo::m_CurrentState;
        edit();
        Driver::RunFrames(2);
        EXPECT_EQ(waters(), after);
        expectBoatsAfloat();
        for (int round = 0; round < 2; round++) {
            while (SandboxUndo::m_CurrentState != start) Undo();
            Driver::RunFrames(2);
            EXPECT_EQ(waters(), before);
            expectBoatsAfloat();
            while (SandboxUndo::CanRedo()) Redo();
            Driver::RunFrames(2);
            EXPECT_EQ(waters(), after);
            expectBoatsAfloat();
        }
        while (SandboxUndo::m_CurrentState != start) Undo();
        Driver::RunSeconds(1.0);
    }
}

// An island closes the gap to its left. Then it is dragged behind the right bank, and back to the middle.
TEST_F(Editing, AGapThatOpensAgainHasItsOldWater) {
    WaterBlocks::m_WaterBlocks.at(0)->SetHeight(2.0f);
    Place("Objects/Island", Vector2(6.0f, 0.0f));
    Click("SandboxCreateObjects/CancelButton");
    Drag({6.0f, 2.0f}, {2.0f, 2.0f});
    ASSERT_EQ(WaterBlocks::Serialize().size(), 1u);
    PointAt({2.0f, 2.0f});
    Driver::Press();
    PointAt({15.0f, 2.0f});
    PointAt({6.0f, 2.0f});
    Driver::Release();
    EXPECT_EQ(WaterBlocks::m_WaterBlocks.at(0)->m_Height, 2.0f);
    EXPECT_EQ(WaterBlocks::m_WaterBlocks.at(1)->m_Height, 3.0f);
}

// An island is dragged past the one that it touches, into the gap behind. Later it is dragged back.
TEST_F(Editing, GroundThatIsDraggedPastAGapTakesNoWaterAlong) {
    for (const float x : {7.5f, 5.0f}) Place("Objects/Island", Vector2(x, 0.0f));
    GameUI::CloseSandboxDropdownPanels();
    const auto water = [] { return WaterBlocks::GetWaterBlockThatIntersectsVerticalLine(11.0f); };
    water()->SetHeight(1.0f);
    PointAt({4.0f, 2.0f});
    Driver::Press();
    for (const float x : {7.0f, 9.0f}) PointAt({x, 2.0f});
    Driver::Release();
    EXPECT_FALSE(water());
    Driver::RunSeconds(1.0);
    Drag({11.0f, 2.0f}, {6.0f, 2.0f});
    ASSERT_TRUE(water());
    EXPECT_EQ(water()->m_Height, 1.0f);
}

// An island rises with the water beside it, and then slides behind the right bank, which is lower.
TEST_F(Editing, WaterKeepsTheLevelAtWhichItWasLetGo) {
    Drag({-3.0f, 2.0f}, {-3.0f, 4.0f});
    Place("Objects/Island", Vector2(6.0f, 7.0f));
    Click("SandboxCreateObjects/CancelButton");
    AddToSelection({2.0f, 1.0f});
    ASSERT_EQ(Selection::m_Items.size(), 2u);
    PointAt({6.0f, 2.0f});
    Driver::Press();
    PointAt({6.0f, 4.0f});
    PointAt({15.5f, 4.0f});
    Driver::Release();
    const WaterBlock& water = *WaterBlocks::m_WaterBlocks.at(0);
    EXPECT_EQ(water.m_Height, 4.5f);
    TerrainIslands::GetRightTerrain()->SetHeightAdded(2.0f);
    Driver::RunFrames(2);
    EXPECT_EQ(water.m_Height, 4.5f);
}

// The piece of road that hangs on the shape's anchor is left behind when the shape moves. The shape lands on
// another piece, which is a fault of the level.
TEST_F(Editing, WhatAnEditHasTornOffTheBridgeIsSaidBeforeAnythingElse) {
    const SandboxItem& shape = *Place("Objects/CustomShape", Vector2(6.0f, 8.0f));
    shape.Object().Get<CustomShape>()->AddAnchor({6.0f, 9.5f});
    SandboxUndo::SnapShotIfChanged();
    Click("SandboxCreateObjects/CancelButton");
    GoTo(GameState::BUILD);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    Drag({6.0f, 9.5f}, {7.5f, 9.5f});
    GoTo(GameState::SANDBOX);
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 2);
    ZoomOut();
    Drag({5.5f, 7.5f}, {0.5f, 4.5f});
    Driver::RunFrames(3);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    EXPECT_TRUE(Shows(Localize::Get("UI_PIECES_CAME_OFF")));
    Driver::RunSeconds(7.0);
    EXPECT_TRUE(Shows(Localize::Get("UI_BRIDGE_HITS_SOMETHING")));
}

// The position -4.1 was typed and isn't on the grid. Dragging straight up keeps it.
TEST_F(Editing, ADragAlongOneAxisKeepsAPlaceBetweenTheGridsLines) {
    const SandboxItem& van = *Place("Vehicles/Van");
    Click("SandboxCreateVehicles/CancelButton");
    TypeInto("SandboxEditVehicle/InputFieldPosX", "-4.1");
    const Vector2 grip = PositionOf(van) + Vector2(0.0f, 0.5f);
    Drag(grip, grip + Vector2(0.0f, 2.0f));
    EXPECT_EQ(PositionOf(van).x, -4.1f);
    EXPECT_NEAR(PositionOf(van).y, 7.12f, 0.01f);
    TypeInto("SandboxEditVehicle/InputFieldPosY", "5.6");
    const Vector2 lowerGrip = PositionOf(van) + Vector2(0.0f, 0.5f);
    Drag(lowerGrip, lowerGrip - Vector2(2.0f, 0.0f));
    EXPECT_EQ(PositionOf(van), Vector2(-6.0f, 5.6f));
}

// A platform stands on the bank, so there is room for a few vehicles only.
TEST_F(Editing, VehiclesFillTheBankAndThenTheGameSaysSo) {
    Place("Objects/Platform", Vector2(-12.0f, 5.5f));
    const std::string words = Localize::Get("UI_NO_ROOM_FOR_VEHICLE");
    size_t made = 0;
    for (; made < 20 && !Shows(words); made++) Place("Vehicles/Limo");
    ASSERT_GT(made, 2u);
    EXPECT_EQ(Vehicles::m_Vehicles.size(), made - 1);
    EXPECT_EQ(EventTimelines::Serialize()[0].m_Stages.size(), made - 1);
    for (const Vehicle* vehicle : Vehicles::m_Vehicles) {
        EXPECT_FALSE(vehicle->OverlapsAnyVehicle());
        EXPECT_GE(vehicle->ComputeBounds().Min().x, -30.0f);
        EXPECT_NEAR(PositionOf(*vehicle).y, 5.12f, 0.01f);
    }
    for (const VehicleStopTrigger* flag : VehicleStopTriggers::m_Triggers)
        EXPECT_GT(PositionOf(*flag).x, 12.0f);

    // The words are about that click only.
    for (const char* next : {"TopBar/UndoButton", "TopBar/BuildButton"}) {
        while (!Shows(words)) Place("Vehicles/Limo");
        Click(next);
        Driver::RunFrames(2);
        EXPECT_FALSE(Shows(words)) << next;
    }
}

}  // namespace
