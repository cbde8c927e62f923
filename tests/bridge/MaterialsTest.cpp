#include <algorithm>
#include <cmath>
#include <functional>

#include "bridge/Budget.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "dev/LevelViewer.h"
#include "physics/glue/Edge.h"
#include "records/level/LevelText.h"
#include "records/level/SandboxLayoutData.h"
#include "sim/GameStateSim.h"
#include "tests/game/Game.h"

// How the materials compare: which one carries what, and at which price. All levels and budgets depend on
// that. If a change to the physics or to the materials' settings breaks a test here, levels have changed too.
namespace {

using engine::Vector2;
using enum BridgeMaterialType;
using Points = std::vector<Vector2>;

// Builds a level of its own: a valley with a road on both sides, a car that has to cross it, and a bridge.
// Heights are relative to the road.
class Design {
  public:
    explicit Design(float span) {
        m_Level = *LevelFromText(R"({
            "m_ThemeStubKey": "PineMountains",
            "m_Vehicles": [{"m_Pos": [-4, 5.12], "m_PrefabName": "CompactCar", "m_TargetSpeed": 4, "m_Guid": "car"}],
            "m_VehicleStopTriggers": [{"m_Pos": [0, 5.12], "m_PrefabName": "VictoryFlag", "m_StopVehicleGuid": "car"}],
            "m_EventTimelines": [{"m_Stages": [{"m_Units": [{"m_Guid": "car"}]}]}],
            "m_TerrainStretches": [{"m_TerrainIslandType": "Bookend", "m_RightEdgeWaterHeight": 1},
                                   {"m_TerrainIslandType": "Bookend", "m_Flipped": true}]})",
                                 "the valley");
        m_Level.m_TerrainStretches[1].m_Pos.x = span;
        m_Level.m_VehicleStopTriggers[0].m_Pos.x = span + 4.0f;
        Anchor({0.0f, 0.0f}).Anchor({span, 0.0f});
    }
    // Adds an anchor.
    Design& Anchor(Vector2 place) {
        m_Level.m_Anchors.push_back(
            {InLevel(place), true, false, "anchor" + std::to_string(m_Level.m_Anchors.size())});
        return *this;
    }
    // Adds edges from each point to the next.
    Design& Line(BridgeMaterialType material, const Points& points) {
        auto& edges = m_Level.m_Bridge.m_BridgeEdges;
        for (size_t i = 1; i < points.size(); i++) {
            const std::string from = JointAt(points[i - 1]), to = JointAt(points[i]);
            edges.push_back({material, "edge" + std::to_string(edges.size()), from, to});
        }
        return *this;
    }
    // Lets the car start somewhere else.
    Design& CarAt(Vector2 place) {
        m_Level.m_Vehicles[0].m_Pos = InLevel(place).XY();
        return *this;
    }
    void Open(float mass) const {
        const auto level = std::make_shared<SandboxLayoutData>(m_Level);
        level->m_Vehicles[0].m_Mass = mass;
        LevelViewer::Open("", level, true);
    }

  private:
    static engine::Vector3 InLevel(Vector2 place) { return {place.x, place.y + 5.0f}; }
    std::string JointAt(Vector2 place) {
        auto& joints = m_Level.m_Bridge.m_BridgeJoints;
        for (const auto* known : {&m_Level.m_Anchors, &joints})
            for (const BridgeJointProxy& joint : *known)
                if (Distance(joint.m_Pos, InLevel(place)) < 0.001f) return joint.m_Guid;
        joints.push_back({InLevel(place), false, false, "joint" + std::to_string(joints.size())});
        return joints.back().m_Guid;
    }

    SandboxLayoutData m_Level;
};

// Only a road across the valley. `sag` is how far its middle hangs down, as a share of the span; it then
// needs one more piece.
Design Deck(float span, BridgeMaterialType road = ROAD, float sag = 0.0f) {
    const float pieces = span / 2.0f + (sag > 0.0f ? 1.0f : 0.0f);
    Points points;
    for (float i = 0.0f; i <= pieces; i++) {
        const float share = i / pieces;
        points.push_back({span * share, -4.0f * sag * span * share * (1.0f - share)});
    }
    return Design(span).Line(road, points);
}

