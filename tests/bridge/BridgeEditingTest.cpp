#include "bridge/Bridge.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/selectors/BridgeJointSelector.h"
#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/picking/SphereCollider.h"
#include "engine/platform/Driver.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/sound/Sound.h"
#include "foundation/GameStateManager.h"
#include "input/Bindings.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "progress/Campaign.h"
#include "progress/CampaignTutorial.h"
#include "sim/events/EventStage.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "tests/bridge/BridgeScene.h"
#include "ui/GameUI.h"
#include "ui/build/stages/Panel_HydraulicsController.h"
#include "ui/build/tooltips/ToolTip.h"
#include "view/Cameras.h"

using enum BridgeMaterialType;
using namespace engine::Driver;
using Names = std::vector<std::string>;

namespace {

// Updates the bridge in each frame, as GameStateBuild does.
struct Builder : engine::Component {
    FIELDS(Builder)
    void Update() override { Bridge::UpdateManual(); }
};
FIELDS_OF(Builder)

// The bridge with a camera, the game's panels and a pointer, but without the rest of the game.
class BridgeEditingTest : public BridgeScene {
  protected:
    BridgeEditingTest() {
        engine::Time::SetScale(0.0f);
        engine::MakeFromTemplate("panels/game_ui");
        auto& rig = engine::SceneObject::Make("Cameras");
        rig.transform.SetPosition({0.0f, 0.0f, -20.0f});
        auto& camera = rig.Add<engine::Camera>();
        rig.Add<Cameras>([&](Cameras& cameras) { cameras.m_Main = &camera; });
        engine::SceneObject::Make("Builder").Add<Builder>();
        Bindings::Init();
    }
    static engine::Vector2 OnScreen(float x, float y) {
        return Cameras::MainCamera()->WorldToScreen({x, y}).XY();
    }
    static void Drag(engine::Vector2 from, engine::Vector2 to) {
        MoveTo(OnScreen(from.x, from.y));
        Press();
        MoveTo(OnScreen(to.x, to.y));
        RunFrames();
    }
    static Names TakeSounds() {
        Names ids;
        for (const engine::PlayedSound& sound : engine::Sound::TakePlayed()) ids.push_back(sound.id);
        return ids;
    }
    // Opens the panel in which the player chooses what the phase does.
    static HydraulicsPhase& OpenController() {
        HydraulicsPhase& phase = *HydraulicsPhases::CreatePhaseFromProxy({0.0f, "phase", ""});
        EventTimelines::CreateTimeline()->AddStage()->AddUnit(phase.Object(),
                                                              EventUnitType::HYDRAULICS_PHASE);
        GameUI::m_Instance->m_HydraulicsController->Object().SetActive(true);
        return phase;
    }
};

// The slider of an edge moves along the edge: its ends are 0 and 1. Both edges here are 4 metres long.
TEST_F(BridgeEditingTest, SlidersAreDragged) {
    BridgeSpring& spring = *Edge(Joint(-2.0f, 0.0f), Joint(2.0f, 0.0f), SPRING).m_SpringCoilVisualization;
    Edge(Joint(-3.0f, 2.0f), Joint(1.0f, 2.0f), HYDRAULICS);
    const Piston& piston = *Pistons::m_Pistons[0];
    RunFrames();
    EXPECT_EQ(ShownTexts(), Names());

    // The pointer presses 0.1 m beside the handle's middle, and the handle keeps that distance. The value
    // snaps to steps.
    Drag({0.1f, 0.0f}, {1.14f, 0.0f});
    EXPECT_EQ(spring.m_Slider->GetNormalizedValue(), 0.75f);
    EXPECT_EQ(spring.GetSpringFreeLength(), 4.0f);  // changes only when the slider is released
    EXPECT_EQ(ShownTexts(), Names{"Stretched by 50%, so it pulls"});
    Release();
    EXPECT_EQ(spring.GetSpringFreeLength(), 3.0f);
    EXPECT_EQ(ShownTexts(), Names());
    EXPECT_EQ(TakeSounds(), Names{"ui_build_spring_slider_drag_lp"});
    ASSERT_EQ(BridgeUndo::m_Stack.size(), 1u);
    // The step stores by how much the value has changed, from 0.5 to 0.75.
    EXPECT_EQ(BridgeUndo::m_Stack[0][0].m_Translation.x, 0.25f);

    // Released at the value that it had before, the slider adds no undo step.
    Drag({1.0f, 0.0f}, {9.0f, 1.0f});
    EXPECT_EQ(spring.m_Slider->GetNormalizedValue(), 1.0f);
    MoveTo(OnScreen(1.05f, 0.0f));
    Release();
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);

