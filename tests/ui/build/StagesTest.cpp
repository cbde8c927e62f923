/*
 * Tests how players choose what each hydraulic phase moves, and how the timelines are drawn while
 * they do so. Each test starts in the level described by Machinery with the controller panel open.
 * Clicks go to the icons of copied timelines or to pistons and joints in the level, and the result
 * is read from HydraulicsController or from the physics of a run. The panel works on copies, while
 * the run follows the originals in EventTimelines, so the tests take care which of the two they
 * read. Tests that need a run close the panel first.
 */
#include "bridge/Bridge.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/Content.h"
#include "engine/picking/BoxCollider.h"
#include "engine/platform/Driver.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "level/Sandbox.h"
#include "level/SandboxSettings.h"
#include "physics/bodies/Node.h"
#include "physics/glue/Edge.h"
#include "physics/math/Vec2.h"
#include "records/bridge/BridgeMaterialType.h"
#include "records/bridge/SplitJointPart.h"
#include "records/bridge/SplitJointState.h"
#include "sim/checkpoints/Checkpoint.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/events/EventUnit.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "tests/ui/build/Valley.h"
#include "ui/build/bars/Panel_BottomBar.h"
#include "ui/build/bars/Panel_Materials.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/stages/Panel_Stages.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/menus/ActivePanels.h"
#include "view/UtilsPicking.h"

namespace Driver = engine::Driver;

namespace {

// Two pistons, each beside a steel beam, and a split joint that holds two
// wooden beams together, all high above the valley. Two phases come before
// the car. The car's checkpoint starts a second timeline with two more cars.
constexpr const char* Machinery = R"({"m_ThemeStubKey": "PineMountains",
    "m_Anchors": [{"m_Pos": [0, 7, 0], "m_IsAnchor": true, "m_Guid": "a"},
                  {"m_Pos": [2, 7, 0], "m_IsAnchor": true, "m_Guid": "b"},
                  {"m_Pos": [4, 7, 0], "m_IsAnchor": true, "m_Guid": "c"},
                  {"m_Pos": [6, 8, 0], "m_IsAnchor": true, "m_Guid": "d"},
                  {"m_Pos": [8, 8, 0], "m_IsAnchor": true, "m_Guid": "e"}],
    "m_Bridge": {
        "m_BridgeJoints": [{"m_Pos": [0, 9, 0], "m_Guid": "p"}, {"m_Pos": [4, 9, 0], "m_Guid": "q"},
                           {"m_Pos": [7, 7, 0], "m_IsSplit": true, "m_Guid": "split"}],
        "m_BridgeEdges": [
            {"m_Material": "HYDRAULICS", "m_NodeA_Guid": "a", "m_NodeB_Guid": "p", "m_Guid": "first"},
            {"m_Material": "HYDRAULICS", "m_NodeA_Guid": "c", "m_NodeB_Guid": "q", "m_Guid": "second"},
            {"m_Material": "STEEL", "m_NodeA_Guid": "b", "m_NodeB_Guid": "p", "m_Guid": "bp"},
            {"m_Material": "STEEL", "m_NodeA_Guid": "b", "m_NodeB_Guid": "q", "m_Guid": "bq"},
            {"m_Material": "WOOD", "m_NodeA_Guid": "d", "m_NodeB_Guid": "split", "m_Guid": "left"},
            {"m_Material": "WOOD", "m_NodeA_Guid": "e", "m_NodeB_Guid": "split", "m_JointBPart": "B",
             "m_Guid": "right"}],
        "m_Pistons": [{"m_NormalizedValue": 0.75, "m_NodeA_Guid": "a", "m_NodeB_Guid": "p", "m_Guid": "p1"},
                      {"m_NormalizedValue": 0.75, "m_NodeA_Guid": "c", "m_NodeB_Guid": "q", "m_Guid": "p2"}]},
    "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend"},
                           {"m_Pos": [8, 0, 0], "m_TerrainIslandType": "Bookend", "m_Flipped": true}],
    "m_HydraulicsPhases": [{"m_Guid": "one"}, {"m_Guid": "two"}],
    "m_Vehicles": [{"m_Pos": [-3, 5.12], "m_PrefabName": "CompactCar", "m_Mass": 300, "m_Guid": "car",
                    "m_CheckpointGuids": ["star"]},
                   {"m_Pos": [-7, 5.12], "m_PrefabName": "CompactCar", "m_Mass": 300, "m_Guid": "late"},
                   {"m_Pos": [12, 5.12], "m_PrefabName": "CompactCar", "m_Mass": 300, "m_Guid": "later"}],
    "m_Checkpoints": [{"m_Pos": [9, 6], "m_PrefabName": "CheckpointStar", "m_VehicleGuid": "car",
                       "m_TriggerTimeline": true, "m_Guid": "star"}],
    "m_EventTimelines": [
        {"m_Stages": [{"m_Units": [{"m_Guid": "one"}]}, {"m_Units": [{"m_Guid": "two"}]},
                      {"m_Units": [{"m_Guid": "car"}]}]},
        {"m_CheckpointGuid": "star", "m_Stages": [{"m_Units": [{"m_Guid": "late"}, {"m_Guid": "later"}]}]}],
    "m_Settings": {"m_HydraulicControllerEnabled": true}})";

}  // namespace

