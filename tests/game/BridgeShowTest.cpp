/*
 * Plays the scene "start" and judges from outside whether the car gets across each bridge that
 * BridgeShow puts up. The fixture loads the scene, and Watch then advances the time in small steps
 * through one whole run. The first test follows the show's own acts in order. The second reduces
 * the show to one act and exchanges its bridge before each run, which compares the strength and
 * price of the materials. A line in the log fails a test, too.
 */
#include "game/BridgeShow.h"

#include <gtest/gtest.h>

#include <map>

#include "bridge/Bridge.h"
#include "bridge/BridgeMaterials.h"
#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "engine/core/Log.h"
#include "engine/platform/Driver.h"
#include "engine/scene/Scene.h"
#include "physics/bodies/Rigidbody.h"
#include "physics/joints/Vehicle.h"
#include "records/bridge/BridgeSaveData.h"
#include "sim/vehicles/Vehicles.h"

using engine::Driver::RunSeconds;
using enum BridgeMaterialType;

namespace {

// Height of the deck in the test bridges, and the height above which a car counts as still on the
// road.
constexpr float Ground = 5.0f;

struct BridgeShowTest : testing::Test {
    BridgeShow* show = nullptr;

    // This happens in the constructor rather than in SetUp because the constructor of
    // MaterialsInTheShow already uses the show.
    BridgeShowTest() {
        EXPECT_TRUE(engine::Scene::Load("start"));
        show = engine::Scene::Find<BridgeShow>();
    }
    ~BridgeShowTest() override { EXPECT_TRUE(engine::TakeLog().empty()); }

    struct Result {
        bool arrives = false;
        float cost = 0.0f;
    };
    // From here until the next run is over.
    Result Watch() {
        while (!Bridge::IsSimulating()) RunSeconds(0.1);
        // Also checks the bridges that are built by hand below, whose lengths no editor has
        // limited.
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            EXPECT_TRUE(edge->IsValidLength()) << edge->m_Guid;
        // Read at the start of the run, since edges may be broken by its end.
        Result result{.cost = Budget::CalculateBridgeCost()};
        while (Bridge::IsSimulating()) {
            const KeloPhysics::Vehicle* car = Vehicles::m_Vehicles.front();
            if (car && !car->chassis().empty()) {
                const Kelo::Math::Vec2 place = car->chassis().front()->motion().com;
                // The gap is centred on x = 0, so a gap of 8 metres ends at 4.
                const float end = show->m_Acts[show->CurrentAct()].m_Gap / 2.0f;
                // Overwritten in each step, so the last one decides: a car that reaches the far
                // side and then falls hasn't arrived.
                result.arrives = place.x > end && place.y > Ground;
            }
            RunSeconds(0.1);
        }
        return result;
    }
};

TEST_F(BridgeShowTest, EveryBridgeButTheWeakOneCarriesTheCar) {
    const size_t count = show->m_Acts.size();
    for (size_t act = 0; act < count; act++) {
        SCOPED_TRACE(act);
        EXPECT_EQ(show->CurrentAct(), act);
        // The weak bridge is the last act, the only one for which act + 1 equals the count.
        EXPECT_EQ(Watch().arrives, act + 1 < count);
        // Gives the show time to move on, as the next pass expects the next act to be current.
        RunSeconds(1.0);
    }
}

// A deck of pieces of 2 metres. Above it stand as many triangles of the truss' material, if it has one; the
// deck can also hang from a cable over its middle, or stand on one.
struct TestBridge {
    BridgeSaveData data;
    float span;