    Drag({-1.0f, 2.0f}, {2.0f, 2.5f});
    EXPECT_NEAR(piston.m_Slider->GetNormalizedValue(), 0.75f, 1e-3f);
    EXPECT_EQ(ShownTexts(), Names{"Length: +25%"});
    const engine::Transform& bar = piston.m_ExtenderLimits->GetTransform();
    EXPECT_NEAR(bar.Scale().x, 2.0f, 1e-5f);  // while dragging, the bar shows how far the piston could extend
    Release();
    EXPECT_NEAR(bar.Scale().x, 1.0f, 1e-2f);
    EXPECT_NEAR(bar.Position().x, 1.5f, 1e-2f);
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 2u);

    // With the controller open, sliders can't be moved.
    OpenController();
    Drag({2.0f, 2.0f}, {-1.0f, 2.0f});
    EXPECT_NEAR(piston.m_Slider->GetNormalizedValue(), 0.75f, 1e-3f);
    EXPECT_FALSE(piston.m_ToolTip->Object().IsActive());
}

// The edges cross, and the piston's handle covers part of the spring's.
TEST_F(BridgeEditingTest, APressTakesOnlyTheNearestOfTheSlidersThatItHits) {
    BridgeSpring& spring = *Edge(Joint(-2.0f, 0.0f), Joint(2.0f, 0.0f), SPRING).m_SpringCoilVisualization;
    Edge(Joint(0.1f, -2.0f), Joint(0.1f, 2.0f), HYDRAULICS);
    const Piston& piston = *Pistons::m_Pistons[0];
    RunFrames();
    Drag({0.02f, 0.0f}, {1.02f, 1.0f});
    Release();
    EXPECT_EQ(spring.m_Slider->GetNormalizedValue(), 0.75f);
    EXPECT_EQ(piston.m_Slider->GetNormalizedValue(), 0.0f);
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);
    BridgeUndo::Undo();
    Drag({0.08f, 0.0f}, {1.08f, 1.0f});
    Release();
    EXPECT_EQ(spring.m_Slider->GetNormalizedValue(), 0.5f);
    EXPECT_NEAR(piston.m_Slider->GetNormalizedValue(), 0.25f, 1e-3f);
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);
}

TEST_F(BridgeEditingTest, TheGridHoldsWhatIsPlacedWhileItShows) {
    const engine::Vector3 place(0.125f, 0.38f, 7.0f);
    EXPECT_EQ(GameUI::SnapPosToGrid(place), place);
    GameUI::m_Grid = &engine::SceneObject::Make("Grid");
    EXPECT_EQ(GameUI::SnapPosToGrid(place), engine::Vector3(0.0f, 0.5f, 7.0f));
}

// Four edges stand upright at x = -3, 0, 1 and 3. The eraser moves across them from left to right.
TEST_F(BridgeEditingTest, ErasingFollowsThePointer) {
    BridgeJoint& anchor = Anchor(-3.0f, -1.0f);
    for (const float x : {-3.0f, 0.0f, 1.0f, 3.0f}) Edge(x < 0.0f ? anchor : Joint(x, -1.0f), Joint(x, 1.0f));
    const auto left = [] { return BridgeEdges::GetNumActiveEdges(); };
    Bridge::InitPreviousErasePos(OnScreen(-0.5f, 0.0f));
    Bridge::Erase(OnScreen(1.5f, 0.0f));
    EXPECT_EQ(left(), 2);
    // the two joints at the lower and upper end of each erased edge have gone too
    EXPECT_EQ(BridgeJoints::GetNumActiveNonAnchorJoints(), 3);
    Bridge::Erase(OnScreen(2.5f, 0.0f));
    EXPECT_EQ(TakeSounds(), Names{"ui_pop"});
    // A press that doesn't move erases the edge under it.
    Bridge::InitPreviousErasePos(OnScreen(-3.0f, 0.0f));
    Bridge::Erase(OnScreen(-3.0f, 0.0f));
    EXPECT_EQ(left(), 1);
    EXPECT_TRUE(anchor.IsActive());
    // three edges and the five joints that only they used
    EXPECT_EQ(BridgeActions::m_RecordingQueue->size(), 8u);
}

