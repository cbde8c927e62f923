/*
 * Plays pointer, key and touch input against a small bridge and checks what it does to the
 * selection, the undo steps and the active tool. Each test starts from the fixture's two edges
 * with the selection tool on and switches tools itself. Hold leaves the button down, so the lines
 * up to Release look at a drag that is still going on.
 */
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/selection/GroupSelect.h"
#include "engine/scene/SceneObject.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "ui/GameUI.h"
#include "ui/menus/pause/Panel_PauseMenu.h"

using namespace engine::Driver;
using Set = BridgeSelectionSet;

namespace {

class Selection : public EmptyLevel {
  protected:
    void SetUp() override {
        EmptyLevel::SetUp();
        // The edges meet at (2, 0), so strokes below cross the first one at x = 1 and the second
        // at x = 3.
        first = &Edge({0.0f, 0.0f}, {2.0f, 0.0f});
        second = &Edge({2.0f, 0.0f}, {4.0f, 0.0f});
        GameToolMode::SelectModeActivate(true);
    }

    BridgeEdge *first = nullptr, *second = nullptr;
};

// With Alt, a rectangle also changes edges that were selected before: the first one is dropped.
TEST_F(Selection, TapsAndRectanglesSelect) {
    // This rectangle covers y from 1 to 2, above both edges at y = 0, so it selects nothing.
    Drag({1.0f, 2.0f}, {3.0f, 1.0f});
    EXPECT_FALSE(WasSoundPlayed("ui_build_select"));
    ClickAt({1.0f, 0.0f});
    EXPECT_TRUE(WasSoundPlayed("ui_build_select"));
    EXPECT_TRUE(Set::ContainsEdge(first));
    EXPECT_NEAR(Set::GetCost(), 200.0f, 0.01f);

    engine::Input::ReportKey(engine::KeyCode::LeftAlt, true);
    Hold({3.0f, -1.0f}, {1.0f, 1.0f});
    // The rectangle ends at (3, 1), so a box from (2.9, 0.9) reaches into it and one from (3.1,
    // 0.9) just misses.
    EXPECT_TRUE(GroupSelect::OverlapsSelectionRect(engine::Box::FromCorners({2.9f, 0.9f}, {5.0f, 5.0f})));
    EXPECT_FALSE(GroupSelect::OverlapsSelectionRect(engine::Box::FromCorners({3.1f, 0.9f}, {5.0f, 5.0f})));
    Release();
    EXPECT_TRUE(Set::ContainsJoint(JointAt({2.0f, 0.0f})));
    EXPECT_TRUE(Set::ContainsEdge(second));
    EXPECT_FALSE(Set::ContainsEdge(first));
    EXPECT_FALSE(GroupSelect::IsActive());
}

// The rectangle contains both edges and all their joints. The anchor (0, 0) stays.
TEST_F(Selection, DeletingSparesAnchorsAndTakesOrphansAlong) {
    Drag({-1.0f, 1.0f}, {3.0f, -1.0f});
    Key('d');
    // The rectangle ends at x = 3, so the joint at (4, 0) lies outside it and goes because no edge
    // is left on it.
    EXPECT_EQ(LastStep(), (Actions{DELETE_EDGE, DELETE_EDGE, DELETE_JOINT, DELETE_JOINT}));
    EXPECT_TRUE(JointAt({0.0f, 0.0f}));
    EXPECT_TRUE(Set::IsEmpty());
    EXPECT_EQ(NumJoints(), 0);
}

TEST_F(Selection, AnEdgeThatGoesWithItsJointComesBackWithIt) {
    ClickAt({2.0f, 0.0f});
    ClickAt({3.0f, 0.0f});
    // The second edge isn't selected, so it can only go along with the joint, and undo has to
    // restore it too.
    ASSERT_FALSE(Set::ContainsEdge(second));
    Key('d');
    RunAndReturn();
    Key('z');
    EXPECT_EQ(NumEdges(), 2);
}

TEST_F(Selection, OneEscapeDoesOneThing) {
    const engine::SceneObject& menu = GameUI::m_Instance->m_PauseMenu->Object();
    ClickAt({1.0f, 0.0f});
    PressKey(engine::KeyCode::Escape);
    EXPECT_TRUE(Set::IsEmpty());
    EXPECT_FALSE(menu.IsActive());
    PressKey(engine::KeyCode::Escape);
    EXPECT_TRUE(menu.IsActive());
}

TEST_F(Selection, AChangeOfToolsDropsWhatTheOldOneHeld) {
    ClickAt({1.0f, 0.0f});
    // This switch keeps the selection, so there is still something to copy in build mode.
    GameToolMode::SetModeWithoutSelectionCancel(GameToolModeType::BUILD);
    EXPECT_FALSE(Set::IsEmpty());
    Key('c');
    EXPECT_TRUE(ClipboardManager::ReadyToPaste());
    GameToolMode::EraseModeActivate(true);
    EXPECT_FALSE(ClipboardManager::ReadyToPaste());

    Hold({1.0f, 1.0f}, {1.0f, -1.0f});
    EXPECT_TRUE(BridgeActions::IsRecording());
    GameToolMode::SelectModeActivate(true);
    // Changing the tool in mid-stroke closes the recording, so the step is complete before the
    // button is released.
    EXPECT_EQ(LastStep(), Actions{DELETE_EDGE});
    Release();

    GameToolMode::MoveModeActivate(true);
    // A right click of the move tool. The selection tool must not wait for its end.
    ClickAt({4.0f, 0.0f}, 1);
    GameToolMode::SelectModeActivate(true);
    Drag({3.0f, 1.0f}, {5.0f, -1.0f});
    EXPECT_TRUE(Set::ContainsEdge(second))
        << "the old tool's click should not swallow the first drag of the new one";
}

TEST_F(Selection, TheEraserNeedsExactlyOneFinger) {
    GameToolMode::EraseModeActivate(true);
    PointAt({1.0f, 0.0f});
    Touch(0, {1.0f, 1.0f}, true);
    Touch(1, {6.0f, 1.0f}, true);
    // Both fingers move across an edge in the same frame.
    engine::Input::ReportTouch(1, OnScreen({6.0f, -1.0f}), true);
    Touch(0, {1.0f, -1.0f}, true);
    // Finger 0 is now alone for a moment, already past the edge. That must not erase it either.
    Touch(1, {6.0f, -1.0f}, false);
    Touch(0, {1.0f, -1.0f}, false);
    RunFrames();
    EXPECT_EQ(NumEdges(), 2);

    // The stroke goes down through (1, 0), along below the edges and up through (3, 0), so it
    // erases both.
    for (const Vector2 point : {Vector2(1.0f, 1.0f), {1.0f, -1.0f}, {3.0f, -1.0f}, {3.0f, 1.0f}})
        Touch(0, point, true);
    EXPECT_EQ(NumEdges(), 0);
    Touch(0, {3.0f, 1.0f}, false);
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);  // the whole stroke is one undo step
    Hold({1.0f, 1.0f}, {1.0f, 2.0f});
    EXPECT_FALSE(BridgeUndo::CanUndo());  // not while a stroke is still erasing
}