// Panel_HydraulicsController, in which players choose what each hydraulic phase moves, and Panel_Stages, the
// picture of the timelines that it shows.
class StagesTest : public Valley {
  protected:
    // The level is loaded after the base class has set up the game, and before the panel is
    // opened, because the panel copies the timelines that exist at that time. The frame lets the
    // copies find their places.
    void SetUp() override {
        Valley::SetUp();
        OpenLevelText(Machinery);
        Click("HydraulicController");
        Driver::RunFrames();
    }
    static Panel_HydraulicsController& Controller() { return *Ui().m_HydraulicsController; }
    static Panel_Stages& Stages() { return *Controller().m_Stages; }
    // Gives the only unit of a stage in the copy of the first timeline. Stages 0 and 1 hold the
    // phases "one" and "two", and stage 2 holds the car.
    static EventUnit& Icon(size_t stage) {
        return *Stages().m_CopiedTimelines[0]->m_Stages[stage]->m_Units[0];
    }
    // Clicks at the middle of the icon on the screen with a real press and release, so the icon
    // has to be within reach of the pointer.
    static void ClickIcon(size_t stage) {
        Driver::MoveTo(Icon(stage).m_RectTransform->PixelRect().Center());
        Driver::Press();
        Driver::Release();
    }
    // The width and height that an edge spans during a run, in metres.
    static Vector2 SpanOf(const char* guid) {
        // Takes the nodes of the physics, which move in the run. The edge has to exist there,
        // since both pointers are followed unchecked. The absolute values make the order of the
        // nodes unimportant.
        const KeloPhysics::Edge& edge = *BridgeEdges::FindByGuid(guid)->m_PhysicsEdge;
        const Kelo::Math::Vec2 span = edge.node1->pos() - edge.node0->pos();
        return {std::fabs(span.x), std::fabs(span.y)};
    }
    // Watches the original timeline, which the run advances, and not the panel's copy. A stage
    // becomes active after the one before it, so waiting for stage 1 means that phase "one" is
    // over.
    static bool RunUntilStage(size_t stage) {
        const EventTimeline& timeline = *EventTimelines::m_Timelines[0];
        return RunUntil([&] { return timeline.m_ActiveStage == timeline.m_Stages[stage]; }, 30.0);
    }
};