// Adds a row of triangles, each `bay` wide, and connects their tips. Triangles wider than a piece of road
// also need a post that holds the road in the middle.
Design& AddTruss(Design& design, float span, BridgeMaterialType material, float bay, float height,
                 bool hasPosts) {
    Points tips;
    for (float x = 0.0f; x < span; x += bay) {
        tips.push_back({x + bay / 2.0f, height});
        design.Line(material, {{x, 0.0f}, tips.back(), {x + bay, 0.0f}});
        if (hasPosts) design.Line(height > 2.0f ? material : WOOD, {tips.back(), {tips.back().x, 0.0f}});
    }
    return design.Line(material, tips);
}

// The heights of these trusses were found by trying which ones hold.
Design Wooden(float span) {
    Design design = Deck(span);
    return AddTruss(design, span, WOOD, 2.0f, 1.7f, false);
}

Design OfSteel(float span, float height, BridgeMaterialType road = ROAD) {
    Design design = Deck(span, road);
    return AddTruss(design, span, STEEL, 4.0f, height, true);
}

Design OfSteelAboveAndBelow(float span) {
    Design design = OfSteel(span, 2.0f);
    return AddTruss(design, span, STEEL, 4.0f, -2.0f, false);
}

// Hangs the road from two towers, with one rope or cable to each joint.
Design Hanging(float span, BridgeMaterialType material, float height = 6.0f) {
    Design design = Deck(span).Anchor({0.0f, height}).Anchor({span, height});
    for (float x = 2.0f; x < span; x += 2.0f)
        design.Line(material, {{x <= span / 2.0f ? 0.0f : span, height}, {x, 0.0f}});
    return design;
}

// The car falls three metres onto a road that stands on two posts.
Design Landing(BridgeMaterialType posts) {
    Design design =
        Design(12.0f).Line(ROAD, {{8.0f, 0.0f}, {10.0f, 0.0f}, {12.0f, 0.0f}}).CarAt({9.3f, 3.0f});
    for (float x : {8.0f, 10.0f}) design.Anchor({x, -2.0f}).Line(posts, {{x, -2.0f}, {x, 0.0f}});
    return design;
}

// The first bridge of the basic tutorial. The player learns there that moving the tip of the left triangle
// (`leftTip`) and connecting it (`brace`) makes the bridge strong.
Design Lesson(Vector2 leftTip, const Points& brace) {
    const Vector2 middleTip(3.0f, 1.5f), rightTip(4.75f, 1.25f);
    return Deck(6.0f)
        .Line(WOOD, {{0.0f, 0.0f}, leftTip, {2.0f, 0.0f}, middleTip, {4.0f, 0.0f}, rightTip, {6.0f, 0.0f}})
        .Line(WOOD, {middleTip, rightTip})
        .Line(WOOD, brace);
}

// Bridges for a vehicle of this mass. All in `hold` have to carry it without a break, and the first of them
// has to be the cheapest. None in `fail` may carry it.
struct Task {
    const char* name;
    float mass;
    std::function<std::vector<Design>()> hold, fail;
};
#define DESIGNS(...) [] { return std::vector<Design>{__VA_ARGS__}; }