TEST_F(BridgeEditingTest, ClicksSelect) {
    BridgeJoint& joint = Joint(0.0f, 0.0f);
    BridgeEdge& edge = Edge(joint, Joint(2.0f, 0.0f));
    BridgeEdge& other = Edge(joint, Joint(-2.0f, 0.0f));
    const auto click = [](float x) {
        MoveTo(OnScreen(x, 0.0f));
        RunFrames();
        Bridge::ProcessSelectAction();
    };
    click(0.0f);
    EXPECT_TRUE(joint.m_Selected);
    EXPECT_TRUE(BridgeSelectionSet::ContainsEdge(&edge));
    EXPECT_EQ(TakeSounds(), Names{"ui_build_select"});
    RunFrames();
    EXPECT_TRUE(edge.IsSelected());
    EXPECT_TRUE(joint.m_InSelectionSetFX->IsActive());
    click(1.0f);
    EXPECT_FALSE(BridgeSelectionSet::ContainsEdge(&edge));
    click(0.0f);
    EXPECT_FALSE(joint.m_Selected);
    EXPECT_TRUE(BridgeSelectionSet::ContainsEdge(&other));
    joint.Destroy();
    EndFrame();
    EXPECT_TRUE(BridgeSelectionSet::m_Joints.empty());
}

// A new joint at the pointer would be at (0, 0). Wood connects it to joints between 0.4 and 2 metres away.
TEST_F(BridgeEditingTest, JointsInReachOfTheMaterialLightUp) {
    BridgeJointPlacement::m_SelectedJoint = &Joint(-1.0f, 0.0f);
    const struct {
        const BridgeJoint& joint;
        engine::Color color;
    } cases[] = {{Joint(0.3f, 0.0f), GameUI::JointColor()},  // closer than the diameter of a joint
                 {Joint(1.0f, 0.0f), GameUI::JointHightlightColor()},
                 {Joint(3.0f, 0.0f), GameUI::JointColor()}};
    const BridgeJoint& anchor = Anchor(0.0f, 1.0f);
    MoveTo(OnScreen(0.0f, 0.0f));
    RunFrames();
    for (const auto& [joint, color] : cases) EXPECT_EQ(joint.m_IconFillLeft->m_Color, color);
    EXPECT_EQ(anchor.m_StaticIconFillLeft->m_Color, GameUI::StaticJointHightlightColor());
    BridgeJointPlacement::CancelSelection();
    RunFrames();
    EXPECT_EQ(anchor.m_StaticIconFillLeft->m_Color, GameUI::StaticJointColor());
}

TEST_F(BridgeEditingTest, SelectorsOfSplitJointsTakeTheClick) {
    BridgeJoint& joint = Joint(0.0f, 0.0f);
    BridgeEdge& edge = Edge(joint, Joint(2.0f, 0.0f));
    joint.Split();
    RunFrames();
    ASSERT_TRUE(edge.m_JointSelectorA);
    ASSERT_FALSE(edge.m_JointSelectorB);
    const engine::Vector3 place = edge.m_JointSelectorA->GetTransform().Position();
    MoveTo(OnScreen(place.x, place.y));
    RunFrames(2);
    EXPECT_EQ(edge.m_HighlightTopSpriteRenderer->m_Color, GameUI::EdgeJointSelectorHoverColor());
    Bridge::ProcessSelectAction();
    EXPECT_EQ(edge.m_JointAPart, SplitJointPart::A);
    EXPECT_TRUE(BridgeSelectionSet::m_Edges.empty());

    // During a tutorial, selectors are hidden and joints are easier to hit.
    static CampaignLevel tutorial;
    CampaignTutorial::m_LevelId = tutorial.m_Id = "tutorial";
    Campaign::m_CurrentLevel = &tutorial;
    Edge(joint, Joint(-2.0f, 0.0f));
    RunFrames();
    EXPECT_FALSE(BridgeEdges::m_Edges[1]->m_JointSelectorA);
    EXPECT_EQ(joint.m_HotspotCollider->m_Radius, 0.75f);
}