TEST_F(Selection, AStrokeOfTheEraserThatIsCutShortCanBeUndone) {
    GameToolMode::EraseModeActivate(true);
    Hold({1.0f, 1.0f}, {1.0f, -1.0f});
    Key('2');
    Release();
    EXPECT_EQ(GameToolMode::GetMode(), GameToolModeType::BUILD);
    EXPECT_EQ(NumEdges(), 1);
    Key('z');
    EXPECT_EQ(NumEdges(), 2);

    GameToolMode::EraseModeActivate(true);
    Hold({1.0f, 1.0f}, {1.0f, -1.0f});
    BridgeActions::StartRecording();  // filling an arc with a key does this too
    Release();
    Key('z');
    EXPECT_EQ(NumEdges(), 2);

    Hold({1.0f, 1.0f}, {1.0f, -1.0f});
    PressKey(engine::KeyCode::Escape);
    EXPECT_EQ(LastStep(), Actions{DELETE_EDGE});
    PressKey(engine::KeyCode::Escape);
    for (const Vector2 point : {Vector2(3.0f, -1.0f), {3.0f, 1.0f}}) PointAt(point);
    EXPECT_EQ(NumEdges(), 1) << "the stroke should have ended with Escape";
    Release();
    // A new press erases again, so Escape ended only the stroke and left the eraser on.
    Drag({3.0f, 1.0f}, {3.0f, -1.0f});
    EXPECT_EQ(NumEdges(), 0);
}

}  // namespace