TEST_F(StagesTest, TheRunMovesWhatWasChosenForEachPhase) {
    EXPECT_EQ(engine::CheckInterface(), Names());
    // The first phase is selected as soon as the panel opens, without a click.
    EXPECT_EQ(Controller().GetSelectedPhase(), HydraulicsPhases::FindByGuid("one"));
    Click("RemoveAll");
    EXPECT_TRUE(Icon(0).m_Off->IsActive());
    // This is the middle of the first piston, which stands between (0, 7) and (0, 9). After
    // RemoveAll it is the only thing in phase "one".
    ClickAt({0, 8});

    ClickIcon(1);
    ClickIcon(2);  // no phase, so the selection stays
    EXPECT_EQ(Controller().GetSelectedPhase(), HydraulicsPhases::FindByGuid("two"));
    Click("AddAll");
    EXPECT_FALSE(Icon(1).m_Off->IsActive());
    ClickAt({0, 8});
    // AddAll has put the split joint into phase "two", so the first click takes it out and the
    // second puts it back. The joint therefore opens in the run below.
    for (const bool opens : {false, true}) {
        Driver::RunSeconds(0.6);  // or the two clicks would make a double click
        ClickAt({7, 7});
        EXPECT_EQ(HydraulicsController::PhaseAffectsSplitJoint(Controller().GetSelectedPhase(),
                                                               BridgeJoints::FindByGuid("split")),
                  opens);
    }
    // The choices are kept when the panel closes, and the run uses them.
    Click("HydraulicsController/OK");

    StartRun();
    ASSERT_TRUE(RunUntilStage(1));
    // The pistons are 2 m long, and stretch to 2.5 m. Phase "one" moves only the first, phase "two" both.
    EXPECT_NEAR(SpanOf("first").Length(), 2.5f, 0.05f);
    EXPECT_NEAR(SpanOf("second").Length(), 2.0f, 0.05f);
    // The beam runs from (6, 8) to (7, 7), so it spans 1 m across for as long as the joint holds.
    EXPECT_NEAR(SpanOf("left").x, 1.0f, 0.02f);
    ASSERT_TRUE(RunUntilStage(2));
    // The first piston still has the length that it reached in phase "one", and the second has now
    // reached it too.
    EXPECT_NEAR(SpanOf("first").Length(), 2.5f, 0.05f);
    EXPECT_NEAR(SpanOf("second").Length(), 2.5f, 0.05f);
    EXPECT_GT(std::fabs(SpanOf("left").x - 1.0f), 0.1f);  // the joint is open, so the beam swings
}

TEST_F(StagesTest, PistonsAreThickerOnlyForTheClick) {
    const Piston& piston = *Pistons::m_Pistons[0];
    // A copy of the size before any click, for the comparison at the end.
    const engine::Vector3 size = piston.m_EdgeCollider->m_Size;
    // The collider's size is in its own units. Times the scale it gives the thickness in the
    // level, and half of that is the distance from the middle line to the edge.
    const float halfThickness = size.y * piston.m_EdgeCollider->GetTransform().Scale().y / 2.0f;
    // With an empty phase, only the click below can put the piston into it.
    Controller().OnRemoveAll();
    // A click hits a piston within twice its half thickness.
    EXPECT_FALSE(Controller().SelectPiston(OnScreen({-2.4f * halfThickness, 8})));
    // The piston stands at x = 0. A click 2.4 half thicknesses away is beyond the limit of 2, and
    // one at 1.8 is within it, though it would miss the collider at its real size.
    EXPECT_TRUE(Controller().SelectPiston(OnScreen({-1.8f * halfThickness, 8})));
    EXPECT_TRUE(HydraulicsController::PhaseAffectsPiston(Controller().GetSelectedPhase(), &piston));
    // The collider has to have its old size back, or the next click would start from a thicker
    // one.
    EXPECT_EQ(piston.m_EdgeCollider->m_Size.y, size.y);
}

TEST_F(StagesTest, ATapBesideAPistonChoosesIt) {
    // The finger is chosen before the tap, as it is what gives a touch its radius.
    Driver::UseFinger();
    Click("RemoveAll");
    // The tap lands to the left of the piston by 0.8 of the touch radius, in pixels, so it is
    // beside the piston but still within reach.
    const Vector2 beside = OnScreen({0, 8}) - Vector2{0.8f * Utils::GetTouchRadius(), 0.0f};
    // ClickAt takes a place in the level, so the point on the screen is turned back into one.
    ClickAt(Utils::GetWorldPointFromScreenPos(beside).XY());
    EXPECT_TRUE(
        HydraulicsController::PhaseAffectsPiston(Controller().GetSelectedPhase(), Pistons::m_Pistons[0]));
}

