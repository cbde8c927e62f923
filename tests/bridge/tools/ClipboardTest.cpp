#include <algorithm>

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/tools/clipboard/ClipboardEdge.h"
#include "bridge/tools/clipboard/ClipboardJoint.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "engine/scene/Transform.h"
#include "foundation/Localize.h"
#include "input/Bindings.h"
#include "sim/GameStateSim.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "view/GameUIBase.h"

using namespace engine::Driver;

namespace {

class Clipboard : public EmptyLevel {
  protected:
    static void Copy(std::initializer_list<BridgeEdge*> edges) {
        ShowGrid();
        for (BridgeEdge* edge : edges) BridgeSelectionSet::SelectEdge(edge);
        Key('c');
    }
    // Drags the copy, which can be taken anywhere in the level, from an empty place.
    static void Shift(Vector2 offset) { Drag({3.0f, -1.0f}, Vector2(3.0f, -1.0f) + offset); }
    static void Paste() { ASSERT_EQ(Click("Clipboard/Paste"), ""); }
    static const ClipboardJoint& Copied(size_t number) { return *ClipboardManager::GetJoints().at(number); }
};

TEST_F(Clipboard, ACopyIsPastedBesideOrOverItsSource) {
    Copy({&Edge({0.0f, 0.0f}, {2.0f, 0.0f})});
    // A copy first appears half a metre above its source and to the right.
    Paste();
    EXPECT_TRUE(EdgeAt({0.5f, 0.5f}, {2.5f, 0.5f}));
    EXPECT_EQ(LastStep(), (Actions{CREATE_JOINT, CREATE_JOINT, CREATE_EDGE}));

    // Back over its source, each joint of the copy merges with an existing one.
    Shift({-0.5f, -0.5f});
    EXPECT_TRUE(Copied(0).WillMerge());
    EXPECT_TRUE(Copied(1).WillMerge());
    Paste();
    EXPECT_EQ(LastStep(), (Actions{DELETE_EDGE, CREATE_EDGE}));
    EXPECT_EQ(NumEdges(), 2);
    EXPECT_TRUE(Shows("This piece is already there"));
}

TEST_F(Clipboard, APasteThatWasTakenBackCanBeMadeAgain) {
    Copy({&Edge({0.0f, 0.0f}, {2.0f, 0.0f})});
    Paste();
    Key('z');
    EXPECT_EQ(NumEdges(), 1);
    EXPECT_FALSE(Copied(0).WillMerge());
    EXPECT_FALSE(Copied(0).IsBad());
    Paste();
    EXPECT_TRUE(EdgeAt({0.5f, 0.5f}, {2.5f, 0.5f}));
    EXPECT_EQ(LastStep(), (Actions{CREATE_JOINT, CREATE_JOINT, CREATE_EDGE}));
    Key('z');
    Key('y');
    EXPECT_TRUE(Copied(0).WillMerge());
    EXPECT_TRUE(Copied(1).WillMerge());
}

TEST_F(Clipboard, ItSnapsToAJointAndLeavesOutWhatDoesNotFit) {
    Edge({4.1f, 2.0f}, {6.25f, 2.0f}, STEEL);
    Copy({&Edge({0.0f, 0.0f}, {2.0f, 0.0f})});
    Shift({3.5f, 1.5f});
    // Both ends are near enough to a joint to merge. But these joints are 2.15 m apart, too far for wood, so
    // only the nearer end merges.
    EXPECT_EQ(Copied(0).Position(), Vector2(4.1f, 2.0f));
    EXPECT_TRUE(Copied(0).WillMerge());
    EXPECT_TRUE(Copied(1).IsBad());
    TakeSounds();
    Paste();
    EXPECT_TRUE(WasSoundPlayed("ui_error"));
    EXPECT_TRUE(BridgeUndo::m_Stack.empty());

    ClipboardManager::SetContainerPosition({-20.0f, 1.0f});  // the left end is in the bank
    ClipboardManager::AlignClipboardAnchors();
    EXPECT_TRUE(Copied(0).IsBad());
    EXPECT_FALSE(Copied(1).IsBad());
    Paste();
    EXPECT_EQ(NumJoints(), 3);
}

// The copy is dragged to 0.25 m to the left of where it fits. It moves on to the joints of the road at once,
// so that the player sees before the release what it leads to.
TEST_F(Clipboard, OneStepOfTheGridBesideTheBridgeItGoesOnToWhereItFits) {
    Edge({0.0f, 2.0f}, {2.0f, 2.0f}, ROAD);
    Copy({&Edge({0.0f, 0.0f}, {1.0f, 1.0f}), &Edge({1.0f, 1.0f}, {2.0f, 0.0f})});
    Hold({3.0f, -1.0f}, {2.75f, 0.5f});
    for (int i = 0; i < 2; i++) {
        EXPECT_EQ(std::ranges::count_if(ClipboardManager::GetJoints(), &ClipboardJoint::WillMerge), 2) << i;
        Release();
    }
    Paste();
    EXPECT_TRUE(EdgeAt({0.0f, 2.0f}, {1.0f, 3.0f}));
    EXPECT_TRUE(EdgeAt({1.0f, 3.0f}, {2.0f, 2.0f}));
}

TEST_F(Clipboard, EachEdgeNeedsItsOwnMaterial) {
    Copy({&Edge({0.0f, 0.0f}, {2.0f, 0.0f}), &Edge({2.0f, 0.0f}, {4.0f, 0.0f})});
    Edge({0.0f, 2.0f}, {2.0f, 2.0f}, ROAD);
    Bridge::m_BuildMaterialType = ROAD;
    Budget::m_WoodBudget = 2;
    Shift({-0.5f, 1.5f});
    Paste();
    EXPECT_TRUE(BridgeUndo::m_Stack.empty());
    EXPECT_FALSE(ClipboardManager::HasMaterialToPasteEdge(WOOD));
    Budget::m_WoodBudget = 3;
    Paste();
    EXPECT_EQ(LastStep(), (Actions{DELETE_EDGE, CREATE_EDGE}));
    EXPECT_FALSE(JointAt({4.0f, 2.0f}));

    // $600 are spent. The limit is twice the budget, $800, so only one more edge of $200 fits.
    Budget::m_CashBudget = 400;
    RunFrames();
    EXPECT_TRUE(ClipboardManager::CanAffordToPasteEdge(*JointAt({}), *JointAt({2.0f, 0.0f}), WOOD));
    EXPECT_FALSE(ClipboardManager::CanAffordToPasteEdge(*JointAt({}), *JointAt({4.0f, 0.0f}), WOOD));
}

TEST_F(Clipboard, WhatCannotBePaidIsMarkedBeforeAndNamedAfter) {
    Copy({&Edge({0.0f, 0.0f}, {2.0f, 0.0f}), &Edge({2.0f, 0.0f}, {4.0f, 0.0f}),
          &Edge({4.0f, 0.0f}, {6.0f, 0.0f})});
    // Three pieces are built, so only one of the three copies can be paid.
    Budget::m_WoodBudget = 4;
    Shift({0.0f, 1.5f});
    const auto& edges = ClipboardManager::GetEdges();
    EXPECT_EQ(std::ranges::count_if(edges, [](const ClipboardEdge* edge) { return edge->IsBad(); }), 2);
    EXPECT_FALSE(Copied(1).IsBad());
    EXPECT_TRUE(Copied(3).IsBad());
    TakeSounds();
    Paste();
    EXPECT_TRUE(WasSoundPlayed("ui_build_paste"));
    EXPECT_TRUE(Shows("1 of 3 pieces are in place\nWood: all used up"));
    EXPECT_EQ(NumEdges(), 4);
    EXPECT_EQ(NumJoints(), 5);
    EXPECT_TRUE(ClipboardManager::ReadyToPaste());
    Paste();
    EXPECT_EQ(NumEdges(), 4);
    Shift({0.0f, 1.0f});
    Paste();
    EXPECT_TRUE(Shows(GameUIBase::MarkupForRed("Wood: all used up")))
        << "nothing was pasted, so it should be red";
    Shift({0.0f, -1.0f});

    Budget::m_WoodBudget = 9;
    Budget::m_CashBudget = 500;  // $800 are spent, and the limit is twice the budget, $1000
    Shift({0.0f, 1.0f});
    Paste();
    const std::string failures = "1 of 3 pieces are in place\nNobody pays more than twice the budget";
    EXPECT_TRUE(Shows(failures));
    EXPECT_EQ(NumEdges(), 5);

    // Whatever the player does next takes the words back.
    Key('z');
    RunFrames();
    EXPECT_FALSE(Shows(failures));
    Paste();
    EXPECT_TRUE(Shows(failures));
    Touch(1, {0.0f, 4.0f}, true);
    EXPECT_FALSE(Shows(failures));
}

TEST_F(Clipboard, ItTurnsByWholeDegreesAndMirrorsAboutItsOwnAxes) {
    Copy({&Edge({0.0f, 0.0f}, {2.0f, 0.0f})});
    Shift({4.5f, 0.5f});
    // "e" turns the copy right by one degree. Held, the button on the screen turns it by 45 degrees a second,
    // after a delay of 0.3 seconds.
    Key('e');
    EXPECT_NEAR(ClipboardManager::GetRotationDegrees(), 359.0f, 1e-3f);
    ASSERT_EQ(MoveOver("Clipboard/RotateLeft"), "");
    Press();
    RunSeconds(1.3);
    Release();
    EXPECT_NEAR(ClipboardManager::GetRotationDegrees(), 45.0f, 1.01f);

    // At 90 degrees the copy stands upright above (6, 0). "v" and "f" mirror it along its own axes, so "f"
    // swaps top and bottom.
    ClipboardManager::Rotate(90.0f - ClipboardManager::GetRotationDegrees());
    EXPECT_NEAR(Distance(Copied(0).Position(), {6.0f, 0.0f}), 0.0f, 1e-4f);
    Key('v');
    EXPECT_NEAR(Distance(Copied(0).Position(), {6.0f, 0.0f}), 0.0f, 1e-4f);
    Key('f');
    EXPECT_NEAR(Distance(Copied(0).Position(), {6.0f, 2.0f}), 0.0f, 1e-4f);
    EXPECT_TRUE(ClipboardManager::IsFlippedHorizontally());
}

// Both levels have a drawbridge that opens at `middle`. Deletes its right half, and replaces it by a mirrored
// copy of the left one.
TEST_F(Clipboard, AMirroredHalfOpensWithItsOriginal) {
    for (const auto& [level, middle] : {std::pair("3-04", Vector2(7.0f, 6.0f)), {"3-C4", {10.0f, 6.0f}}}) {
        OpenLevelWithBridge(level);
        const auto selectBeside = [&](float side) {
            for (BridgeEdge* edge : BridgeEdges::m_Edges)
                if (edge->IsActive() && side * (edge->GetTransform().Position().x - middle.x) > 0.0f)
                    BridgeSelectionSet::SelectEdge(edge);
        };
        selectBeside(1.0f);
        Key('d');
        selectBeside(-1.0f);
        Key('c');
        Key('f');
        const ClipboardJoint* joined =
            ClipboardManager::FindClipboardJointMatchingSourceJoint(JointAt(middle));
        const Vector2 aside(3.0f, 3.0f);
        Drag(aside, aside + middle - joined->Position());
        Paste();
        for (const BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(JointAt(middle)))
            EXPECT_EQ(edge->m_JointA == JointAt(middle) ? edge->m_JointAPart : edge->m_JointBPart,
                      edge->GetTransform().Position().x < middle.x ? SplitJointPart::A : SplitJointPart::B);
        EXPECT_EQ(TryBridge(), Outcome::Passed) << level;
        EXPECT_EQ(GameStateSim::m_NumBridgeBreaks, 0) << level;
    }
}

// At the split joint (4, 0) the mirrored half has to be on the other part of the joint, so that both can
// open.
TEST_F(Clipboard, OnlyTheMirroredCopyHoldsOnToTheOtherPart) {
    AddPhase("1");
    BridgeEdge& edge = Edge({2.5f, 1.0f}, {4.0f, 0.0f});
    edge.m_JointB->Split();
    const std::tuple<char, Vector2, SplitJointPart> copies[] = {{'f', {5.5f, 1.0f}, SplitJointPart::B},
                                                                {'v', {2.5f, -1.0f}, SplitJointPart::A}};
    for (const auto& [key, end, part] : copies) {
        Copy({&edge});
        Key(key);
        const ClipboardJoint* joined = ClipboardManager::FindClipboardJointMatchingSourceJoint(edge.m_JointB);
        Shift(Vector2(4.0f, 0.0f) - joined->Position());
        Paste();
        const BridgeEdge* pasted = EdgeAt(end, {4.0f, 0.0f});
        ASSERT_TRUE(pasted) << key;
        EXPECT_EQ(pasted->m_JointBPart, part) << key;
        Key('z');
    }
}

TEST_F(Clipboard, WhoThrowsAwayWhatHeCutIsToldHowToGetItBack) {
    const std::string words = Bindings::ReplaceTags(Localize::Get("UI_CUT_PIECES_ARE_GONE"));
    Edge({0.0f, 0.0f}, {2.0f, 0.0f});
    for (const char* button : {"Clipboard/Close", "RoadButton", "EraseButton"}) {
        BridgeSelectionSet::SelectEdge(EdgeAt({0.0f, 0.0f}, {2.0f, 0.0f}));
        Key('x');
        ASSERT_EQ(Click(button), "");
        EXPECT_TRUE(Shows(words)) << button;
        Key('z');
        EXPECT_FALSE(Shows(words)) << button;
        ASSERT_EQ(NumEdges(), 1) << button;
    }
    // Nothing is lost if the pieces are in the bridge again.
    BridgeSelectionSet::SelectEdge(EdgeAt({0.0f, 0.0f}, {2.0f, 0.0f}));
    Key('x');
    Paste();
    ASSERT_EQ(Click("Clipboard/Close"), "");
    EXPECT_FALSE(Shows(words));
}

// By default pistons and split joints take part in every phase. Here they are taken out of the second one.
TEST_F(Clipboard, WhatIsCutKeepsItsSettingsAndItsPhases) {
    HydraulicsPhase* phases[] = {&AddPhase("1"), &AddPhase("2"), &AddPhase("3")};
    BridgeEdge& hydraulics = Edge({0.0f, 0.0f}, {2.0f, 0.0f}, HYDRAULICS);
    BridgeEdge& spring = Edge({2.0f, 0.0f}, {4.0f, 0.0f}, SPRING);
    Pistons::GetPistonOnEdge(&hydraulics)->m_Slider->SetNormalizedValue(0.8f);
    spring.m_SpringCoilVisualization->m_Slider->SetNormalizedValue(0.3f);
    hydraulics.m_JointB->Split();
    hydraulics.m_JointBPart = SplitJointPart::C;
    HydraulicsController::TogglePiston(phases[1], Pistons::GetPistonOnEdge(&hydraulics));
    HydraulicsController::ToggleSplitJoint(phases[1], hydraulics.m_JointB);

    BridgeSelectionSet::SelectJointAndConnectedEdges(hydraulics.m_JointB);
    Key('x');
    EXPECT_EQ(NumEdges(), 0);
    Paste();
    const BridgeEdge* pasted = EdgeAt({0.5f, 0.5f}, {2.5f, 0.5f});
    const Piston* piston = Pistons::GetPistonOnEdge(pasted);
    ASSERT_TRUE(piston);
    EXPECT_EQ(piston->m_Slider->GetNormalizedValue(), 0.8f);
    EXPECT_EQ(pasted->m_JointBPart, SplitJointPart::C);
    EXPECT_EQ(EdgeAt({2.5f, 0.5f}, {4.5f, 0.5f})->m_SpringCoilVisualization->m_Slider->GetNormalizedValue(),
              0.3f);
    for (const HydraulicsPhase* phase : phases) {
        EXPECT_EQ(HydraulicsController::PhaseAffectsPiston(phase, piston), phase != phases[1]);
        EXPECT_EQ(HydraulicsController::PhaseAffectsSplitJoint(phase, pasted->m_JointB), phase != phases[1]);
    }
}

}  // namespace