TEST_F(BridgeEditingTest, TheLevelEditorOutlinesAnchors) {
    BridgeJoint& anchor = Anchor(1.0f, 2.0f);
    BridgeJoint& joint = Joint(0.0f, 0.0f);
    GameStateManager::BashState(GameState::SANDBOX);
    BridgeJoints::UpdateOutlines();
    EXPECT_EQ(SandboxItems::m_Items, std::vector<SandboxItem*>{anchor.m_SandboxItem});
    EXPECT_FALSE(anchor.m_FX->IsActive());
    EXPECT_TRUE(joint.m_FX->IsActive());
    ASSERT_EQ(anchor.m_SandboxItem->m_Outlines.size(), 1u);
    const engine::Line& outline = *anchor.m_SandboxItem->m_Outlines[0];
    EXPECT_TRUE(outline.IsEnabled());
    GameStateManager::BashState(GameState::BUILD);
    BridgeJoints::UpdateOutlines();
    EXPECT_TRUE(anchor.m_FX->IsActive());
    EXPECT_FALSE(outline.IsEnabled());

    anchor.RevertAnchor();
    EXPECT_TRUE(SandboxItems::m_Items.empty());
    EXPECT_TRUE(anchor.m_Icon->IsActive());
    EXPECT_FALSE(anchor.m_StaticIcon->IsActive());
}

// `two` and `three` are named after the number of parts into which they split. `whole` isn't split.
TEST_F(BridgeEditingTest, TheControllerShowsWhatAPhaseDoes) {
    BridgeJoint& two = Joint(-2.0f, 0.0f);
    BridgeJoint& three = Anchor(2.0f, 0.0f);
    BridgeJoint& whole = Joint(0.0f, 0.0f);
    BridgeEdge& piston = Edge(two, whole, HYDRAULICS);
    Edge(whole, three).m_JointBPart = SplitJointPart::C;
    two.Split();
    three.Split();
    RunFrames();
    EXPECT_TRUE(two.m_Split2->IsActive());
    EXPECT_TRUE(two.m_Icon->IsActive());
    EXPECT_TRUE(three.m_Split3->IsActive());
    EXPECT_FALSE(three.m_Split2->IsActive());
    EXPECT_FALSE(three.m_StaticIcon->IsActive());

    HydraulicsPhase& phase = OpenController();
    HydraulicsController::AddAllSplitJointsToPhase(&phase);
    HydraulicsController::SetSplitJointStateForPhase(&phase, &three, SplitJointState::B_SPLIT_ONLY);
    RunFrames();
    // Parts that will separate in this phase are drawn a little apart, here 4 or 8 cm from the middle.
    const auto place = [](const auto& part) { return part->transform.LocalPosition(); };
    EXPECT_EQ(place(two.m_IconLeft), engine::Vector3(-0.04f, 0.0f));
    EXPECT_EQ(place(two.m_IconRight), engine::Vector3(0.04f, 0.0f));
    EXPECT_TRUE(two.m_IconLeftDivider->IsEnabled());
    EXPECT_FALSE(two.m_Split2->IsActive());
    EXPECT_EQ(three.m_Split3_B->GetTransform().LocalPosition(), engine::Vector3(-0.08f, 0.08f));
    EXPECT_EQ(three.m_Split3_A->GetTransform().LocalPosition(), engine::Vector3());
    EXPECT_EQ(two.m_InSelectionSetSpriteRenderer->m_Color, GameUI::YellowHighlight());
    EXPECT_EQ(piston.m_HighlightTopSpriteRenderer->m_Color, GameUI::EdgeJointSelectorHoverColor());
    EXPECT_EQ(whole.m_HotspotCollider->m_Radius, 0.01f);  // can't be hit, because the joint isn't split
    Bridge::RefreshZoomDependentVisibility();
    EXPECT_TRUE(three.m_Split3_A_Lock->IsActiveAndEnabled());
    EXPECT_FALSE(three.m_Split3_A_Number->IsEnabled());

    HydraulicsController::ToggleSplitJoint(&phase, &two);
    HydraulicsController::AddAllPistonsToPhase(&phase);
    RunFrames();
    EXPECT_EQ(place(two.m_IconLeft), engine::Vector3());
    EXPECT_TRUE(two.m_CapMeshSingle->IsActive());
    EXPECT_TRUE(two.m_CapMeshDouble->IsActive());
    EXPECT_EQ(piston.m_HighlightTopSpriteRenderer->m_Color, GameUI::YellowHighlight());
}

}  // namespace