TEST_F(StagesTest, WhatIsChosenForAPhaseIsUnsavedWork) {
    // The three ways to change a phase: choose a piston, choose a split joint, or remove
    // everything.
    const std::function<void()> choices[] = {[] {
                                                 EXPECT_TRUE(Controller().SelectPiston(OnScreen({0, 8})));
                                             },
                                             [] {
                                                 EXPECT_TRUE(Controller().SelectSplitJoint(OnScreen({7, 7})));
                                             },
                                             [] { Controller().OnRemoveAll(); }};
    for (const auto& choose : choices) {
        // Cleared before each choice, so that each has to set the flag itself and can't profit
        // from the one before.
        Sandbox::m_UnsavedChanges = false;
        choose();
        // The difference of the addresses is the index of the choice, so a failure at 1 means the
        // split joint.
        EXPECT_TRUE(Sandbox::m_UnsavedChanges) << &choose - choices;
    }
}

TEST_F(StagesTest, APartOfAThreeWayJointIsSplitOffByItsNumber) {
    Click("ThreeWayJointsToggle");
    EXPECT_TRUE(SandboxSettings::m_ThreeWaySplitJointsEnabled);
    // The right beam already holds part B of the joint. With the left one moved to part C, there
    // are beams on two numbered parts, and B can be split off alone.
    BridgeEdges::FindByGuid("left")->m_JointBPart = SplitJointPart::C;
    Click("RemoveAll");
    BridgeJoint& joint = *BridgeJoints::FindByGuid("split");
    const HydraulicsPhase* phase = Controller().GetSelectedPhase();
    const auto clickNumber = [&] {
        // The click goes to the place where the joint shows its number for part B, and not to the
        // joint's own middle.
        const engine::Vector3 number = joint.m_Split3_B_Number->GetTransform().Position();
        EXPECT_EQ(Controller().SelectSplitJoint(OnScreen(number.XY())), &joint);
        Driver::RunFrames();
    };
    // From an empty phase, the first click on the number splits off B and nothing else.
    clickNumber();
    EXPECT_EQ(HydraulicsController::GetSplitJointStateForPhase(phase, &joint), SplitJointState::B_SPLIT_ONLY);
    // A second click on the same number takes that back. No part is left to split, so the phase
    // doesn't affect the joint at all.
    clickNumber();
    EXPECT_FALSE(HydraulicsController::PhaseAffectsSplitJoint(phase, &joint));
}

TEST_F(StagesTest, BuildingRestsUntilEscapeClosesThePanel) {
    // Takes away the sounds of the set-up, so that the list below holds only what the two refused
    // buttons cause.
    TakeSounds();
    Ui().m_BottomBar->OnErase();
    Ui().m_Materials->OnWood();
    // The list is compared as a whole: one error sound for both attempts, and no sound of a tool
    // or material being chosen.
    EXPECT_EQ(TakeSounds(), Names{"ui_error"});
    EXPECT_EQ(Bridge::m_BuildMaterialType, BridgeMaterialType::ROAD);
    Driver::PressKey(engine::KeyCode::Escape);
    EXPECT_FALSE(Panel_HydraulicsController::IsOpen());
    EXPECT_TRUE(ActivePanels::None());
    // Closing also drops the selected phase, so the phase has to be chosen anew when the panel
    // opens next.
    EXPECT_EQ(Controller().GetSelectedPhase(), nullptr);
    EXPECT_TRUE(Ui().m_BottomBar->m_EraseButton->IsInteractable());
}