    // The span must be a multiple of 2, or the deck ends short of the far side. A span of 4 gives
    // two pieces, with joints at -2, 0 and 2, of which the outer two are anchors. A truss adds a
    // tip over the middle of each piece, here at -1 and 1, and connects neighbouring tips.
    TestBridge(float span, BridgeMaterialType truss = INVALID) : span(span) {
        const int pieces = static_cast<int>(span / 2.0f);
        for (int i = 0; i <= pieces; i++)
            Joint("deck" + std::to_string(i), -span / 2.0f + 2.0f * i, Ground, i == 0 || i == pieces);
        for (int i = 0; i < pieces; i++) {
            const std::string left = "deck" + std::to_string(i), right = "deck" + std::to_string(i + 1);
            Edge(ROAD, left, right);
            if (truss == INVALID) continue;
            const std::string top = "top" + std::to_string(i);
            Joint(top, -span / 2.0f + 2.0f * i + 1.0f, Ground + (truss == WOOD ? 1.5f : 2.0f), false);
            Edge(truss, left, top);
            Edge(truss, top, right);
            if (i > 0) Edge(truss, "top" + std::to_string(i - 1), top);
        }
    }
    void Joint(const std::string& guid, float x, float y, bool isAnchor) {
        data.m_BridgeJoints.push_back({{x, y}, isAnchor, false, guid});
    }
    void Edge(BridgeMaterialType material, const std::string& a, const std::string& b) {
        // The joined names serve as the edge's id, so the same pair must not be connected twice in
        // the same order.
        data.m_BridgeEdges.push_back({material, a + b, a, b});
    }
    // Finds the middle by the number of joints, which works for a bare road with an even number of
    // pieces. A span of 8 has 5 deck joints and, with the support, 6 in all; 6 / 2 - 1 is deck2,
    // at x = 0. A negative height puts the support below the deck. Consumes the temporary bridge,
    // whose data moves into the result.
    TestBridge WithCableTo(float height) && {
        Joint("support", 0.0f, Ground + height, true);
        Edge(CABLE, "support", "deck" + std::to_string(data.m_BridgeJoints.size() / 2 - 1));
        return std::move(*this);
    }
};

struct MaterialsInTheShow : BridgeShowTest {
    // One act that plays over and over, each time with another bridge.
    MaterialsInTheShow() { show->m_Acts.resize(1); }

    // Call it between runs, so that the next one starts with this bridge. The gap must change
    // along with it because Watch derives the far side from it. The act gets its own copy of the
    // data.
    Result Try(const TestBridge& bridge) {
        show->m_Acts[0].m_Bridge = std::make_shared<BridgeSaveData>(bridge.data);
        show->m_Acts[0].m_Gap = bridge.span;
        return Watch();
    }
};

TEST_F(MaterialsInTheShow, CarryWhatTheirPriceSays) {
    // The two cables differ only in their side: a cable can pull the deck up from above, but can't
    // prop it from below.
    const struct {
        const char* name;
        TestBridge bridge;
        bool holds;
    } cases[] = {{"road 4", TestBridge(4.0f), true},
                 {"road 8", TestBridge(8.0f), false},
                 {"road 8 hanging", TestBridge(8.0f).WithCableTo(4.0f), true},
                 {"road 8 standing on a cable", TestBridge(8.0f).WithCableTo(-4.0f), false},
                 {"wood 10", TestBridge(10.0f, WOOD), true},
                 {"wood 14", TestBridge(14.0f, WOOD), false},
                 {"steel 10", TestBridge(10.0f, STEEL), true},
                 {"steel 20", TestBridge(20.0f, STEEL), true},
                 {"steel 28", TestBridge(28.0f, STEEL), false}};
    std::map<std::string, float> costs;
    for (const auto& [name, bridge, holds] : cases) {
        const Result result = Try(bridge);
        EXPECT_EQ(result.arrives, holds) << name;
        costs[name] = result.cost;
    }
    // The names must match the table. An unknown one reads as 0, which on the right side would let
    // the check pass.
    EXPECT_GT(costs["steel 20"], 2.5f * costs["wood 10"]);
    // Both bridges have the same 5 pieces of road and 14 truss edges, so the difference comes from
    // the material and the slightly taller steel triangles.
    EXPECT_GT(costs["steel 10"], 1.5f * costs["wood 10"]);
}

}  // namespace
