#include <algorithm>
#include <map>

#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "dev/LevelViewer.h"
#include "engine/scene/Transform.h"
#include "game/build/GameStateBuild.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/glue/Edge.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "tests/game/Game.h"

using namespace engine;
using enum BridgeMaterialType;

namespace {

using BridgesInPlay = Game;

TEST_F(BridgesInPlay, APlayerBuildsRunsAndPassesALevel) {
    OpenLevel("FirstBridge");
    for (float x = 0.0f; x < 12.0f; x += 2.0f) Drag({x, 5.0f}, {x + 2.0f, 5.0f});
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 6);
    Driver::Strike(KeyCode::Space);
    ASSERT_EQ(FinishRun(), Outcome::Failed);
    Driver::Strike(KeyCode::Space);
    ASSERT_TRUE(
        RunUntil([] { return State() == GameState::BUILD && !GameStateBuild::m_CameraInTransition; }));

    Driver::Strike(DigitKey(2));
    for (float x = 0.0f; x < 12.0f; x += 2.0f) {
        Drag({x, 5.0f}, {x + 1.0f, 6.5f});
        Drag({x + 1.0f, 6.5f}, {x + 2.0f, 5.0f});
        if (x > 0.0f) Drag({x - 1.0f, 6.5f}, {x + 1.0f, 6.5f});
    }
    ASSERT_EQ(BridgeEdges::GetNumActiveEdges(), 23);
    ASSERT_EQ(Driver::Click("TopBar/SimButton"), "");
    Driver::RunFrames();
    EXPECT_EQ(FinishRun(), Outcome::Passed);
}

TEST_F(BridgesInPlay, AWeakOneBreaksAtItsMostStressedEdge) {
    OpenLevelWithBridge("MainMenuPineMountains2");
    StartRun();
    std::map<std::string, float> loads;  // in the last step before the break
    ASSERT_TRUE(RunUntil([&] {
        if (GameStateBuild::FirstBreakHasBeenSet()) return true;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            if (edge->m_PhysicsEdge->handle)
                loads[edge->m_Guid] = edge->m_PhysicsEdge->handle->stressNormalized();
        return false;
    }));
    const float highest =
        std::ranges::max_element(loads, {}, [](const auto& load) { return load.second; })->second;
    EXPECT_GT(highest, 0.9f);
    EXPECT_GT(loads[GameStateBuild::m_FirstBreakEdgeProxy->m_Guid], 0.98f * highest);
    const auto isFallen = [](const BridgeEdge* edge) {
        return edge->IsActive() && edge->m_IsDebris && edge->GetTransform().Position().y < 2.0f;
    };
    EXPECT_TRUE(RunUntil([&] { return std::ranges::any_of(BridgeEdges::m_Edges, isFallen); }, 2.0));
}

TEST_F(BridgesInPlay, OneOfRopeComesToRestAndSwingsUnderACar) {
    OpenLevelWithBridge("MainMenuZenGardens1");
    Vehicles::m_Vehicles.front()->m_TimeDelaySeconds = 11.0f;
    StartRun();
    const BridgeJoint& middle = *BridgeJoints::FindClosestJoint({8.0f, 5.0f});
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

// A deck of pieces of 2 metres under a car. Above it stand as many triangles, if they have a material; the
// deck can also hang from a cable over its middle, or stand on one.
std::shared_ptr<SandboxLayoutData> LevelWithDeck(int span, BridgeMaterialType truss, float cableHeight) {
    auto level = std::make_shared<SandboxLayoutData>(*LevelViewer::Find("MainMenuPineMountains1"));
    level->m_TerrainStretches.back().m_Pos.x = float(span);
    level->m_VehicleStopTriggers.front().m_Pos.x = span + 4.0f;
    level->m_Anchors.clear();
    level->m_Bridge.m_BridgeJoints.clear();
    level->m_Bridge.m_BridgeEdges.clear();
    const auto joint = [&](float x, float y, bool isAnchor) {
        const std::string guid = std::to_string(x) + "," + std::to_string(y);
        (isAnchor ? level->m_Anchors : level->m_Bridge.m_BridgeJoints)
            .push_back({{x, y}, isAnchor, false, guid});
        return guid;
    };
    const auto edge = [&](BridgeMaterialType material, const std::string& a, const std::string& b) {
        level->m_Bridge.m_BridgeEdges.push_back({material, a + b, a, b});
    };
    std::string left = joint(0.0f, 5.0f, true), lastTop;
    for (int x = 2; x <= span; x += 2) {
        const std::string right = joint(float(x), 5.0f, x == span);
        edge(ROAD, left, right);
        if (cableHeight != 0.0f && 2 * x == span)
            edge(CABLE, right, joint(float(x), 5.0f + cableHeight, true));
        if (truss != INVALID) {
            const std::string top = joint(x - 1.0f, truss == WOOD ? 6.5f : 7.0f, false);
            for (const std::string& other : {left, right, std::exchange(lastTop, top)})
                if (!other.empty()) edge(truss, other, top);
        }
        left = right;
    }
    return level;
}

TEST_F(BridgesInPlay, MaterialsCarryWhatTheirPriceSays) {
    const struct {
        const char* name;
        int span;
        BridgeMaterialType truss;
        float cableHeight;
        bool holds;
    } cases[] = {{"road 4", 4, INVALID, 0.0f, false},
                 {"road 4 hanging", 4, INVALID, 4.0f, true},
                 {"road 4 standing on a cable", 4, INVALID, -4.0f, false},
                 {"wood 10", 10, WOOD, 0.0f, true},
                 {"wood 18", 18, WOOD, 0.0f, false},
                 {"steel 10", 10, STEEL, 0.0f, true},
                 {"steel 20", 20, STEEL, 0.0f, true},
                 {"steel 32", 32, STEEL, 0.0f, false}};
    std::map<std::string, float> costs;
    for (const auto& [name, span, truss, cableHeight, holds] : cases) {
        LevelViewer::Open(name, LevelWithDeck(span, truss, cableHeight), true);
        costs[name] = Budget::CalculateBridgeCost();
        TryBridge(20.0);
        EXPECT_EQ(GameStateSim::m_LevelPassed && GameStateSim::m_NumBridgeBreaks == 0, holds) << name;
    }
    EXPECT_GT(costs["steel 20"], 2.5f * costs["wood 10"]);
    EXPECT_GT(costs["steel 10"], 1.5f * costs["wood 10"]);
}

}  // namespace
