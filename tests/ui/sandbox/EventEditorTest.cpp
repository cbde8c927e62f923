#include "ui/sandbox/events/EventEditor.h"

#include <gtest/gtest.h>

#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/controls/Button.h"
#include "foundation/GameStateManager.h"
#include "foundation/Prefabs.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "progress/Profile.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/build/dialogs/Panel_LevelInfoLite.h"
#include "ui/popups/PopUpWarning.h"
#include "ui/sandbox/Panel_SandboxResources.h"
#include "ui/sandbox/events/CollapsePanel.h"
#include "ui/sandbox/events/Panel_EventEditor.h"

using namespace engine;

namespace {

// The first row has a phase, a van and a boat. The van's star starts the second row with the taxi, and the
// taxi's star the third row with another phase.
constexpr const char* BusyLevel = R"({
  "m_ThemeStubKey": "PineMountains",
  "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend"},
                         {"m_Pos": [12, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}],
  "m_Vehicles": [
    {"m_Pos": [-2, 5.1205], "m_PrefabName": "Van", "m_Guid": "van", "m_CheckpointGuids": ["first"]},
    {"m_Pos": [-6, 5.1205], "m_PrefabName": "Taxi", "m_Guid": "taxi", "m_CheckpointGuids": ["second"]}],
  "m_ZedAxisVehicles": [{"m_Pos": [6, 3], "m_PrefabName": "Sailboat", "m_Guid": "boat"}],
  "m_HydraulicsPhases": [{"m_Guid": "up"}, {"m_Guid": "down"}],
  "m_Checkpoints": [
    {"m_Pos": [3, 7], "m_PrefabName": "CheckpointStar", "m_VehicleGuid": "van", "m_TriggerTimeline": true,
     "m_Guid": "first"},
    {"m_Pos": [9, 7], "m_PrefabName": "CheckpointStar", "m_VehicleGuid": "taxi", "m_TriggerTimeline": true,
     "m_Guid": "second"}],
  "m_EventTimelines": [
    {"m_Stages": [{"m_Units": [{"m_Guid": "up"}]}, {"m_Units": [{"m_Guid": "van"}]},
                  {"m_Units": [{"m_Guid": "boat"}]}]},
    {"m_CheckpointGuid": "second", "m_Stages": [{"m_Units": [{"m_Guid": "down"}]}]},
    {"m_CheckpointGuid": "first", "m_Stages": [{"m_Units": [{"m_Guid": "taxi"}]}]}]
})";
constexpr const char* AsLoaded = "up van boat | taxi | down";

// Panel_EventEditor, the timelines at the bottom of the level editor:
// what starts when, and after which checkpoint.
class Events : public Game {
  protected:
    void SetUp() override {
        Game::SetUp();
        Profile::m_EventEditorScreenHeightNormalized = 0.5f;
        Open();
    }

    static void Open(const std::string& level = BusyLevel) {
        OpenLevelText(level);
        GoTo(GameState::SANDBOX);
        GameUI::CloseSandboxDropdownPanels();
        Driver::RunFrames(3, 0.1);
        Toggle("EventEditor/CollapseButton");
    }
    static void Toggle(const char* widget) {
        EXPECT_EQ(Driver::Click(widget), "");
        Driver::RunFrames(4, 0.1);
    }
    static Panel_EventEditor& Panel() { return *GameUI::m_Instance->m_EventEditor; }

