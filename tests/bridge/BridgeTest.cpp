#include "bridge/Bridge.h"

#include <cmath>
#include <map>

#include "bridge/BridgePhysics.h"
#include "bridge/BridgeSave.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/actuators/SpringCoilMeshGenerator.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/edges/StressSamples.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/content/Content.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/math/SplineCurve.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Label.h"
#include "foundation/Prefabs.h"
#include "game/Main.h"
#include "level/SandboxSettings.h"
#include "level/WorldBounds.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "online/rankings/LeaderboardValidate.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/Node.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/joints/HydraulicController.h"
#include "physics/world/World.h"
#include "physics/world/WorldListener.h"
#include "sim/GameStateSim.h"
#include "sim/events/EventTimeline.h"
#include "sim/events/EventTimelines.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "sim/vehicles/Vehicle.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/water/WaterBlocks.h"
#include "tests/bridge/BridgeScene.h"
#include "tests/bridge/DrawnEdges.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"

using enum BridgeMaterialType;

class BridgeTest : public BridgeScene {};

namespace {

// Added to the prefabs of nodes, edges and a car. When a run creates one of them, this notes which other
// parts of the run exist already.
struct Usher : KeloPhysics::WorldListener {
    FIELDS(Usher)
    // by object name; of several objects with one name, the last one counts
    static inline std::map<std::string, std::string> found;

    void Created() override {
        const KeloPhysics::World& world = *Main::m_Instance->m_World;
        const engine::SceneObject* bridge = BridgePhysics::m_BridgePhysicsContainer;
        std::string& text = found[Object().name];
        text.clear();
        if (world.bounds.max.x == 120.0f) text += "bounds ";
        if (engine::Scene::FindObject("SimTerrain/RB Terrain")) text += "terrain ";
        if (bridge && bridge->FindChild("Node")) text += "nodes ";
        if (bridge && bridge->FindChild("Edge")) text += "edges ";
        if (engine::Scene::FindObject("CurrentLevel/RB CustomShape")) text += "shapes ";
        if (!world.fastTriggers.empty()) text += "water ";
        if (!world.hydraulicController->sets.empty()) text += "phases ";
        if (Bridge::IsSimulating()) text += "simulating ";
    }
    void AfterWorldCleared() override {
        found["cleared"] = std::to_string(StressSamples::m_StressSamples.size()) + " samples";
    }
};
FIELDS_OF(Usher)

}  // namespace

// The order matters: edges need their nodes, and a vehicle must not fall through terrain that comes later.
TEST_F(BridgeTest, EverythingJoinsARunInItsOrder) {
    WorldBounds::m_Bounds = engine::Box::FromCorners({0.0f, 0.0f}, {100.0f, 50.0f});
    StressSamples::m_StressSamples = {1.0f};
    TerrainIslands::CreateTerrain(engine::LoadTemplate("themes/pine_mountains/bank_1"), {});
    CustomShapeProxy shape;
    shape.m_PointsLocalSpace = {{9.0f, 0.0f}, {8.0f, 0.0f}, {8.0f, 1.0f}};
    CustomShapes::CreateCustomShapeFromProxy(shape);
    HydraulicsPhases::CreatePhaseFromProxy({0.0f, "phase", ""});
    engine::SceneObject& car = engine::SceneObject::Make("Car");
    Vehicles::CreateVehicle(Prefabs::Instance().m_CompactCar, {}, {}, "car")->m_PhysicsPrefab = &car;
    EventTimelines::Deserialize({{"", {{{{"phase"}}}}}});
    for (engine::SceneObject* kind :
         {&car, Prefabs::Instance().m_PhysicsNode.Get(), Prefabs::Instance().m_PhysicsEdge.Get()})
        kind->Add<Usher>();
    Edge(Joint(2.0f, 3.0f), Joint(3.0f, 3.0f));
    Usher::found.clear();
    engine::Time::SetScale(0.0f);

    Bridge::StartSimulation();
    EXPECT_EQ(Usher::found,
              (std::map<std::string, std::string>{{"cleared", "0 samples"},
                                                  {"PhysicsNode", "bounds terrain nodes "},
                                                  {"PhysicsEdge", "bounds terrain nodes "},
                                                  {"Car", "bounds terrain nodes edges shapes water "}}));
    EXPECT_TRUE(EventTimelines::m_Timelines[0]->m_Started);
    EXPECT_EQ(engine::Time::Scale(), 1.0f);
    EXPECT_TRUE(Bridge::IsSimulating());
    // The run's world is 20 metres larger than the level's on each side.
    const Kelo::Math::Bounds2& bounds = Main::m_Instance->m_World->bounds;
    EXPECT_EQ(bounds.min, Kelo::Math::Vec2(-20.0f, -20.0f));
    EXPECT_EQ(bounds.max, Kelo::Math::Vec2(120.0f, 70.0f));
}

