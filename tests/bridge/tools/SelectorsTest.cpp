#include "bridge/tools/movement/BridgeJointMovement.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/GameSettings.h"
#include "level/SandboxSettings.h"
#include "tests/bridge/tools/EmptyLevel.h"

using namespace engine::Driver;

namespace {

// Selectors are the small numbers at the ends of an edge that meet a split joint. They show to which part of
// the joint the edge belongs. Here both joints of an edge from (0, 0) to (2, 0) are split, and the selectors
// are half a metre from them.
class Selectors : public EmptyLevel {
  protected:
    void SetUp() override {
        EmptyLevel::SetUp();
        AddPhase("phase");
        edge = &Edge({0.0f, 0.0f}, {2.0f, 0.0f});
        for (BridgeJoint* joint : {edge->m_JointA, edge->m_JointB})
            BridgeJointPlacement::ProcessDoubleClickOnJoint(*joint);
        RunFrames();
        atAnchor = edge->m_JointSelectorA;
        atJoint = edge->m_JointSelectorB;
    }

    BridgeEdge* edge = nullptr;
    BridgeJointSelector *atAnchor = nullptr, *atJoint = nullptr;
};

TEST_F(Selectors, ATapChangesThePartOnce) {
    using enum SplitJointPart;
    TakeSounds();
    ClickAt({0.55f, 0.0f});
    EXPECT_EQ(edge->m_JointAPart, A);
    EXPECT_TRUE(atAnchor->m_Lock->IsActiveAndEnabled());
    EXPECT_FALSE(atAnchor->m_Num1->IsActiveAndEnabled());
    EXPECT_EQ(TakeSounds(), Names{"ui_build_splitJoint_change_locked"});

    SandboxSettings::m_HydraulicControllerEnabled = true;
    // With three-way joints, taps choose A, B and C in turn, otherwise A and B.
    const struct {
        bool threeWay;
        SplitJointPart next;
    } taps[] = {{false, B}, {false, A}, {true, B}, {true, C}, {true, A}};
    for (const auto& [threeWay, next] : taps) {
        SandboxSettings::m_ThreeWaySplitJointsEnabled = threeWay;
        const SplitJointPart before = edge->m_JointBPart;
        ClickAt({1.45f, 0.0f});
        EXPECT_EQ(edge->m_JointBPart, next);
        EXPECT_EQ(BridgeJointSelector::GetPrevSplitJointPart(next), before);
    }
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 2u);  // Only splitting the joints made undo steps, not the taps.
}

TEST_F(Selectors, ATapLeavesAPlacedArcAlone) {
    BridgeTrace::TurnOnTracing();
    Hold({0.0f, 0.0f}, {4.0f, 3.0f});
    Release();
    ASSERT_TRUE(BridgeTrace::IsTraceLinePlaced());
    const SplitJointPart before = edge->m_JointBPart;
    ClickAt({1.45f, 0.0f});
    EXPECT_NE(edge->m_JointBPart, before);
    EXPECT_TRUE(BridgeTrace::IsTraceLinePlaced());
    EXPECT_TRUE(BridgeTrace::IsVisible());
    // A stroke that begins on the number draws another arc.
    Hold({1.45f, 0.0f}, {4.0f, -3.0f});
    EXPECT_TRUE(BridgeTrace::TracingFollowsMouse());
    Release();
    EXPECT_TRUE(BridgeTrace::m_ArcTracer->ActiveBetweenPoints({2.0f, 0.0f}, {4.0f, -3.0f}));
}

TEST_F(Selectors, AStrokeDrawsThatBeginsOrEndsOnThem) {
    const SplitJointPart parts[] = {edge->m_JointAPart, edge->m_JointBPart};
    Draw({1.45f, 0.0f}, {1.0f, 1.5f});
    EXPECT_TRUE(EdgeAt({2.0f, 0.0f}, {1.0f, 1.5f}));
    Draw({1.0f, 1.5f}, {0.4f, 0.0f});
    EXPECT_TRUE(EdgeAt({1.0f, 1.5f}, {0.0f, 0.0f}));
    EXPECT_EQ(edge->m_JointAPart, parts[0]);
    EXPECT_EQ(edge->m_JointBPart, parts[1]);
}