    // Rows are separated by "|", stages by spaces, and "+" joins what starts at the same time.
    static std::string Order() {
        std::string order;
        for (const EventTimelineProxy& row : EventTimelines::Serialize()) {
            if (!order.empty()) order += " |";
            for (const EventStageProxy& stage : row.m_Stages) {
                if (!order.empty()) order += " ";
                for (const EventUnitProxy& unit : stage.m_Units)
                    order += (&unit == &stage.m_Units.front() ? "" : "+") + unit.m_Guid;
            }
        }
        return order;
    }
    static EventUnit& Icon(std::string_view guid) {
        for (EventUnit* unit : GameUI::m_Instance->Object().GetAllBelow<EventUnit>())
            if (unit->GetSourceGuid() == guid) return *unit;
        throw std::out_of_range("no such icon");
    }
    // The place so many columns to the right of an icon, in pixels.
    static Vector2 At(std::string_view guid, float columns = 0.0f) {
        return Icon(guid).Object().Get<Element>()->LocalToPixels({columns * Panel().m_StageSpacingX, 0.0f});
    }
    // Drags, and keeps the button down.
    static void Hold(Vector2 from, Vector2 to) {
        Driver::MoveTo(from);
        Driver::Press();
        Driver::MoveTo(to);
        Driver::RunFrames(2);
    }
    static void Carry(Vector2 from, Vector2 to) {
        Hold(from, to);
        Driver::Release();
    }
};

TEST_F(Events, IconsLandWhereTheyAreDroppedUnlessARuleForbidsIt) {
    const struct {
        const char *icon, *target;
        float columns;
        const char* order;
        float rows = 0.0f;  // how many icons below the target
    } drops[] = {
        {"boat", "van", 0.0f, "up van+boat | taxi | down"},
        {"boat", "van", 0.0f, "up van+boat | taxi | down", 0.9f},  // just below the van's icon
        {"down", "up", 0.5f, "up down van boat | taxi |"},
        {"boat", "up", -0.5f, "boat up van | taxi | down"},
        {"boat", "up", -0.95f, "boat up van | taxi | down"},  // on the icon at the start of the row
        {"up", "taxi", 4.0f, "van boat | taxi up | down"},
        {"van", "boat", 3.0f, "up boat van | taxi | down"},
        {"taxi", "up", 0.0f, "up+taxi van boat | down |"},
        {"down", "up", 0.0f, AsLoaded},   // refused: two phases in one stage
        {"van", "taxi", 0.0f, AsLoaded},  // refused: the van would wait for its own star
        {"van", "down", 3.0f, AsLoaded},  // refused: the same by way of the taxi's star
        {"van", "taxi", -0.5f, AsLoaded},
    };
    const auto loaded = EventTimelines::Serialize();
    for (const auto& drop : drops) {
        SCOPED_TRACE(std::string(drop.icon) + " to " + drop.target);
        EventTimelines::Deserialize(loaded);
        Sandbox::m_UnsavedChanges = false;
        Driver::RunFrames(2);
        ASSERT_EQ(Order(), AsLoaded);
        SandboxUndo::SnapShot();
        const bool isRefused = drop.order == std::string(AsLoaded);
        const size_t steps = SandboxUndo::m_States.size();

        const Vector2 below(0.0f, drop.rows * Icon(drop.target).Object().Get<Element>()->PixelRect().height);
        Hold(At(drop.icon), At(drop.target, drop.columns) - below);
        const Color error = EventTimelines::m_Timelines[0]->m_OutlineErrorColor;
        EXPECT_EQ(std::ranges::any_of(Panel().Object().GetAllBelow<Image>(),
                                      [&](const Image* image) { return image->m_Color == error; }),
                  isRefused);
        Driver::Release();
        EXPECT_EQ(Order(), drop.order);
        EXPECT_EQ(SandboxUndo::m_States.size(), steps + !isRefused);
        EXPECT_TRUE(Icon(drop.icon).m_ParentStage->m_RectTransform->Contains(At(drop.icon)));
    }
}

TEST_F(Events, ADropThatChangesNothingIsNoStep) {
    // The last of these drops is undone, so that there is something to redo.
    // Any new step would take that away.
    Carry(At("boat"), At("van"));
    Carry(At("boat"), At("van", 3.0f));
    Carry(At("boat"), At("van"));
    SandboxUndo::PrevSnapShot();
    Driver::RunFrames(2);
    ASSERT_EQ(Order(), AsLoaded);
    ASSERT_TRUE(SandboxUndo::CanRedo());
    const struct {
        const char *icon, *target;
        Vector2 offset;                           // in columns
    } drops[] = {{"boat", "boat", {3.0f, 0.0f}},  // the boat is the last one already
                 {"boat", "boat", {1.0f, -0.8f}},
                 {"up", "up", {-0.5f, 0.0f}},
                 {"up", "up", {0.5f, 0.0f}}};
    for (const auto& [icon, target, offset] : drops) {
        Carry(At(icon), At(target) + offset * Panel().m_StageSpacingX);
        EXPECT_EQ(Order(), AsLoaded) << icon;
        EXPECT_TRUE(SandboxUndo::CanRedo()) << icon << " " << offset.x;
    }
}