TEST_F(BridgeTest, SpeedsOfARun) {
    engine::MakeFromTemplate("panels/game_ui");
    Bridge::InitSimulationSpeed();
    EXPECT_EQ(GameUI::m_Instance->m_TopBar->m_SimSpeedLabel->Text(), "100%");
    Bridge::m_SimulationSpeedIndex = 0;
    Bridge::SetTimeScaleForSimulation();
    EXPECT_EQ(engine::Time::Scale(), 0.2f);
    // A run that only checks a score for the ranking isn't watched, so it runs as fast as possible.
    LeaderboardValidate::m_State = LeaderboardValidateState::SIMULATING;
    Bridge::SetTimeScaleForSimulation();
    EXPECT_EQ(engine::Time::Scale(), 15.0f);
    engine::Time::SetScale(0.0f);
    EXPECT_FALSE(Bridge::IsSimulationPaused());
    Bridge::m_Simulating = true;
    EXPECT_TRUE(Bridge::IsSimulationPaused());
}

TEST_F(BridgeTest, ARunLeavesTheBridgeAsItWas) {
    BridgeJoint& left = Anchor(0.0f, 0.0f);
    BridgeJoint& right = Anchor(4.0f, 0.0f);
    BridgeJoint& middle = Joint(2.0f, 0.0f);
    Edge(left, middle, ROAD);
    Edge(middle, right, ROAD);
    Edge(middle, Joint(2.0f, -2.0f), CABLE);
    // An edge that was erased before the run must not come back after it.
    Edge(left, Joint(0.0f, 1.5f)).ForceDisable();
    const std::string guid = middle.m_Guid;
    Bridge::StoreStateBeforeSimulation();
    SandboxSettings::m_Unbreakable = true;

    Bridge::StartSimulation();
    EXPECT_FALSE(Main::m_Instance->m_World->areEdgesBreakable);
    EXPECT_TRUE(left.m_PhysicsNode->handle->isAnchor);
    EXPECT_FALSE(middle.m_PhysicsNode->handle->isAnchor);
    Simulate(120);
    EXPECT_LT(middle.Position().y, 0.0f);
    EXPECT_EQ(left.Position(), engine::Vector3(0.0f, 0.0f));
    EXPECT_GT(StressSamples::m_MaxStressNormalized +
                  BridgeEdges::m_Edges[0]->m_PhysicsEdge->smoothedStressNormalized(),
              0.0f);

    Bridge::RevertToStateBeforeSimulation();
    Bridge::m_Simulating = false;
    EndFrame();
    EXPECT_EQ(BridgeJoints::FindByGuid(guid)->Position(), engine::Vector3(2.0f, 0.0f));
    EXPECT_EQ(BridgeEdges::m_Edges.size(), 3u);
    // A second run starts with new nodes only: the five joints that are left.
    Bridge::StartSimulation();
    Simulate(1);
    EXPECT_EQ(Main::m_Instance->m_World->nodeHandles.size(), 5u);
}

