#include "bridge/edges/BridgeEdges.h"

#include "bridge/Bridge.h"
#include "bridge/Budget.h"
#include "bridge/actuators/BridgeHydraulicEdgeVisualization.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "tests/bridge/BridgeScene.h"

using enum BridgeMaterialType;
using engine::Vector3;

class BridgeEdgesTest : public BridgeScene {};

TEST_F(BridgeEdgesTest, EdgesFollowTheirJointsAndHideWithThem) {
    BridgeJoint& a = Joint(0.0f, 0.0f);
    BridgeJoint& b = Joint(2.0f, 0.0f);
    BridgeEdge& edge = Edge(a, b);
    // An edge hangs on part B of each anchor and of the joint to its left, otherwise on part A.
    EXPECT_EQ(edge.m_JointAPart, SplitJointPart::B);
    EXPECT_EQ(edge.m_JointBPart, SplitJointPart::A);
    EXPECT_EQ(Edge(a, Anchor(-1.0f, 0.0f)).m_JointBPart, SplitJointPart::B);

    b.GetTransform().SetPosition({0.0f, -1.5f});
    BridgeEdges::UpdateManual();
    EXPECT_EQ(edge.GetTransform().Position(), Vector3(0.0f, -0.75f));
    EXPECT_NEAR(edge.CalculateAngle(), -90.0f, 1e-3f);
    EXPECT_NEAR(edge.m_MeshRenderer->GetTransform().Scale().x, 1.5f, 1e-5f);

    b.Object().SetActive(false);
    BridgeEdges::UpdateManual();
    EXPECT_FALSE(edge.IsActive());
    b.Object().SetActive(true);
    BridgeEdges::UpdateManual();
    EXPECT_TRUE(edge.IsActive());
    edge.ForceDisable();
    BridgeEdges::UpdateManual();
    EXPECT_FALSE(edge.IsActive());
    EXPECT_EQ(BridgeEdges::FindDisabledEdgeByJoints(&b, &a, WOOD), &edge);
}

// Files can contain anything. An edge is only created if its material, guid and joints are usable, and an
// unknown part of a joint (77) is replaced by the default.
TEST_F(BridgeEdgesTest, RecordsFromOutsideAreNeverTakenHalf) {
    BridgeJoints::Deserialize({{{0.0f, 0.0f}, false, false, "a"}, {{1.0f, 0.0f}, false, false, "b"}});
    engine::SetLogPrinted(false);
    BridgeEdges::Deserialize({{WOOD, "e", "a", "b", SplitJointPart::C, static_cast<SplitJointPart>(77)},
                              {WOOD, "e", "a", "b", {}, {}},
                              {WOOD, "f", "a", "a", {}, {}},
                              {WOOD, "g", "a", "ghost", {}, {}},
                              {static_cast<BridgeMaterialType>(50), "h", "a", "b", {}, {}}});
    EXPECT_FALSE(engine::TakeLog().empty());
    ASSERT_EQ(BridgeEdges::m_Edges.size(), 1u);
    const BridgeEdge& edge = *BridgeEdges::FindByGuid("e");
    EXPECT_EQ(edge.m_JointAPart, SplitJointPart::C);
    EXPECT_EQ(edge.m_JointBPart, SplitJointPart::A);
}

TEST_F(BridgeEdgesTest, PlacementRules) {
    BridgeJoint& a = Joint(0.0f, 0.0f);
    BridgeJoint& b = Joint(2.0f, 0.0f);
    BridgeJoint& c = Joint(4.01f, 0.0f);
    const auto can = [](const BridgeJoint& from, const BridgeJoint& to, BridgeMaterialType type) {
        return BridgeEdges::CanFormEdgeBetweenJoints(nullptr, &from, &to, type);
    };
    EXPECT_TRUE(can(a, b, WOOD));
    EXPECT_FALSE(can(b, c, WOOD));  // the joints are 2.01 m apart, and wood reaches 2 m
    EXPECT_TRUE(can(a, c, ROPE));
    EXPECT_FALSE(BridgeEdges::CanFormEdgeBetweenJoints(nullptr, &a, nullptr, WOOD));

    // Twice the budget may be spent, so $99 don't allow an edge of $200, but $100 do.
    Budget::m_CashBudget = 99;
    EXPECT_FALSE(can(a, b, WOOD));
    Budget::m_CashBudget = 100;
    EXPECT_TRUE(can(a, b, WOOD));

    // With no pieces left, a road can still replace the other kind of road, because its piece is given back.
    // This doesn't depend on the material that the player has selected.
    Edge(a, b, REINFORCED_ROAD);
    Budget::m_RoadLeft = Budget::m_WoodLeft = 0;
    EXPECT_TRUE(can(a, b, ROAD));
    EXPECT_FALSE(can(b, c, ROAD));
    EXPECT_FALSE(can(a, b, WOOD));

    EXPECT_TRUE(BridgeEdges::LineSegmentCrossesSolidEdge({1.0f, -1.0f}, {1.0f, 1.0f}, &c, nullptr));
    EXPECT_FALSE(BridgeEdges::LineSegmentCrossesSolidEdge({1.0f, -1.0f}, {1.0f, 1.0f}, &a, nullptr));
    EXPECT_EQ(BridgeEdges::GetClosestEdgeToPos({100.0f, 100.0f}), BridgeEdges::m_Edges[0]);
}

TEST_F(BridgeEdgesTest, AJointTakesThirtyTwoEdges) {
    BridgeJoint& hub = Joint(0.0f, 0.0f);
    BridgeJoint& other = Joint(1.0f, 0.0f);
    for (int i = 0; i < 32; i++)
        BridgeEdges::CreateEdge(&hub, &Joint(1.0f, static_cast<float>(i)), ROPE, "", nullptr);
    EXPECT_FALSE(BridgeEdges::CanFormEdgeBetweenJoints(nullptr, &hub, &other, ROPE));
    BridgeEdges::m_Edges[7]->ForceDisable();
    EXPECT_TRUE(BridgeEdges::CanFormEdgeBetweenJoints(nullptr, &hub, &other, ROPE));
}