TEST_F(Events, TheFirstRowOutlivesTheCheckpointThatAFileTiesItTo) {
    // In this file, the star of the van starts the first row instead of the second.
    std::string level = BusyLevel;
    level.replace(level.find(R"({"m_CheckpointGuid": "first",)"), 29, "{");
    level.replace(level.find(R"({"m_Stages")"), 1, R"({"m_CheckpointGuid": "first", )");
    Open(level);
    Checkpoints::DestroyCheckpoint(*Checkpoints::FindByGuid("first"));
    Driver::RunFrames(2);
    EXPECT_TRUE(Order().starts_with("up van boat")) << Order();
}

TEST_F(Events, RowsBeginBelowTheVehicleThatStartsThem) {
    EXPECT_NEAR(At("taxi").x, At("van", 1.0f).x, 0.01f);
    EXPECT_NEAR(At("down").x, At("taxi", 1.0f).x, 0.01f);
    const float gap = At("van").y - At("taxi").y;
    Carry(At("boat"), At("van"));
    EXPECT_NEAR(At("boat").y - At("taxi").y, gap, 0.01f);
}

// How many pixels the pointer moves, and whether that is still a click.
// The pointer counts whole pixels, rounded down.
TEST_F(Events, AClickSelectsAndMayWobbleByAPixel) {
    for (const auto& [dx, isClick] : {std::pair(1.9f, true), {2.0f, false}, {-1.0f, true}, {-1.1f, false}}) {
        Carry(At("van"), At("van") + Vector2(dx, 0.0f));
        EXPECT_EQ(SandboxSelectionSet::GetSelectedVehicle() != nullptr, isClick) << dx;
        EXPECT_EQ(Icon("van").m_BackgroundSelected->IsActive(), isClick) << dx;
        Carry(At("van", 5.0f), At("van", 5.0f));
        EXPECT_TRUE(SandboxSelectionSet::IsEmpty());
    }
    EXPECT_EQ(Order(), AsLoaded);
}

TEST_F(Events, TheSelectedIconFollowsTheLevelsSelection) {
    Toggle("EventEditor/CollapseButton");
    ClickAt({-2.0f, 6.0f});
    Toggle("EventEditor/CollapseButton");
    ASSERT_EQ(EventEditor::m_SelectedUnit, &Icon("van"));
    const EventTimeline& started = *EventTimelines::m_Timelines[1];
    EXPECT_EQ(started.m_Outline->m_Color, started.m_OutlineHightlightColor);

    Carry(At("up"), At("up"));
    EXPECT_TRUE(SandboxSelectionSet::GetSelectedHydraulicsPhase());
    EXPECT_FALSE(Icon("van").m_BackgroundSelected->IsActive());
    SandboxSelectionSet::CancelSelection();
    Driver::RunFrames();
    EXPECT_FALSE(EventEditor::m_SelectedUnit);
}

TEST_F(Events, TheMenuNamesCheckpointsByTheNewOrder) {
    Toggle("EventEditor/CollapseButton");
    ClickAt({-2.0f, 6.0f});
    ASSERT_EQ(Driver::Click("SandboxEditVehicle/ButtonCheckpoints"), "");
    Toggle("EventEditor/CollapseButton");
    EXPECT_EQ(Driver::TextOf("SandboxEditVehicleCheckpoints/CheckpointRow"), "B.1");
    Carry(At("van"), At("up", -0.5f));
    EXPECT_EQ(Driver::TextOf("SandboxEditVehicleCheckpoints/CheckpointRow"), "A.1");
}

