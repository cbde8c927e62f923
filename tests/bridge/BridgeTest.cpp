#include "bridge/Bridge.h"

#include <cmath>

#include "bridge/BridgeEdge.h"
#include "bridge/BridgeEdges.h"
#include "bridge/BridgeJoint.h"
#include "bridge/BridgeJoints.h"
#include "bridge/BridgeSave.h"
#include "bridge/BridgeSpring.h"
#include "bridge/BridgeSpringSlider.h"
#include "bridge/BridgeSprings.h"
#include "bridge/Piston.h"
#include "bridge/PistonSlider.h"
#include "bridge/Pistons.h"
#include "bridge/SpringCoilMeshGenerator.h"
#include "bridge/StressSamples.h"
#include "bridge/tools/BridgeUndo.h"
#include "engine/Log.h"
#include "engine/Mesh.h"
#include "engine/MeshRenderer.h"
#include "engine/SkinnedMeshRenderer.h"
#include "engine/Time.h"
#include "game/Main.h"
#include "level/SandboxSettings.h"
#include "physics/Node.h"
#include "physics/NodeHandle.h"
#include "physics/World.h"
#include "physics/glue/Edge.h"
#include "tests/bridge/BridgeScene.h"

using enum BridgeMaterialType;

class BridgeTest : public BridgeScene {};

TEST_F(BridgeTest, ARunLeavesTheBridgeAsItWas) {
    BridgeJoint& left = Anchor(0.0f, 0.0f);
    BridgeJoint& right = Anchor(4.0f, 0.0f);
    BridgeJoint& middle = Joint(2.0f, 0.0f);
    Edge(left, middle, ROAD);
    Edge(middle, right, ROAD);
    Edge(middle, Joint(2.0f, -2.0f), CABLE);
    Edge(left, Joint(0.0f, 1.5f)).ForceDisable();
    const std::string guid = middle.m_Guid;
    Bridge::m_BridgeRestore = BridgeSave::Serialize();
    SandboxSettings::m_Unbreakable = true;

    Bridge::StartSimulation();
    EXPECT_EQ(Main::m_Instance->m_World->bounds.max.x, 120.0f);
    EXPECT_FALSE(Main::m_Instance->m_World->areEdgesBreakable);
    EXPECT_TRUE(left.m_PhysicsNode->handle->isAnchor && !middle.m_PhysicsNode->handle->isAnchor);
    Simulate(120);
    EXPECT_LT(middle.Position().y, 0.0f);
    EXPECT_EQ(left.Position(), engine::Vector3(0.0f, 0.0f));
    EXPECT_GT(StressSamples::m_MaxStressNormalized +
                  BridgeEdges::m_Edges[0]->m_PhysicsEdge->smoothedStressNormalized,
              0.0f);

    Bridge::RevertToStateBeforeSimulation();
    Bridge::m_Simulating = false;
    EndFrame();
    EXPECT_EQ(BridgeJoints::FindByGuid(guid)->Position(), engine::Vector3(2.0f, 0.0f));
    EXPECT_EQ(BridgeEdges::m_Edges.size(), 3u);
    // The next run starts from nothing.
    Bridge::StartSimulation();
    Simulate(1);
    EXPECT_EQ(Main::m_Instance->m_World->nodeHandles.size(), 5u);
}

TEST_F(BridgeTest, HandOverOfPistonsAndSprings) {
    BridgeEdge& piston = Edge(Joint(0.0f, 0.0f), Joint(4.0f, 0.0f), HYDRAULICS);
    BridgeEdge& spring = Edge(Joint(0.0f, 2.0f), Joint(3.0f, 2.0f), SPRING);
    piston.m_JointA->Split();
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
    BridgeEdge& edge = Edge(Joint(0.0f, 0.0f), Joint(2.0f, 0.0f), SPRING);
    BridgeSpring& spring = *edge.m_SpringCoilVisualization;
    const struct {
        float value;
        int freeLength, shown;
    } springs[] = {{0.0f, 200, -100}, {0.05f, 190, -90}, {0.25f, 150, -50},
                   {0.5f, 100, 0},    {0.75f, 75, 50},   {1.0f, 50, 100}};
    for (const auto& [value, freeLength, shown] : springs) {
        spring.m_Slider->SetNormalizedValue(value);
        EXPECT_EQ(spring.GetTargetFreeLengthPercent(), freeLength);
        EXPECT_EQ(spring.GetDisplayPercent(), shown);
    }
    // In single precision a neutral spring of 2 m falls just below 12 loops.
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
    ASSERT_EQ(mesh->vertices.size(), 200u);
    ASSERT_EQ(mesh->triangles.size(), 270u);
    for (size_t i = 0; i < mesh->triangles.size(); i += 3) {
        const engine::Vector3 a = mesh->vertices[mesh->triangles[i]];
        const engine::Vector3 face =
            Cross(mesh->vertices[mesh->triangles[i + 1]] - a, mesh->vertices[mesh->triangles[i + 2]] - a);
        EXPECT_GT(Dot(face, mesh->normals[mesh->triangles[i]]), 0.0f);
    }
    coil.numLoopsToGenerate = 1e6f;
    EXPECT_LT(coil.GenerateCoilMesh()->vertices.size(), 100000u);
}

TEST_F(BridgeTest, ACutFileLeavesTheBridgeAlone) {
    Edge(Joint(0.0f, 0.0f), Joint(1.0f, 0.0f));
    BridgeUndo::m_Steps.resize(1);
    engine::Bytes bytes = BridgeSave::Serialize().SerializeBinary();
    bytes.resize(bytes.size() / 2);
    engine::SetLogPrinted(false);
    EXPECT_FALSE(Bridge::ClearAndLoadBinary(bytes));
    EXPECT_EQ(engine::TakeLog().size(), 1u);
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    EXPECT_TRUE(BridgeUndo::CanUndo());

    // A piston between joints that no hydraulic edge joins is left out.
    BridgeSaveData data = BridgeSave::Serialize();
    data.m_Pistons.push_back({0.5f, data.m_BridgeJoints[0].m_Guid, data.m_BridgeJoints[1].m_Guid, "p"});
    EXPECT_TRUE(Bridge::ClearAndLoadBinary(data.SerializeBinary()));
    EndFrame();
    EXPECT_EQ(BridgeEdges::GetNumActiveEdges(), 1);
    EXPECT_EQ(Pistons::GetNumPistons(), 0);
}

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
    for (const float stress : {0.2f, 0.4f, 0.6f, 0.8f, 1.0f, 0.0f, 0.9f}) {
        world.maxMomentaryStressNormalizedSmoothed = stress;
        StressSamples::FixedUpdateManual();
    }
    EXPECT_NEAR(StressSamples::ComputeAverage(), 0.74f, 1e-5f);
    EXPECT_EQ(StressSamples::m_MaxStressNormalized, 1.0f);
}