TEST_F(BridgeTest, HandOverOfPistonsAndSprings) {
    BridgeEdge& piston = Edge(Joint(0.0f, 0.0f), Joint(4.0f, 0.0f), HYDRAULICS);
    BridgeEdge& spring = Edge(Joint(0.0f, 2.0f), Joint(3.0f, 2.0f), SPRING);
    piston.m_JointA->Split();
    // Sliders snap to steps of 1%: 0.374 becomes 0.37, which is 13% below the middle.
    Pistons::GetPistonOnEdge(&piston)->m_Slider->SetNormalizedValue(0.374f);
    spring.m_SpringCoilVisualization->m_Slider->SetNormalizedValue(1.0f);
    spring.m_SpringCoilVisualization->UpdateFreeLengthFromSliderPos();
    Bridge::StartSimulation();
    EXPECT_NEAR(piston.m_PhysicsEdge->hydraulicsDefine.targetLengthFractionDelta, -0.13f, 1e-6f);
    EXPECT_EQ(piston.m_PhysicsEdge->partOn0, KeloPhysics::Part::B);
    EXPECT_EQ(piston.m_PhysicsEdge->partOn1, KeloPhysics::Part::A);
    EXPECT_NEAR(spring.m_PhysicsEdge->freeLengthOverride, 1.5f, 1e-5f);
}

TEST_F(BridgeTest, SlidersSetLengths) {
    // In percent: the free length compared with that of the edge, and the number that the player sees.
    BridgeEdge& edge = Edge(Joint(0.0f, 0.0f), Joint(2.0f, 0.0f), SPRING);
    BridgeSpring& spring = *edge.m_SpringCoilVisualization;
    const struct {
        float value;
        int freeLength, shown;
    } springs[] = {{0.0f, 200, -100}, {0.05f, 190, -90}, {0.25f, 150, -50},
                   {0.5f, 100, 0},    {0.75f, 75, 50},   {1.0f, 50, 100}};
    for (const auto& [value, freeLength, shown] : springs) {
        SCOPED_TRACE(value);
        spring.m_Slider->SetNormalizedValue(value);
        EXPECT_EQ(spring.GetTargetFreeLengthPercent(), freeLength);
        EXPECT_EQ(spring.GetDisplayPercent(), shown);
    }
    // (2 - 2 * 0.1) / 0.15 is exactly 12 loops, but slightly less in single precision. The count is rounded
    // to a half, so this gives 11.5.
    spring.m_Slider->SetNormalizedValue(0.5f);
    spring.UpdateFreeLengthFromSliderPos();
    SpringCoilMeshGenerator& coil = *spring.m_FrontLink->m_meshGenerator;
    coil.singleCoilLength = 0.15f;
    coil.separationFromNodeCenter = 0.1f;
    EXPECT_EQ(spring.CalcNumLoops(), 11.5f);

    Edge(Joint(0.0f, 3.0f), Joint(4.0f, 3.0f), HYDRAULICS);
    Piston& piston = *Pistons::m_Pistons[0];
    EXPECT_EQ(piston.GetTargetLengthPercentage(), -50);
    piston.m_Slider->SetNormalizedValue(0.75f);
    EXPECT_EQ(piston.GetTargetLengthPercentage(), 25);
    EXPECT_EQ(piston.m_Slider->GetTransform().Position(), engine::Vector3(5.0f, 3.0f));
}

TEST_F(BridgeTest, TheCoilIsATubeOfFlatFacesThatLookOutwards) {
    SpringCoilMeshGenerator& coil = engine::SceneObject::Make("coil").Add<SpringCoilMeshGenerator>();
    const auto mesh = coil.GenerateCoilMesh();
    // 10 rings of 5 corners, each stored for the 4 faces around it. Between the rings there are 9 * 5 faces,
    // each with 2 triangles.
    ASSERT_EQ(mesh->vertices.size(), 200u);
    ASSERT_EQ(mesh->triangles.size(), 270u);
    for (size_t i = 0; i < mesh->triangles.size(); i += 3) {
        const engine::Vector3 a = mesh->vertices[mesh->triangles[i]];
        const engine::Vector3 face =
            Cross(mesh->vertices[mesh->triangles[i + 1]] - a, mesh->vertices[mesh->triangles[i + 2]] - a);
        EXPECT_GT(Dot(face, mesh->normals[mesh->triangles[i]]), 0.0f);
    }
    // A damaged file could ask for any number of loops.
    coil.numLoopsToGenerate = 1e6f;
    EXPECT_LT(coil.GenerateCoilMesh()->vertices.size(), 100000u);
}