TEST_F(Events, ADragEndsWellWhateverCutsItShort) {
    // The other panel closes the timelines in the middle of the drag.
    Hold(At("up"), At("boat", 3.0f));
    GameUI::m_Instance->m_LevelInfoLite->Object().SetActive(true);
    Driver::RunFrames(2);
    Driver::Release();
    EXPECT_EQ(Order(), "van boat up | taxi | down");

    Hold(At("van"), At("up", 3.0f));
    EventTimelines::Deserialize(EventTimelines::Serialize());  // replaces all icons, as an undo does
    Driver::Release();
    EXPECT_EQ(Order(), "van boat up | taxi | down");

    PopUpWarning::Display("in front");
    Carry(At("van"), At("up"));
    ASSERT_EQ(Driver::Click("PopUpWarning/OkButton"), "");
    Hold(At("van"), At("up", 3.0f));
    GoTo(GameState::BUILD);
    EXPECT_FALSE(EventEditor::IsIconMoving());
    EXPECT_EQ(Order(), "van boat up | taxi | down");
}

TEST_F(Events, TheIconOfANewVehicleFollowsThePointerIntoAStage) {
    const auto dragOutOfMenu = [](const char* guid) {
        Driver::MoveTo({640.0f, 600.0f});
        Driver::Press();
        Vehicle* vehicle = Vehicles::CreateVehicle(Prefabs::Instance().m_Vespa, {}, {}, guid);
        EventEditor::CreatePendingStage(vehicle->Object(), EventUnitType::VEHICLE);
        Driver::RunFrames(2);
    };
    dragOutOfMenu("one");
    EXPECT_NEAR(Distance(At("one"), {640.0f, 600.0f}), 0.0f, 0.01f);
    Driver::Release();
    dragOutOfMenu("two");
    Driver::MoveTo(At("taxi"));
    Driver::Release();
    dragOutOfMenu("never");
    EventEditor::DestroyPendingStage();
    Driver::Release();
    EXPECT_EQ(Order(), "up van boat one | taxi+two | down");
}

TEST_F(Events, ACircleOfTimelinesInAFileIsListedOnceAndOneThatNothingStartsGoes) {
    auto rows = EventTimelines::Serialize();
    // The taxi's row now starts the van, whose star starts that row. The added row has no checkpoint.
    rows[1].m_Stages[0].m_Units.push_back({"van"});
    rows.push_back({});
    EventTimelines::Deserialize(rows);
    Driver::RunFrames(2);
    EXPECT_EQ(Order(), "up van boat | taxi+van | down");
    EXPECT_EQ(Panel().Object().GetAllBelow<EventTimeline>().size(), 3u);
}

TEST_F(Events, ANewPhaseComesLastAndIsAStepOfUndo) {
    const size_t steps = SandboxUndo::m_States.size();
    ASSERT_EQ(Driver::Click("EventEditor/AddHydraulicsPhaseButton"), "");
    EXPECT_TRUE(EventTimelines::m_Timelines[0]->m_Stages.back()->ContainsHydraulicsPhase());
    EXPECT_EQ(HydraulicsController::m_ControllerPhases.size(), 3u);
    EXPECT_EQ(SandboxUndo::m_States.size(), steps + 1);

    while (std::ssize(HydraulicsPhases::m_Phases) < HydraulicsPhases::MAX_PHASES)
        HydraulicsPhases::CreatePhase({}, std::to_string(HydraulicsPhases::m_Phases.size()));
    TakeSounds();
    Panel().OnAddHydraulicsPhase();
    EXPECT_EQ(TakeSounds(), std::vector<std::string>{"ui_error"});
}