const Task Tasks[] = {
    {"RoadForTheLightest", 80.0f, DESIGNS(Deck(12, ROAD, 0.08f), Wooden(12)), DESIGNS(Deck(12))},
    {"RoadAloneCarriesNoCar", 300.0f, DESIGNS(Wooden(8)),
     DESIGNS(Deck(8), Deck(8, ROAD, 0.04f), Deck(8, ROAD, 0.08f), Deck(8, ROAD, 0.14f),
             Deck(12, REINFORCED_ROAD), Deck(12, REINFORCED_ROAD, 0.08f), Deck(12, REINFORCED_ROAD, 0.13f))},
    {"WoodUpToTwelveMetres", 400.0f, DESIGNS(Wooden(12), OfSteel(12, 1.5f)), DESIGNS()},
    {"SteelBeyond", 400.0f, DESIGNS(OfSteel(16, 2.0f)), DESIGNS(Wooden(16))},
    {"RopeFromAbove", 400.0f, DESIGNS(Hanging(12, ROPE), Wooden(12), Hanging(12, CABLE)),
     DESIGNS(Hanging(12, CABLE, -3.0f))},
    {"CableForHeavyLoads", 1000.0f, DESIGNS(Hanging(16, CABLE), OfSteel(16, 2.0f)),
     DESIGNS(Hanging(16, ROPE))},
    {"ReinforcedRoadUnderHeavyAxles", 1000.0f,
     DESIGNS(OfSteel(24, 3.4f, REINFORCED_ROAD), OfSteelAboveAndBelow(24)), DESIGNS(OfSteel(24, 3.4f))},
    {"TheHeaviestOverTheWidest", 1000.0f, DESIGNS(OfSteelAboveAndBelow(28)), DESIGNS(OfSteel(28, 3.4f))},
    {"SpringsUnderALanding", 550.0f, DESIGNS(Landing(SPRING)), DESIGNS(Landing(WOOD), Landing(STEEL))},
    {"TheTutorialsLessons", 300.0f, DESIGNS(Lesson({1.25f, 1.25f}, {{1.25f, 1.25f}, {3.0f, 1.5f}})),
     DESIGNS(Lesson({0.75f, 1.0f}, {}), Lesson({0.75f, 1.0f}, {{0.75f, 1.0f}, {1.75f, 1.5f}, {3.0f, 1.5f}}))},
};

void PrintTo(const Task& task, std::ostream* out) {
    *out << task.name;
}

struct Materials : Game, testing::WithParamInterface<Task> {
    static bool Carries(const Design& design, float mass) {
        design.Open(mass);
        for (const BridgeEdge* edge : BridgeEdges::m_Edges) EXPECT_TRUE(edge->IsValidLength());
        StartRun();
        RunUntil([] { return GameStateSim::m_LevelPassed || GameStateSim::m_NumBridgeBreaks > 0; }, 15.0);
        const bool carries = GameStateSim::m_LevelPassed && GameStateSim::m_NumBridgeBreaks == 0;
        StopRun();
        return carries;
    }
};

TEST_P(Materials, EachIsTheCheapestAnswerToATask) {
    std::vector<float> costs;
    for (const Design& design : GetParam().hold()) {
        EXPECT_TRUE(Carries(design, GetParam().mass)) << "holding bridge " << costs.size();
        costs.push_back(Budget::CalculateBridgeCost());
    }
    EXPECT_EQ(costs.front(), std::ranges::min(costs));
    for (int i = 0; const Design& design : GetParam().fail()) {
        EXPECT_FALSE(Carries(design, GetParam().mass)) << "failing bridge " << i;
        i++;
    }
}

INSTANTIATE_TEST_SUITE_P(Bridge, Materials, testing::ValuesIn(Tasks), testing::PrintToStringParamName());

// Players should see the colors of stress in time: half a second of yellow and some frames of red.
TEST_F(Game, ABridgeNearItsLimitWarnsBeforeItBreaks) {
    Wooden(12).Open(650.0f);
    StartRun();
    int yellowFrames = 0, redFrames = 0;
    ASSERT_TRUE(RunUntil([&] {
        if (GameStateSim::m_NumBridgeBreaks > 0) return true;
        float most = 0.0f;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            most = std::max(most, edge->m_PhysicsEdge->smoothedStressNormalized());
        yellowFrames += most > 0.5f;
        redFrames += most > 0.85f;
        return false;
    }));
    EXPECT_GT(yellowFrames, 30);
    EXPECT_GT(redFrames, 10);
}

}  // namespace