TEST_F(BridgeTest, ACutFileLeavesTheBridgeAlone) {
    Edge(Joint(0.0f, 0.0f), Joint(1.0f, 0.0f));
    BridgeUndo::m_Stack.resize(1);
    engine::Bytes bytes = BridgeSave::Serialize().SerializeBinary();
    bytes.resize(bytes.size() / 2);
    engine::SetLogPrinted(false);
    EXPECT_FALSE(Bridge::ClearAndLoadBinary(bytes));
    EXPECT_EQ(engine::TakeLog().size(), 1u);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    EXPECT_TRUE(BridgeUndo::CanUndo());

    // A complete file can also contain nonsense: here a piston between joints without hydraulics, a second
    // piston and a second spring on one edge, and sliders at impossible places.
    BridgeSaveData data = BridgeSave::Serialize();
    const std::string a = data.m_BridgeJoints[0].m_Guid, b = data.m_BridgeJoints[1].m_Guid;
    data.m_BridgeJoints.push_back({{0.0f, 1.0f}, false, false, "c"});
    data.m_BridgeEdges.push_back({HYDRAULICS, "hydraulic", a, "c", {}, {}});
    data.m_BridgeEdges.push_back({SPRING, "spring", b, "c", {}, {}});
    data.m_Pistons = {{0.5f, a, b, "p"}, {NAN, a, "c", "q"}, {0.0f, "c", a, "r"}};
    data.m_BridgeSprings = {{1.0f, b, "c", "s"}, {0.0f, b, "c", "t"}};
    EXPECT_TRUE(Bridge::ClearAndLoadBinary(data.SerializeBinary()));
    EndFrame();
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 3);
    ASSERT_EQ(Pistons::m_Pistons.size(), 1u);
    EXPECT_EQ(Pistons::m_Pistons[0]->m_Slider->GetNormalizedValue(), 0.5f);
    EXPECT_EQ(BridgeSprings::Serialize().size(), 1u);
    // Pistons and springs are destroyed together with their edges.
    for (BridgeEdge* edge : BridgeEdges::m_Edges) edge->ForceDisable();
    BridgeEdges::DestroyInactiveEdges();
    EndFrame();
    EXPECT_TRUE(Pistons::m_Pistons.empty());
    EXPECT_TRUE(BridgeSprings::m_BridgeSprings.empty());
}

// The first edge appears after 0.2 seconds and each further one 0.1 seconds later. "010" means that only the
// second of the three edges is visible, which is the leftmost.
TEST_F(BridgeTest, TheBridgeAppearsFromLeftToRight) {
    engine::Time::SetScale(0.0f);
    for (const float x : {4.0f, 0.0f, 2.0f}) Edge(Joint(x, 0.0f), Joint(x + 1.0f, 0.0f));
    const auto shown = [] {
        std::string edges;
        for (const BridgeEdge* edge : BridgeEdges::m_Edges)
            edges += edge->m_MeshRenderer->IsEnabled() ? '1' : '0';
        return edges;
    };
    Bridge::Hide();
    Bridge::Reveal(0.1f);
    std::vector<std::string> seen;
    for (int i = 0; i < 8; i++) {
        engine::Time::BeginFrame(0.0501);
        Bridge::UpdateReveal();
        seen.push_back(shown());
    }
    EXPECT_EQ(seen, (std::vector<std::string>{"000", "000", "000", "010", "010", "011", "011", "111"}));
}

