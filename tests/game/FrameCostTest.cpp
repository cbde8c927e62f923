#include "tests/AllocationCount.h"
#include "tests/game/Game.h"

namespace {

using FrameCost = Game;

// A handful for the lists of cameras and of touching colliders; none for each widget, joint or edge.
TEST_F(FrameCost, BuildingAndRunningAllocateLittle) {
    constexpr int Frames = 60;
    OpenLevelWithBridge("MainMenuVolcano1");
    PointAt({4.0f, 6.0f});
    for (const GameState state : {GameState::BUILD, GameState::SIM, GameState::MAIN_MENU}) {
        GoTo(state);
        engine::Driver::RunFrames(Frames);
        const size_t before = AllocationCount();
        engine::Driver::RunFrames(Frames);
        EXPECT_LT((AllocationCount() - before) / Frames, 20u) << int(state);
    }
}

}  // namespace
