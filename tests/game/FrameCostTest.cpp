#include "engine/sound/Playlist.h"
#include "tests/AllocationCount.h"
#include "tests/game/Game.h"

namespace {

constexpr int Frames = 60;

class FrameCost : public Game {
  protected:
    void SetUp() override {
        Game::SetUp();
        OpenLevelWithBridge("MainMenuVolcano1");
        engine::Playlist::Stop();  // each note takes memory
    }
    static size_t AllocationsAtRest() {
        engine::Driver::RunFrames(Frames);
        const size_t before = AllocationCount();
        engine::Driver::RunFrames(Frames);
        return AllocationCount() - before;
    }
};

TEST_F(FrameCost, BuildingAllocatesNothingWhileNothingChanges) {
    PointAt({4.0f, 6.0f});
    EXPECT_EQ(AllocationsAtRest(), 0u) << "beside the bridge";
    PointAt({4.0f, 5.0f});
    EXPECT_EQ(AllocationsAtRest(), 0u) << "on a joint";
    EXPECT_EQ(engine::Driver::MoveOver("TopBar/SimButton"), "");
    EXPECT_EQ(AllocationsAtRest(), 0u) << "on a button";
}

// A handful for touching colliders; none for each widget, joint or edge.
TEST_F(FrameCost, ARunAllocatesLittle) {
    for (const GameState state : {GameState::SIM, GameState::MAIN_MENU}) {
        GoTo(state);
        EXPECT_LT(AllocationsAtRest() / Frames, 20u) << int(state);
    }
}

}  // namespace