TEST_F(Events, TheViewZoomsAndPansWithinItsLimits) {
    const Element& content = *Panel().m_RootCanvasRectTransform;
    const Vector2 empty = At("boat", 4.0f);
    Carry(empty, empty + Vector2(-30.0f, -30.0f));
    EXPECT_NEAR(Distance(content.Position(), {-30.0f, 0.0f}), 0.0f, 0.01f);
    for (int i = 0; i < 5; i++) ASSERT_EQ(Driver::Click("EventEditor/ZoomInButton"), "");
    EXPECT_EQ(content.GetTransform().LocalScale().x, Panel().m_ZoomMax);
    Carry(empty, {0.0f, 719.0f});
    // Three columns and three rows of 60 units, with 15 behind the columns and 30 between the rows, all at
    // twice their size. The timelines are 360 high.
    EXPECT_EQ(content.Position(), Vector2(-(3 * 60 * 2 + 15), (3 * 60 + 2 * 30) * 2 - 360));

    ASSERT_EQ(Driver::Click("EventEditor/ResetViewButton"), "");
    EXPECT_EQ(content.Position(), Vector2());
    EXPECT_EQ(content.GetTransform().LocalScale().x, 1.4f);
}

TEST_F(Events, TheBarSetsAHeightThatIsKeptAndAClickFoldsItAway) {
    // The bar lies 20 pixels above the edge of the timelines.
    const auto dragBarTo = [](float height) {
        Carry({640.0f, Panel().RaisedHeight() + 20.0f}, {640.0f, height + 20.0f});
        Driver::RunFrames(3, 0.1);
        return Panel().RaisedHeight();
    };
    EXPECT_EQ(dragBarTo(180.0f), 180.0f);
    EXPECT_EQ(Profile::m_EventEditorScreenHeightNormalized, 0.25f);
    EXPECT_EQ(dragBarTo(-15.0f), 0.0f);
    EXPECT_EQ(Panel().m_CollapsePanel->GetState(), PanelCollapseState::COLLAPSED);
    EXPECT_EQ(dragBarTo(1.0f), 180.0f);  // moves by one pixel: a click, which opens the timelines again

    // The timelines take three quarters of the screen at most. Further up, the pointer leaves the bar, so the
    // next click is taken for the end of that drag.
    EXPECT_EQ(dragBarTo(690.0f), 540.0f);
    Toggle("EventEditor/CollapseBar");
    Toggle("EventEditor/CollapseBar");
    EXPECT_EQ(Panel().RaisedHeight(), 0.0f);

    Screen::SetSize(1920, 1440);
    Toggle("EventEditor/CollapseBar");
    // Three quarters of the screen's height, in units of 1.5 pixels.
    EXPECT_EQ(Panel().RaisedHeight(), 720.0f);
}

TEST_F(Events, ItNeverStaysOpenBesideTheLevelsInformation) {
    Hold(At("boat", 4.0f), At("boat", 3.0f));
    GameUI::ToggleLevelInfoPanel();
    Driver::RunFrames(4, 0.1);
    Driver::Release();
    EXPECT_FALSE(EventEditor::IsPanning());
    EXPECT_TRUE(GameUI::m_Instance->m_LevelInfoLite->IsActiveAndEnabled());
    EXPECT_EQ(Panel().RaisedHeight(), 0.0f);
    Toggle("EventEditor/CollapseButton");
    EXPECT_FALSE(GameUI::m_Instance->m_LevelInfoLite->IsActiveAndEnabled());
}

TEST_F(Events, ItSharesItsRoomWithThePanelsThatDropDown) {
    Toggle("EventEditor/CollapseButton");
    Toggle("SandboxResourcesButton");
    EXPECT_TRUE(GameUI::m_Instance->m_SandboxResources->IsActiveAndEnabled());
    EXPECT_EQ(Panel().RaisedHeight(), 0.0f);
    Toggle("EventEditor/CollapseButton");
    EXPECT_FALSE(GameUI::m_Instance->m_SandboxResources->IsActiveAndEnabled());
    EXPECT_GT(Panel().RaisedHeight(), 0.0f);

    // The timelines are hidden while the camera returns from a
    // run, and must not close the panel when they come back.
    GoTo(GameState::SIM);
    GameStateManager::SwitchToState(GameState::SANDBOX);
    Driver::RunFrames(2);
    ASSERT_EQ(Driver::Click("SandboxResourcesButton"), "");
    Driver::RunSeconds(3.0);
    EXPECT_TRUE(GameUI::m_Instance->m_SandboxResources->IsActiveAndEnabled());
}

}  // namespace
