#include "bridge/joints/BridgeJoints.h"

#include "bridge/Bridge.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJointFlash.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/core/Log.h"
#include "engine/core/Time.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/sound/Sound.h"
#include "level/shapes/CustomShapes.h"
#include "tests/bridge/BridgeScene.h"

using enum SplitJointPart;
using enum SplitJointState;

class BridgeJointsTest : public BridgeScene {};

TEST_F(BridgeJointsTest, DestroyedJointsStayListedUntilTheFrameEnds) {
    Anchor(0.0f, 0.0f);
    Anchor(5.0f, 0.0f);
    BridgeJoint& first = Joint(1.0f, 1.0f);
    Joint(2.0f, 1.0f);
    Joint(3.0f, 1.0f);
    const std::string guid = first.m_Guid;
    BridgeJoints::DestroyAllExceptAnchors();
    EXPECT_EQ(BridgeJoints::m_Joints.size(), 5u);
    EXPECT_EQ(BridgeJoints::GetNumActiveNonAnchorJoints(), 0);
    EXPECT_EQ(BridgeJoints::FindByGuid(guid), nullptr);
    EndFrame();
    EXPECT_EQ(BridgeJoints::m_Joints.size(), 2u);
}

TEST_F(BridgeJointsTest, PlacementAsksForActiveJointsOnly) {
    BridgeJoint& anchor = Anchor(0.0f, 0.0f);
    BridgeJoint& joint = Joint(1.0f, 0.0f);
    // both are equally far away, so the older one wins
    EXPECT_EQ(BridgeJoints::FindClosestJoint({0.5f, 0.0f}), &anchor);
    // Joints need a distance of at least 0.4 metres, their diameter.
    EXPECT_EQ(BridgeJoints::GetJointAtPoint({1.004f, 0.0f}), &joint);
    EXPECT_FALSE(
        BridgeJoints::CanCreateJointAtPosition({1.3f, 0.0f}, {1.3f, 0.0f}, BridgeMaterialType::WOOD));
    EXPECT_TRUE(
        BridgeJoints::CanCreateJointAtPosition({1.41f, 0.0f}, {1.41f, 0.0f}, BridgeMaterialType::WOOD));
    EXPECT_EQ(BridgeJoints::CollectJointsInRect({1.1f, -1.0f, 2.0f, 2.0f}),
              std::vector<BridgeJoint*>{&joint});
    joint.Object().SetActive(false);
    EXPECT_TRUE(BridgeJoints::CanCreateJointAtPosition({1.3f, 0.0f}, {1.3f, 0.0f}, BridgeMaterialType::WOOD));
    EXPECT_EQ(BridgeJoints::FindByGuid(joint.m_Guid), &joint);
}

TEST_F(BridgeJointsTest, ShapesOfTheLevelKeepJointsAndRoadsAway) {
    using enum BridgeMaterialType;
    CustomShapeProxy square;
    square.m_PointsLocalSpace = {{0.0f, 0.0f}, {1.0f, 0.0f}, {1.0f, 1.0f}, {0.0f, 1.0f}};
    square.m_CollidesWithRoad = square.m_CollidesWithNodes = true;
    CustomShape& shape = *CustomShapes::CreateCustomShapeFromProxy(square);
    const auto can = [](engine::Vector3 to, engine::Vector3 from, BridgeMaterialType material) {
        return BridgeJoints::CanCreateJointAtPosition(to, from, material);
    };
    const engine::Vector3 left(-1.0f, 0.5f), right(2.0f, 0.5f), inside(0.5f, 0.5f);
    EXPECT_FALSE(can(inside, left, WOOD));
    EXPECT_FALSE(can(right, left, ROAD));
    EXPECT_TRUE(can(right, left, WOOD));
    EXPECT_TRUE(can(right, right, ROAD));
    shape.m_CollidesWithRoad = false;
    EXPECT_TRUE(can(right, left, ROAD));
    shape.m_CollidesWithNodes = false;
    EXPECT_TRUE(can(inside, left, ROAD));
}

TEST_F(BridgeJointsTest, RemovingAnAnchorTakesWhatHungOnItAlone) {
    BridgeJoint& left = Anchor(0.0f, 0.0f);
    BridgeJoint& right = Anchor(4.0f, 0.0f);
    BridgeJoint& lonely = Joint(0.0f, 1.5f);
    BridgeJoint& held = Joint(3.0f, 1.5f);
    Edge(left, lonely);
    Edge(right, held);
    Edge(lonely, left);
    BridgeUndo::m_Stack.resize(3);
    std::vector<BridgeJoint*> removed{&left};
    BridgeJoints::DestroyAnchors(removed);
    EXPECT_EQ(removed, (std::vector<BridgeJoint*>{&left, &lonely}));
    EXPECT_FALSE(BridgeUndo::CanUndo());
    EndFrame();
    EXPECT_EQ(BridgeJoints::m_Joints, (std::vector<BridgeJoint*>{&right, &held}));
    EXPECT_EQ(BridgeEdges::m_Edges.size(), 1u);
}

