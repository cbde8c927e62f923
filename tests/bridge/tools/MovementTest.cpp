#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/tools/movement/BridgeJointMovement.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"
#include "ui/menus/pause/Panel_PauseMenu.h"

using namespace engine::Driver;

namespace {

// One edge of wood from the anchor (0, 0) to `joint` at (1, 0). Wood is at most 2 metres long.
class Movement : public EmptyLevel {
  protected:
    void SetUp() override {
        EmptyLevel::SetUp();
        joint = Edge({0.0f, 0.0f}, {1.0f, 0.0f}).m_JointB;
        GameToolMode::SetMode(GameToolModeType::MOVE);
    }
    Vector2 Position() const { return joint->Position().XY(); }

    BridgeJoint* joint = nullptr;
};

TEST_F(Movement, AJointFollowsAsFarAsItsEdgesReach) {
    Drag({0.0f, 0.0f}, {0.0f, 0.0f});
    ClickAt({1.0f, 0.0f});
    EXPECT_TRUE(BridgeUndo::m_Stack.empty());

    Drag({1.0f, 0.0f}, {5.0f, 0.0f});
    // Joints move in steps of 1 cm, and so stop up to 1 cm before the limit.
    EXPECT_NEAR(Position().x, 1.995f, 0.0051f);
    EXPECT_TRUE(Shows("Wood: 2 m at most"));
    Key('z');
    ShowGrid();
    Drag({1.0f, 0.0f}, {5.0f, 0.0f});
    EXPECT_EQ(Position(), Vector2(2.0f, 0.0f));
    EXPECT_EQ(LastStep(), Actions{TRANSLATE_JOINT});
    EXPECT_EQ(BridgeUndo::m_Stack.back()[0].m_Translation, engine::Vector3(1.0f, 0.0f));
}

TEST_F(Movement, ArcsShowWhereItMayGo) {
    Edge({1.0f, 0.0f}, {2.0f, 0.0f});
    Edge({1.0f, 0.0f}, {1.0f, 3.0f}, ROPE);
    Hold({1.0f, 0.0f}, {1.0f, -4.0f});
    // Two edges of 2 metres allow the area where the circles around (0, 0) and (2, 0) overlap. Its lowest
    // point is below (1, 0), by the square root of 3.
    ASSERT_EQ(BridgeJointMovement::m_Arcs.size(), 2u);
    for (const engine::Line* arc : BridgeJointMovement::m_Arcs)
        for (const engine::Vector3 end : {arc->m_Points.front(), arc->m_Points.back()})
            EXPECT_NEAR(end.x, 1.0f, 0.06f);
    EXPECT_NEAR(Position().y, -1.727f, 0.006f);
    Release();
    EXPECT_FALSE(BridgeJointMovement::m_Arcs[0]->IsActiveAndEnabled());
}

TEST_F(Movement, ItStopsBeforeWhatIsInTheWayAndJumpsOverIt) {
    Edge({1.0f, 0.7f}, {3.0f, 0.7f});
    Hold({1.0f, 0.0f}, {1.0f, 0.8f});
    // Joints are 0.4 metres wide, so the moved one stops 0.4 below the joint at (1, 0.7).
    EXPECT_NEAR(Position().y, 0.295f, 0.006f);
    EXPECT_TRUE(Shows("Too close to another joint"));
    EXPECT_EQ(TakeLogged("a material that isn't loaded"), 0);  // the reason is about no edge
    PointAt({1.0f, 1.5f});
    EXPECT_NEAR(Position().y, 1.495f, 0.006f);
}

TEST_F(Movement, ItStopsWhereTheMoneyEnds) {
    // Twice the budget may be spent: $150, which pay 1.5 metres of wood.
    Budget::m_CashBudget = 75;
    Drag({1.0f, 0.0f}, {5.0f, 0.0f});
    EXPECT_NEAR(Position().x, 1.5f, 0.0051f);
    EXPECT_TRUE(Shows("Nobody pays more than twice the budget"));
    EXPECT_TRUE(Budget::CanAffordToBuild());
}

TEST_F(Movement, TheReasonIsSeenBesideASliderToo) {
    Edge({1.0f, 0.0f}, {1.0f, 2.0f}, HYDRAULICS);
    const ToolTip& setting = *Pistons::m_Pistons[0]->m_ToolTip;
    Hold({1.0f, 0.0f}, {1.5f, 0.5f});
    EXPECT_TRUE(setting.IsActiveAndEnabled());
    PointAt({5.0f, 0.0f});
    EXPECT_FALSE(setting.IsActiveAndEnabled());
    EXPECT_TRUE(Shows("Wood: 2 m at most"));
}

// Neither a click nor a slight slip of the finger moves a joint, also if it isn't on the grid.
TEST_F(Movement, OnlyADragMoves) {
    Drag({1.0f, 0.0f}, {1.1f, 0.1f});
    const Vector2 position = Position();
    ShowGrid();
    ClickAt(position);
    EXPECT_EQ(Position(), position);
    for (const bool down : {true, false}) Touch(1, position + Vector2(0.02f, 0.0f), down);
    EXPECT_EQ(Position(), position);
    Drag(position, {1.5f, 0.5f});
    EXPECT_EQ(Position(), Vector2(1.5f, 0.5f));
}

// On a wide level (a large camera size) a square of the grid is smaller than the distance by which a finger
// slips during a tap.
TEST_F(Movement, ItMovesByOneSquareOfTheGridOrSaysWhyNot) {
    ShowGrid();
    for (const bool isFinger : {false, true}) {
        UseFinger(isFinger);
        for (const float size : {3.0f, 14.0f, 20.0f}) {
            LookAt({3.0f, 0.0f}, size);
            ClickAt({1.0f, 0.0f});
            Hold({1.0f, 0.0f}, {1.0f, 0.0f});
            // After 0.3 seconds a press is no longer a tap, and small movements count.
            RunSeconds(0.4);
            PointAt({1.0f, 0.25f});
            EXPECT_EQ(Position(), Vector2(1.0f, 0.25f)) << size;
            PointAt({1.0f, 0.0f});
            Release();
        }
    }
    Drag({1.0f, 0.0f}, {2.0f, 0.0f});
    RunSeconds(1.5);
    Hold({2.0f, 0.0f}, {2.0f, 0.0f});
    RunSeconds(0.4);
    EXPECT_FALSE(Shows("Wood: 2 m at most"));
    PointAt({2.25f, 0.0f});
    EXPECT_EQ(Position(), Vector2(2.0f, 0.0f));
    EXPECT_TRUE(Shows("Wood: 2 m at most"));
}

// The drag is interrupted by another tool, a key, a window or the start of a run.
TEST_F(Movement, ADragThatIsCutShortIsOneStep) {
    ShowGrid();
    void (*const interruptions[])() = {
        [] { GameToolMode::MoveModeActivate(false); },
        [] { PressKey(engine::KeyCode::Escape); },
        [] { GameUI::m_Instance->m_PauseMenu->Object().SetActive(true); },
        [] { RunAndReturn(); },
    };
    for (const auto interrupt : interruptions) {
        GameToolMode::SetMode(GameToolModeType::MOVE);
        Hold({1.0f, 0.0f}, {0.0f, 1.0f});
        interrupt();
        RunFrames();
        EXPECT_FALSE(BridgeJointMovement::m_SelectedJoint);
        GameUI::m_Instance->m_PauseMenu->Object().SetActive(false);
        PointAt({2.0f, 2.0f});
        Release();
        EXPECT_TRUE(JointAt({0.0f, 1.0f}));
        ASSERT_EQ(BridgeUndo::m_Stack.size(), 1u);
        RunAndReturn();
        Key('z');
        EXPECT_TRUE(JointAt({1.0f, 0.0f}));
    }
}

}  // namespace
