#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "engine/ui/Element.h"
#include "game/build/GameToolMode.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxSelectionSet.h"
#include "level/editor/SandboxUndo.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "ui/sandbox/events/Panel_EventEditor.h"
#include "view/Cameras.h"

using namespace engine;

namespace {

// Anchors stand at x 0 and 12, at height 5.
struct Fingers : Game {
    void SetUp() override {
        Boot();
        OpenLevel("FirstBridge");
    }
    static void Touch(int finger, Vector2 place, bool down = true) {
        Input::ReportTouch(finger, OnScreen(place), down);
        Driver::RunFrames();
    }
    // The second finger lands a little later, and the first one is lifted first.
    static void PinchFrom(Vector2 place) {
        const float before = Cameras::GetOrthographicSize();
        const Vector2 first = OnScreen(place), second = first + Vector2(150.0f, 80.0f);
        const auto touch = [](int finger, Vector2 pixels, bool down) {
            Input::ReportTouch(finger, pixels, down);
            Driver::RunFrames();
        };
        touch(1, first, true);
        touch(1, first + Vector2(4.0f, 0.0f), true);
        touch(2, second, true);
        touch(2, second + Vector2(60.0f, 60.0f), true);
        touch(1, first, false);
        touch(2, second, false);
        EXPECT_LT(Cameras::GetOrthographicSize(), before);
    }
};

TEST_F(Fingers, AStrokeMayBeQuickerThanTheFrames) {
    Input::ReportTouch(1, OnScreen({0.0f, 5.0f}), true);
    Input::ReportTouch(1, OnScreen({1.0f, 5.0f}), true);
    Input::ReportTouch(1, OnScreen({2.0f, 5.0f}), false);
    Driver::RunFrames(4);
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    EXPECT_EQ(BridgeEdges::m_Edges[0]->GetLength(), 2.0f);
}

TEST_F(Fingers, APinchNeitherDrawsNorSelectsNorMoves) {
    HydraulicsPhases::CreatePhase({}, "phase");
    Driver::RunFrames(60);  // a cleared timer stands at 0, and so did the clock a moment ago
    PinchFrom({0.0f, 5.0f});
    PinchFrom({0.0f, 5.0f});
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
    EXPECT_FALSE(BridgeJoints::GetJointAtPoint({0.0f, 5.0f})->m_IsSplit);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 1);

    GameToolMode::SetMode(GameToolModeType::MOVE);
    GameUI::m_Grid->SetActive(false);
    PinchFrom({2.0f, 5.0f});
    EXPECT_EQ(BridgeEdges::m_Edges[0]->m_JointB->Position(), Vector3(2.0f, 5.0f));
    GameUI::m_Grid->SetActive(true);

    GameToolMode::SetMode(GameToolModeType::SELECT);
    PinchFrom({1.0f, 5.0f});
    EXPECT_TRUE(BridgeSelectionSet::IsEmpty());
    Touch(1, {1.0f, 5.0f});
    Touch(1, {1.0f, 5.0f}, false);
    EXPECT_FALSE(BridgeSelectionSet::IsEmpty());

    BridgeSelectionSet::CopySelectionSet();
    const Transform& copy = ClipboardManager::m_ClipboardContainer->transform;
    const Vector3 placeOfCopy = copy.Position();
    PinchFrom({4.0f, 7.0f});
    EXPECT_EQ(copy.Position(), placeOfCopy);

    GoTo(GameState::SANDBOX);
    const Transform& car = Vehicles::m_Vehicles[0]->GetTransform();
    const Vector3 place = car.Position();
    PinchFrom(place.XY() + Vector2(0.0f, 0.5f));
    EXPECT_EQ(car.Position(), place);
    Hub().m_TopBar->OnSelectionMode();
    PinchFrom(place.XY() - Vector2(1.0f, 1.0f));
    EXPECT_TRUE(SandboxSelectionSet::IsEmpty());
}

TEST_F(Fingers, TwoAtRestZoomNothing) {
    GoTo(GameState::SANDBOX);
    const Panel_EventEditor& events = *Hub().m_EventEditor;
    const auto corners = events.m_StagesRectTransform->Corners();
    Input::ReportTouch(1, (corners[0] + corners[2]) * 0.5f, true);
    Input::ReportTouch(2, (corners[1] + corners[2]) * 0.5f, true);
    const float before = events.m_ZoomScale;
    Driver::RunFrames(5);
    EXPECT_EQ(events.m_ZoomScale, before);
}

}  // namespace