TEST_F(StagesTest, CopiesStandBelowTheirVehiclesAndLeaveNoTrace) {
    ASSERT_EQ(Stages().m_CopiedTimelines.size(), 2u);
    const EventTimeline &first = *Stages().m_CopiedTimelines[0], &second = *Stages().m_CopiedTimelines[1];
    // The middle of a widget in pixels, whatever its type, so that icons, stages and units can be
    // compared with each other.
    const auto middle = [](const engine::Component& widget) {
        return widget.Object().Get<engine::Element>()->PixelRect().Center();
    };
    // The second timeline stands below the stage with the car that starts it.
    // Stages are lettered on from there.
    EXPECT_NEAR(middle(*second.m_Icon).x, middle(*first.m_Stages[2]).x, 0.01f);
    EXPECT_EQ(second.m_Icon->m_Color, Checkpoints::FindByGuid("star")->m_Color);
    // The car stands in the third stage, C, and its only checkpoint is the first, so the second
    // timeline is headed C.1. Its own stage takes the next free letter, D.
    EXPECT_EQ(second.m_Header->Text(), "C.1");
    const EventStage& pair = *second.m_Stages[0];
    EXPECT_EQ(pair.m_Header->Text(), "D");
    // Pixels count upwards, so the first unit of the pair stands above the second.
    EXPECT_GT(middle(*pair.m_Units[0]).y, middle(*pair.m_Units[1]).y);
    const engine::Element& window = *Stages().Object().Get<engine::Element>();
    // The lower left corner of the last stage has to be in the window, which shows that the window
    // has grown with its stages.
    EXPECT_TRUE(window.Contains(pair.m_RectTransform->PixelRect().Min()));
    // The panel's copy of the checkpoint exists at this moment, but it must not be saved with the
    // level.
    EXPECT_EQ(Checkpoints::Serialize().size(), 1u);

    // The canvas follows from the number of units across and down, at 56 by 48 for each, plus the
    // 40 of the gaps.
    const Vector2 units = EventTimelines::GetTotalUnitDimensions();
    // In units of the canvas: 30 between the two timelines, and 10 below them.
    EXPECT_EQ(Stages().m_RootCanvasRectTransform->Size(), Vector2(units.x * 56.0f, units.y * 48.0f + 40.0f));
    // Nine steps run into the upper limit, where the scale has to stay.
    for (int i = 0; i < 9; i++) Stages().OnZoomIn();
    EXPECT_EQ(Stages().m_ZoomScale, Stages().m_ZoomMax);
    // This place would leave a gap at the left and at the top, so the clamp brings the canvas back
    // to the origin.
    Stages().m_RootCanvasRectTransform->SetPosition({50.0f, -50.0f});
    Stages().ClampCanvasPos();
    EXPECT_EQ(Stages().m_RootCanvasRectTransform->Position(), Vector2());

    // The panel shows copies of the checkpoint and the timelines. Only the originals are left when it closes.
    Controller().Close();
    // The copies get a frame to disappear before anything is counted.
    Driver::RunFrames();
    EXPECT_EQ(Checkpoints::m_Checkpoints.size(), 1u);
    ASSERT_EQ(EventTimelines::m_Timelines.size(), 2u);
    EXPECT_EQ(EventTimelines::m_Timelines[0]->m_Stages.size(), 3u);
    EXPECT_EQ(EventTimelines::m_Timelines[1]->m_Checkpoint, Checkpoints::m_Checkpoints[0]);

    // The original is changed while the panel is closed. Switching the panel on makes new copies,
    // and the copied checkpoint has to show the change.
    Checkpoints::m_Checkpoints[0]->m_StopVehicle = true;
    Controller().Object().SetActive(true);
    EXPECT_EQ(Stages().m_CopiedTimelines[1]->m_Checkpoint->GetCheckpointType(), CheckpointType::Stop);

    std::vector<EventTimeline*> sorted;
    // The first timeline leads, and those that its vehicles' checkpoints start come after it.
    Panel_Stages::SortTimelines(*EventTimelines::m_Timelines[0], sorted);
    EXPECT_EQ(sorted.back(), EventTimelines::m_Timelines[1]);
    EventTimelines::UpdateDividers(Ui().Object());
    // A divider separates a timeline from the one before, so the first has none.
    EXPECT_FALSE(sorted[0]->m_Divider);
    EXPECT_TRUE(sorted[1]->m_Divider);
}

