#include <cmath>
#include <limits>

#include "bridge/Bridge.h"
#include "bridge/BridgePhysics.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdgeListener.h"
#include "bridge/edges/BridgeRopes.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/render/Mesh.h"
#include "engine/scene/Scene.h"
#include "physics/bodies/EdgeHandle.h"
#include "physics/bodies/NodeHandle.h"
#include "physics/glue/Edge.h"
#include "physics/world/World.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "tests/bridge/BridgeScene.h"

namespace {

using enum BridgeMaterialType;

// Bridges that players can't draw, but that a damaged or forged file can contain.
struct DamagedBridges : BridgeScene {
    DamagedBridges() { engine::SetLogPrinted(false); }
};

// 2e19 metres is so far away that its square is no longer a float. NaN must not spread to other joints.
TEST_F(DamagedBridges, AJointBeyondAllNumbersTakesItsPiecesAlong) {
    BridgeJoint& near = Joint(0.0f, 0.5f);
    Edge(Anchor(0.5f, 0.0f), near);
    Edge(Joint(2e19f, 2.5f), near, SPRING);
    Bridge::StartSimulation();
    for (int frame = 0; frame < 5; frame++) {
        Simulate(3);
        EndFrame();
    }
    for (const auto& node : KeloPhysics::World::instance()->nodeHandles)
        EXPECT_FALSE(std::isnan(node->pos().x));
}

// An edge that breaks and gets an invalid position in the same step. Whether a file can cause that depends on
// the materials' strength, so the test sets both by hand.
TEST_F(DamagedBridges, DebrisMayExplodeBeforeItHasJoinedTheWorld) {
    const BridgeEdge& beam = Edge(Anchor(0.0f, 0.0f), Joint(1.0f, 0.0f));
    Bridge::StartSimulation();
    Simulate(1);
    auto& handle = *beam.m_PhysicsEdge->handle;
    handle.solverEdge().isBroken = true;
    handle.node1->solverNode().pos.x = std::numeric_limits<float>::quiet_NaN();
    Simulate(3);
    EXPECT_TRUE(beam.m_IsBroken);
    for (const auto& node : KeloPhysics::World::instance()->nodeHandles)
        EXPECT_FALSE(std::isnan(node->pos().x));
}

TEST_F(DamagedBridges, APistonWithoutLengthBreaksInItsMiddle) {
    BridgeJoint& anchor = Anchor(1.0f, 2.0f);
    const BridgeEdge& piston = Edge(anchor, Joint(1.0f, 2.0f), HYDRAULICS);
    Bridge::StartSimulation();
    Simulate(1);
    engine::Scene::Find<Kelo::Physics::Scene::BridgeEdgeListener>()->OnEdgeBroken(
        *piston.m_PhysicsEdge->handle);
    ASSERT_EQ(BridgeJoints::m_Joints.size(), 4u);
    for (const BridgeJoint* joint : BridgeJoints::m_Joints)
        EXPECT_LT(Distance(joint->Position(), anchor.Position()), 0.01f);
}

// An edge 1000 km long would need millions of links. Long ropes and coils get fewer, longer ones.
TEST_F(DamagedBridges, RopesAndCoilsOfAnyLengthTakeBoundedMemory) {
    BridgeJoint &here = Anchor(0.0f, 0.0f), &far = Anchor(1e6f, 0.0f);
    EXPECT_LT(Edge(here, far, SPRING).m_SpringCoilVisualization->m_sharedLinkMesh->vertices.size(), 3000u);
    for (int i = 1; i <= 20; i++) Edge(Anchor(0.0f, static_cast<float>(i)), far, ROPE);
    Bridge::StartSimulation();
    Simulate(1);
    ASSERT_EQ(BridgeRopes::m_BridgeRopes.size(), 20u);
    size_t links = 0;
    for (const auto& rope : BridgeRopes::m_BridgeRopes) links += rope->m_Links.size();
    EXPECT_LT(links, 23000u);
}

TEST_F(DamagedBridges, PhasesStartSomeTimeAndLeaveNoEntryBehind) {
    const HydraulicsPhaseProxy record{std::numeric_limits<float>::quiet_NaN(), "phase", ""};
    HydraulicsPhase& phase = *HydraulicsPhases::CreatePhaseFromProxy(record);
    EXPECT_EQ(phase.m_TimeDelaySeconds, 0.0f);
    HydraulicsPhases::ApplyProxyToPhase(phase, record);
    phase.Object().DestroyNow();
    EXPECT_TRUE(HydraulicsController::Serialize().m_Phases.empty());
}

// Nodes that never joined the physics must also be removed.
TEST_F(BridgeScene, ARunStoppedBeforeItsFirstStepLeavesNothingBehind) {
    BridgeJoint& anchor = Anchor(0.0f, 0.0f);
    Edge(anchor, Joint(1.0f, 0.0f));
    Bridge::StartSimulation();
    BridgePhysics::Reset();
    EndFrame();
    EXPECT_TRUE(BridgePhysics::GetBridgePhysicsContainerTransform().Children().empty());
}

TEST_F(BridgeScene, AJointsPlaceIsNotFree) {
    Joint(1.0f, 0.0f);
    EXPECT_FALSE(BridgeJoints::SphereOverlapsJoint({1.3f, 0.0f}, 0.2f));
    EXPECT_TRUE(BridgeJoints::SphereOverlapsJoint({1.5f, 0.0f}, 0.2f));
}

}  // namespace