TEST_F(Selectors, TheyShowFromCloseByAndPointAtTheirJoint) {
    PointAt({2.0f, 0.0f});
    EXPECT_TRUE(atJoint->m_Highlight->IsActiveAndEnabled());
    EXPECT_FALSE(atJoint->Ducked());
    EXPECT_TRUE(atAnchor->Ducked());
    PointAt({3.0f, 1.0f});
    EXPECT_FALSE(atJoint->m_Highlight->IsActiveAndEnabled());
    EXPECT_FALSE(atAnchor->Ducked());

    Key('z');
    EXPECT_FALSE(atJoint->IsActiveAndEnabled());
    Key('y');
    EXPECT_TRUE(atJoint->IsActiveAndEnabled());
    LookAt({}, GameSettings::MaxOrthographicSizeToShowSplitJointNumbers());
    EXPECT_FALSE(atJoint->IsActiveAndEnabled());
}

// A selector that would overlap another one moves aside, until they are about 0.25 metres apart. On a short
// edge it is in the middle.
TEST_F(Selectors, TheyMakeRoomForEachOther) {
    const auto place = [](const BridgeJointSelector* selector) {
        return selector->GetTransform().Position();
    };
    const BridgeEdge& close = Edge({2.0f, 0.0f}, {0.2f, 0.6f});
    EXPECT_EQ(place(atJoint), engine::Vector3(1.5f, 0.0f));
    EXPECT_NEAR(Distance(place(close.m_JointSelectorA), place(atJoint)), 0.255f, 0.005f);
    const BridgeEdge& tiny = Edge({2.0f, 0.0f}, {2.8f, 0.0f});
    EXPECT_EQ(place(tiny.m_JointSelectorA), engine::Vector3(2.4f, 0.0f));

    BridgeJointMovement::SelectJoint(*tiny.m_JointB);
    EXPECT_EQ(BridgeJointSelectors::GetMovingSelector(), tiny.m_JointSelectorA.Get());
}

// At 3e38 metres a float is so coarse that moving a selector by a step doesn't change its position. Looking
// for room must still end.
TEST_F(Selectors, TheyGiveUpAtAJointOfADamagedBridge) {
    BridgeJoints::CreateJoint({3e38f, 0.0f}, "far")->m_IsSplit = true;
    const BridgeEdge& one = Edge({2.0f, 1.0f}, {3e38f, 0.0f});
    const BridgeEdge& other = Edge({2.0f, -1.0f}, {3e38f, 0.0f});
    EXPECT_TRUE(one.m_JointSelectorB->IsActiveAndEnabled());
    EXPECT_TRUE(other.m_JointSelectorB->IsActiveAndEnabled());
}

// An experiment for developers: only the joint under the pointer shows its selectors, for half a second
// longer.
TEST_F(Selectors, OnTrialTheyFollowThePointer) {
    BridgeJointSelectors::m_DebugSplitJointHoverTest = true;
    PointAt({2.0f, 0.0f});
    EXPECT_TRUE(atJoint->IsActiveAndEnabled());
    EXPECT_FALSE(atAnchor->IsActiveAndEnabled());
    PointAt({5.0f, 0.0f});
    RunSeconds(0.4);
    EXPECT_TRUE(atJoint->IsActiveAndEnabled());
    RunSeconds(0.2);
    EXPECT_FALSE(atJoint->IsActiveAndEnabled());
    engine::Input::ReportKey(engine::KeyCode::A, true);
    RunFrames();
    EXPECT_TRUE(atJoint->IsActiveAndEnabled());
    EXPECT_TRUE(atAnchor->IsActiveAndEnabled());
}

}  // namespace