TEST_F(StagesTest, WhatItsWindowHidesCanBeDraggedWhollyIntoSight) {
    // With limits this small the window can't show all stages, and two frames let the new size
    // take effect.
    Stages().m_MaxPanelWidth = Stages().m_MaxPanelHeight = 100;
    Driver::RunFrames(2);
    const engine::Element& window = *Stages().Object().Get<engine::Element>();
    const EventStage& last = *Stages().m_CopiedTimelines[1]->m_Stages[0];
    // The far corner is the lower right one, as pixels count upwards. The place is read at each
    // call, because the drag moves it.
    const auto showsItsFarCorner = [&] {
        const engine::Rect place = last.m_RectTransform->PixelRect();
        return window.Contains({place.Max().x, place.Min().y});
    };
    ASSERT_FALSE(showsItsFarCorner());
    const Vector2 grip = window.PixelRect().Center(), anchorBefore = OnScreen({0, 7});
    Driver::MoveTo(grip);
    Driver::Press();
    // The pull is much longer than needed. The stages stop at their far edge, which leaves the
    // last one in sight instead of dragging it past the window.
    Driver::MoveTo(grip + Vector2{-400.0f, 400.0f});
    Driver::Release();
    EXPECT_TRUE(showsItsFarCorner());
    EXPECT_EQ(OnScreen({0, 7}), anchorBefore) << "dragging the stages must not move the camera";
}

TEST_F(StagesTest, ALongTimelineCanBeMadeSmaller) {
    // All stages fit at first, so there is nothing to make smaller and the button can't be
    // clicked.
    EXPECT_FALSE(CanClick("HydraulicsController/ZoomOutButton"));
    Stages().m_MaxPanelWidth = 150;
    Driver::RunFrames(2);
    // A step is 0.25, and each click goes on from the scale before it: 1 to 0.75, back to 1, on to
    // 1.25, and the reset returns to 1.
    for (const auto& [button, scale] : {std::pair("ZoomOutButton", 0.75f),
                                        {"ZoomInButton", 1.0f},
                                        {"ZoomInButton", 1.25f},
                                        {"ResetViewButton", 1.0f}}) {
        EXPECT_EQ(Driver::Click(std::string("HydraulicsController/") + button), "");
        EXPECT_EQ(Stages().m_ZoomScale, scale) << button;
    }
}

TEST_F(StagesTest, OnlyTheRunningStageIsGreen) {
    Controller().Close();
    StartRun();
    ASSERT_TRUE(RunUntilStage(2));
    // The stages are put into a window of their own, created in the middle of the run, so they
    // have to find the active stage from the timelines as they are now.
    auto& window = engine::SceneObject::Make("Window", &Ui().Object());
    window.Add<engine::Element>();
    Panel_Stages& stages = *engine::MakeFromTemplate("templates/ui/stages", &window)->Get<Panel_Stages>();
    // Set before the first frame, so that the outlines are already coloured when they are read.
    stages.m_HighlightActiveStages = true;
    Driver::RunFrames();
    // The list holds the three stages of the first timeline and then the one of the second. The
    // car's stage, at index 2, is running, and its checkpoint hasn't started the second timeline
    // yet.
    std::vector<bool> green;
    for (const EventTimeline* timeline : stages.m_CopiedTimelines)
        for (const EventStage* stage : timeline->m_Stages)
            green.push_back(stage->m_Outline->m_Color == engine::Color(0.0f, 1.0f, 0.0f, 1.0f));
    EXPECT_EQ(green, std::vector({false, false, true, false}));

    OpenValley();  // loads another level while the panel is open
    // Only the new level's own timeline may be left, without the old ones or the copies made for
    // the window.
    ASSERT_EQ(EventTimelines::m_Timelines.size(), 1u);
    EXPECT_EQ(EventTimelines::m_Timelines[0]->m_Stages.size(), 1u);
}

TEST_F(StagesTest, TheWordsAtAPistonsHandleAreGoneOnceTheRunBegins) {
    // The controller is closed first, so that the pistons' handles can be used for building.
    Controller().Close();
    const auto isShown = [] { return Pistons::m_Pistons.at(0)->m_ToolTip->IsActiveAndEnabled(); };
    PointAt(Pistons::m_Pistons.at(0)->m_Slider->GetTransform().Position().XY());
    // The button is pressed and not released, so the handle is still held when the run begins and
    // no release can hide the words.
    Driver::Press();
    EXPECT_TRUE(isShown());
    Driver::PressKey(engine::KeyCode::Space);
    EXPECT_EQ(State(), GameState::SIM);
    EXPECT_FALSE(isShown());
}