TEST_F(BridgeTest, StressKeepsTheLastFiveSamples) {
    KeloPhysics::World& world = *Main::m_Instance->m_World;
    Bridge::m_Simulating = true;
    const auto add = [&](float stress) {
        world.maxMomentaryStressNormalizedSmoothed = stress;
        StressSamples::FixedUpdateManual();
    };
    for (const float stress : {0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 0.0f, 0.9f}) add(stress);
    EXPECT_NEAR(StressSamples::ComputeAverage(), 0.74f, 1e-5f);
    EXPECT_EQ(StressSamples::m_MaxStressNormalized, 1.0f);
    // Once the level is passed, the highest stress stays as it is. The samples go on.
    StressSamples::Reset();
    add(0.5f);
    GameStateSim::m_LevelPassed = true;
    add(0.7f);
    EXPECT_EQ(StressSamples::m_MaxStressNormalized, 0.5f);
    EXPECT_NEAR(StressSamples::ComputeAverage(), 0.6f, 1e-5f);
}

TEST_F(BridgeTest, EveryPieceShowsItsOwnStress) {
    BridgeEdge& beam = Edge(Anchor(0.0f, 0.0f), Anchor(2.0f, 0.0f), STEEL);
    BridgeEdge& cable = Edge(*beam.m_JointA, Joint(1.0f, -1.0f), CABLE);
    const auto countDrawn = [](float stress) {
        BridgeEdges::SetStressColor();
        return std::ranges::count(DrawnEdges(), stress, &engine::DrawList::Instance::stress);
    };
    EXPECT_EQ(countDrawn(0.01f), 2);
    Bridge::StartSimulation();
    Simulate(1);
    ASSERT_EQ(BridgeRopes::m_BridgeRopes.size(), 1u);
    const auto numLinks = static_cast<ptrdiff_t>(BridgeRopes::m_BridgeRopes[0]->m_Links.size());
    beam.m_PhysicsEdge->handle->smoothedStress() = 0.3f;
    cable.m_PhysicsEdge->handle->smoothedStress() = 0.6f;
    EXPECT_EQ(countDrawn(0.3f), 1);
    EXPECT_EQ(countDrawn(0.6f), numLinks);
    Main::m_Instance->m_World->BreakEdge(beam.m_PhysicsEdge->handle);
    EXPECT_EQ(countDrawn(-1.0f), 2) << "both halves of the broken beam are debris, which has no stress";
    BridgeRopes::DestroyAll();
}

TEST_F(BridgeTest, ARunShowsEachBeamOnceWhereItStood) {
    float y = 0.0f;
    for (const BridgeMaterialType type : {ROAD, REINFORCED_ROAD, WOOD, STEEL})
        for (const float way : {-1.5f, 1.5f}) {
            Edge(Anchor(0.0f, y), Anchor(way, y + 0.5f), type);
            y++;
        }
    Bridge::UpdateManual();
    const auto built = DrawnEdges();
    Bridge::StartSimulation();
    Simulate(1);
    const auto running = DrawnEdges();
    ASSERT_EQ(running.size(), 8u);
    ASSERT_EQ(built.size(), 8u);
    for (size_t i = 0; i < running.size(); i++)
        for (int place = 0; place < 12; place++)
            EXPECT_NEAR(running[i].bones[0].rows[place / 4][place % 4],
                        built[i].bones[0].rows[place / 4][place % 4], 1e-5f)
                << i << " " << place;

    // One edge breaks. Another one leaves the world, as if it had fallen out of it. So two halves are new,
    // and two edges have gone.
    KeloPhysics::World& world = *Main::m_Instance->m_World;
    world.BreakEdge(BridgeEdges::m_Edges[4]->m_PhysicsEdge->handle);
    BridgeEdges::m_Edges[6]->m_PhysicsEdge->handle->isEnabled = false;
    Simulate(1);
    EXPECT_EQ(DrawnEdges().size(), 8u);
    EXPECT_FALSE(BridgeEdges::m_Edges[6]->IsActive());
}
