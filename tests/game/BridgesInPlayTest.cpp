#include <algorithm>
#include <map>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/scene/Transform.h"
#include "game/build/GameStateBuild.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/glue/Edge.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"
#include "tests/physics/world/SimulationHash.h"

using namespace engine;

namespace {

using BridgesInPlay = Game;

TEST_F(BridgesInPlay, APlayerBuildsRunsAndPassesALevel) {
    // First only a road, which breaks. Then a wooden truss above it.
    OpenLevel("FirstBridge");
    for (float x = 0.0f; x < 12.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 6);
    Driver::PressKey(KeyCode::Space);
    ASSERT_EQ(FinishRun(), Outcome::Failed);
    Driver::PressKey(KeyCode::Space);
    ASSERT_TRUE(
        RunUntil([] { return State() == GameState::BUILD && !GameStateBuild::m_CameraInTransition; }));

    Driver::PressKey(DigitKey(2));
    for (float x = 0.0f; x < 12.0f; x += 2.0f) {
        Drag({x, 5.0f}, {x + 1.0f, 6.5f});
        Drag({x + 1.0f, 6.5f}, {x + 2.0f, 5.0f});
        if (x > 0.0f) Drag({x - 1.0f, 6.5f}, {x + 1.0f, 6.5f});
    }
    // 6 pieces of road, 12 sloping beams and 5 that connect their tips.
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 23);
    ASSERT_EQ(Driver::Click("TopBar/SimButton"), "");
    Driver::RunFrames();
    EXPECT_EQ(FinishRun(), Outcome::Passed);
}

TEST_F(BridgesInPlay, AWeakOneBreaksAtItsMostStressedEdge) {
    OpenLevelWithBridge("WeakBridge");
    const HashedRun hashed("WeakBridge");
    StartRun();
    std::map<std::string, float> loads;  // of each edge, in the last step before the break
    ASSERT_TRUE(RunUntil([&] {
        if (GameStateBuild::FirstBreakHasBeenSet()) return true;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            if (edge->m_PhysicsEdge->handle)
                loads[edge->m_Guid] = edge->m_PhysicsEdge->handle->stressNormalized();
        return false;
    }));
    // The edge that breaks first should be the most stressed one. 2% are left for what the last step has
    // added.
    const float highest =
        std::ranges::max_element(loads, {}, [](const auto& load) { return load.second; })->second;
    EXPECT_GT(highest, 0.9f);
    EXPECT_GT(loads[GameStateBuild::m_FirstBreakEdgeProxy->m_Guid], 0.98f * highest);
    const auto isFallen = [](const BridgeEdge* edge) {
        // The road lies at 5 metres, so debris below 2 has fallen.
        return edge->IsActive() && edge->m_IsDebris && edge->GetTransform().Position().y < 2.0f;
    };
    EXPECT_TRUE(RunUntil([&] { return std::ranges::any_of(BridgeEdges::m_Edges, isFallen); }, 2.0));
}

// The car starts after 11 seconds. Until then the bridge has 10 seconds to come to rest.
TEST_F(BridgesInPlay, OneOfRopeComesToRestAndSwingsUnderACar) {
    OpenLevelWithBridge("MainMenuZenGardens1");
    Vehicles::m_Vehicles.front()->m_TimeDelaySeconds = 11.0f;
    StartRun();
    const BridgeJoint& middle = *BridgeJoints::FindClosestJoint({8.0f, 5.0f});
    // Returns how far the middle of the bridge moves up and down in this time.
    const auto travel = [&](double seconds) {
        float low = middle.Position().y, high = low;
        RunUntil(
            [&] {
                low = std::min(low, middle.Position().y);
                high = std::max(high, middle.Position().y);
                return false;
            },
            seconds);
        return high - low;
    };
    Driver::RunSeconds(10.0);
    EXPECT_LT(travel(1.0), 0.01f);
    EXPECT_GT(travel(6.0), 0.1f);
}

}  // namespace