// The anchor moves as if in the level editor. One edge then is longer than wood can be, and disappears.
TEST_F(BridgeJointsTest, WhatNoLongerReachesItsAnchorGoes) {
    BridgeJoint& anchor = Anchor(0.0f, 0.0f);
    BridgeJoint& far = Joint(0.0f, 2.0f);
    BridgeEdge& kept = Edge(anchor, Joint(2.0f, 0.0f));
    Edge(anchor, far);
    anchor.GetTransform().SetPosition({0.5f, 0.0f});
    Bridge::Sanitize();
    EXPECT_FALSE(far.IsActive());
    EXPECT_EQ(BridgeEdges::GetEdgesConnectedToJoint(&anchor), std::vector{&kept});
}

TEST_F(BridgeJointsTest, RecordsFromOutsideAreNeverTakenHalf) {
    // A second joint with the guid "a", and one without a valid position, are left out.
    const float nan = std::numeric_limits<float>::quiet_NaN();
    engine::SetLogPrinted(false);
    BridgeJoints::Deserialize({{{1.0f, 1.0f}, false, true, "a"},
                               {{2.0f, 1.0f}, false, false, "a"},
                               {{nan, 1.0f}, false, false, "b"},
                               {{3.0f, 1.0f}, true, true, "c"}});
    EXPECT_EQ(engine::TakeLog().size(), 2u);
    ASSERT_EQ(BridgeJoints::m_Joints.size(), 2u);
    EXPECT_TRUE(BridgeJoints::FindByGuid("a")->m_IsSplit);
    // Whether an anchor is split is stored with the bridge, not with the level.
    EXPECT_EQ(BridgeJoints::SerializeAnchorsForBridge()[0].m_IsSplit, true);
    EXPECT_EQ(BridgeJoints::SerializeAnchors()[0].m_IsSplit, false);
}

// An edge hangs on one of the parts A, B and C of a split joint. In the hydraulics controller the player
// clicks on the parts that should come apart.
TEST_F(BridgeJointsTest, ClicksOnPartsChooseWhatComesApart) {
    BridgeJoint& joint = Joint(0.0f, 0.0f);
    joint.Split();
    const struct {
        SplitJointPart click;
        SplitJointState expected;
    } clicks[] = {{A, NONE_SPLIT}, {B, B_SPLIT_ONLY}, {C, ALL_SPLIT},
                  {C, NONE_SPLIT}, {C, C_SPLIT_ONLY}, {C, NONE_SPLIT}};
    for (const auto& [click, expected] : clicks) {
        joint.SelectSplitPart(click);
        EXPECT_EQ(joint.m_SplitJointState, expected);
    }
    // Without an edge on part C, the joint only has the parts A and B.
    BridgeEdge& edge = Edge(joint, Joint(1.0f, 1.0f));
    EXPECT_FALSE(joint.IsThreeWaySplitJoint());
    edge.m_JointAPart = C;
    EXPECT_TRUE(joint.IsThreeWaySplitJoint());
    joint.RefreshCap();
    EXPECT_TRUE(joint.m_CapMeshTriple->IsActive());
    EXPECT_FALSE(joint.m_CapMeshDouble->IsActive());
    joint.ShowThreeWaySplitUI();
    joint.UnSplit();
    EXPECT_TRUE(joint.m_CapMeshSingle->IsActive());
    EXPECT_FALSE(joint.m_CapMeshTriple->IsActive());
    EXPECT_TRUE(joint.m_Icon->IsActive());
    EXPECT_FALSE(joint.m_Split3->IsActive());
}

TEST_F(BridgeJointsTest, AJointThatWasPutTogetherFlashes) {
    BridgeJoint& joint = Joint(0.0f, 0.0f);
    BridgeJointFlash& flash = *joint.m_BridgeJointFlash;
    const engine::MeshRenderer& cap = *joint.m_CapMeshRendererSingle;
    const auto own = cap.m_Material;
    const auto pass = [](double seconds) {
        engine::Time::BeginFrame(seconds);
        BridgeJoints::UpdateFlashingJoints();
    };
    // A flash fades from yellow to black within 0.4 seconds, so after 0.2 half of the yellow is left.
    // Flashing again restarts it, without a second sound.
    engine::Time::SetMaxFrameTime(1.0f);
    flash.Flash();
    pass(0.2);
    EXPECT_NEAR(cap.m_Material->m_EmissionColor.g, 0.5f * 235.0f / 255.0f, 1e-3f);
    flash.Flash();
    pass(0.39);
    EXPECT_NE(cap.m_Material, own);
    pass(0.02);
    EXPECT_EQ(cap.m_Material, own);
    EXPECT_FALSE(flash.IsFlashing());
    EXPECT_EQ(engine::Sound::TakePlayed().size(), 1u);
}
