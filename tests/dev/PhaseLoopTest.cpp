/*
 * Loads the drawbridge scene and follows it through two rounds of opening and closing, by the
 * height of its middle node and the number of edges in the world. The waiting loops give up at 60
 * s of simulated time, so a bridge that gets stuck fails the test at its end and doesn't hang it.
 */
#include "dev/PhaseLoop.h"

#include <gtest/gtest.h>

#include "engine/Driver.h"
#include "engine/Log.h"
#include "engine/Scene.h"
#include "physics/Node.h"
#include "physics/World.h"

using engine::Driver::RunSeconds;
using KeloPhysics::Node;

// Its two leaves meet in one joint, which splits and merges again.
TEST(PhaseLoop, TheDrawbridgeOpensAndCloses) {
    ASSERT_TRUE(engine::Scene::Load("drawbridge"));
    EXPECT_TRUE(engine::TakeLog().empty());
    const Node& middle = *engine::Scene::FindObject("Drawbridge/Middle")->Get<Node>();
    const auto height = [&middle] { return middle.pos().y; };
    RunSeconds(1.5);
    const auto& world = *KeloPhysics::World::instance();
    const size_t closed = world.edgeHandles.size();
    for (int round = 0; round < 2; round++) {
        while (height() < 4.5f && world.timeElapsed < 60.0f) RunSeconds(0.1);
        // While the bridge is open there is one edge less, so the return to the old count marks
        // the merge.
        EXPECT_EQ(world.edgeHandles.size(), closed - 1);
        while (world.edgeHandles.size() < closed && world.timeElapsed < 60.0f) RunSeconds(0.1);
        RunSeconds(1.0);
        EXPECT_NEAR(height(), 0.0f, 0.03f);
        const float resting = height();
        RunSeconds(0.5);
        EXPECT_NEAR(height(), resting, 0.005f);
    }
    EXPECT_LT(world.timeElapsed, 60.0f);
    engine::Scene::Clear();
}
