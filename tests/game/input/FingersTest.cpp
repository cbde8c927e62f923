#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/platform/Input.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Transform.h"
#include "game/build/GameToolMode.h"
#include "level/SandboxItem.h"
#include "level/editor/SandboxUndo.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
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
    PinchFrom({0.0f, 5.0f});
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 0);
    Drag({0.0f, 5.0f}, {2.0f, 5.0f});
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 1);

    GameToolMode::SetMode(GameToolModeType::SELECT);
    PinchFrom({1.0f, 5.0f});
    EXPECT_TRUE(BridgeSelectionSet::IsEmpty());
    Touch(1, {1.0f, 5.0f});
    Touch(1, {1.0f, 5.0f}, false);
    EXPECT_FALSE(BridgeSelectionSet::IsEmpty());

    GoTo(GameState::SANDBOX);
    const Transform& car = Vehicles::m_Vehicles[0]->GetTransform();
    const Vector3 place = car.Position();
    PinchFrom(place.XY() + Vector2(0.0f, 0.5f));
    EXPECT_EQ(car.Position(), place);
}

}  // namespace
