#include <functional>

#include "bridge/BridgeSave.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/ArcTracerHandle.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Element.h"
#include "foundation/Localize.h"
#include "game/build/GameStateBuild.h"
#include "game/input/GameStateCommonInput.h"
#include "level/Sandbox.h"
#include "online/workshop/WorkshopSubmit.h"
#include "records/level/SandboxLayoutData.h"
#include "saves/RecoveryCopy.h"
#include "saves/SandboxLayout.h"
#include "saves/slots/BridgeSaveSlots.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "ui/GameUI.h"
#include "ui/build/tooltips/ToolTip.h"

using namespace engine::Driver;

namespace {

class Trace : public EmptyLevel {
  protected:
    static ArcTracer& Arc() { return *BridgeTrace::m_ArcTracer; }
    // Draws an arc from the anchor (0, 0) to `end`, and places it.
    static void PlaceArc(Vector2 end) {
        ShowGrid();
        BridgeTrace::TurnOnTracing();
        Hold({0.0f, 0.0f}, end + Vector2(0.05f, 0.0f));
        PointAt(end);  // the arc's handles follow the pointer one movement late
        Release();
    }
    // Positions of the two handles, each relative to its end of the arc.
    static void ExpectHandles(Vector2 a, Vector2 b) {
        EXPECT_NEAR(Distance(Arc().handleA->GetHandlePosition(), a), 0.0f, 1e-3f);
        EXPECT_NEAR(Distance(Arc().handleB->GetHandlePosition(), b), 0.0f, 1e-3f);
    }
    // `place` is where the arc couldn't be filled any further. The words are red if nothing was built at all.
    static void ExpectFailure(const char* key, Vector2 place, bool isAnythingBuilt) {
        const std::string plain = Localize::Get(key),
                          words = isAnythingBuilt ? plain : GameUI::MarkupForRed(plain);
        EXPECT_TRUE(RunUntil([&] { return Shows(words); }, 1.0)) << words;
        EXPECT_TRUE(WasSoundPlayed("ui_error"));
        EXPECT_TRUE(BridgeTrace::m_ErrorParticleSystem->IsPlaying());
        const Vector2 shown = BridgeTrace::m_ErrorParticleSystem->GetTransform().Position().XY();
        EXPECT_NEAR(Distance(shown, place), 0.0f, 0.01f);
    }
};

TEST_F(Trace, AnArcIsDrawnFromAJointAndBulgesUpwards) {
    // An arc this short isn't accepted.
    PlaceArc({0.25f, 0.25f});
    EXPECT_TRUE(WasSoundPlayed("ui_error"));
    EXPECT_FALSE(BridgeTrace::IsTraceLinePlaced());
    EXPECT_FALSE(BridgeTrace::IsVisible());

    PlaceArc({10.0f, 0.0f});
    EXPECT_TRUE(BridgeTrace::IsTraceLinePlaced());
    EXPECT_TRUE(Arc().ActiveBetweenPoints({10.0f, 0.0f}, {}));
    ExpectHandles({3.0f, 2.4f}, {-3.0f, 2.4f});
    // The length of the Bezier curve through these handles. A straight line would be 10 metres.
    EXPECT_NEAR(Arc().GetArcLength(), 10.8346f, 1e-3f);
    EXPECT_TRUE(Shows("10.83 m"));
    Key('f');
    ExpectHandles({3.0f, -2.4f}, {-3.0f, -2.4f});
    Key('s');
    EXPECT_TRUE(Arc().IsStraightLine());
    PressKey(engine::KeyCode::Escape);
    EXPECT_FALSE(BridgeTrace::IsVisible());
    EXPECT_FALSE(BridgeTrace::IsTracingActive());
}

TEST_F(Trace, HandlesAreDraggedTogetherOrAlone) {
    PlaceArc({10.0f, 0.0f});
    Hold({3.0f, 2.4f}, {4.0f, 2.0f});
    EXPECT_TRUE(BridgeTrace::IsDraggingHandles());
    EXPECT_FALSE(GameStateCommonInput::AllowedToPanCamera(false));
    Release();
    ExpectHandles({4.0f, 2.0f}, {-4.0f, 2.0f});
    Key('l');
    Drag({6.0f, 2.0f}, {2.0f, 0.0f});
    // handles are at most half as long as the line between the arc's ends
    ExpectHandles({4.0f, 2.0f}, {-5.0f, 0.0f});
    EXPECT_FALSE(Arc().dragging);
    // Each change of the shape begins with its default curve.
    Key('s');
    EXPECT_TRUE(Arc().IsStraightLine());
    Key('s');
    ExpectHandles({3.0f, 2.4f}, {-3.0f, 2.4f});
}

TEST_F(Trace, ThePenSnapsToAPlacedArcWithinItsReach) {
    PlaceArc({10.0f, 0.0f});
    BridgeTrace::TurnOffTracing();
    Draw({0.0f, 0.0f}, {3.0f, 1.5f});
    const BridgeJoint& joint = *BridgeJoints::m_Joints.back();
    // A piece of road is 2 m long at most.
    EXPECT_NEAR(joint.Position().Length(), 1.99f, 0.011f);
    EXPECT_NEAR(Distance(Arc().ClosestPointOnLineTo(joint.Position(), {}, 9.0f).XY(), joint.Position().XY()),
                0.0f, 1e-3f);
}

TEST_F(Trace, AFillIsOneStepAndAppearsJointByJoint) {
    Edge({40.0f, 0.0f}, {41.0f, 0.0f});
    LookAt({20.0f, 0.0f}, 14.0f);
    BridgeTrace::m_Shape = ArcShape::FLAT;
    PlaceArc({40.0f, 0.0f});
    Key('0');
    // 40 metres in pieces of 2 metres: 19 new joints and 20 edges. One more appears every 0.1 seconds.
    EXPECT_EQ(LastStep().size(), 19u + 20u);
    EXPECT_EQ(NumEdges(), 1);
    RunSeconds(0.25);
    EXPECT_EQ(NumEdges(), 3);

    // Leaving the level in the middle still saves the whole chain.
    GameStateBuild::Exit(GameState::MAIN_MENU);
    EXPECT_EQ(BridgeSave::Serialize().m_BridgeEdges.size(), 21u);
    for (size_t i = 1; i < BridgeEdges::m_Edges.size(); i++)
        EXPECT_NEAR(BridgeEdges::m_Edges[i]->GetLength(), 2.0f, 1e-4f);
}

TEST_F(Trace, TheLengthOfAFlatArcCoversNoneOfItsJoints) {
    BridgeTrace::m_Shape = ArcShape::FLAT;
    PlaceArc({10.0f, 0.0f});
    BridgeTrace::Fill(2.0f);
    RunSeconds(1.0);
    EXPECT_TRUE(Shows("10.00 m"));
    const engine::Rect box = GameUI::m_Instance->m_TraceLineToolTip->m_RectTransform->PixelRect();
    const Vector2 half(0.2f, 0.2f);
    for (const BridgeJoint* joint : BridgeJoints::m_Joints) {
        const Vector2 place = joint->Position().XY();
        EXPECT_FALSE(box.Overlaps(engine::Rect::FromCorners(OnScreen(place - half), OnScreen(place + half))));
    }
}

// The arc takes six pieces, but there are only five. Saving at any moment shows the rest of the fill at once,
// and the player still learns why it stops.
TEST_F(Trace, WhatIsSavedDuringAFillIsWholeAndItsEndIsExplained) {
    BridgeTrace::m_Shape = ArcShape::FLAT;
    PlaceArc({12.0f, 0.0f});
    Budget::m_WoodBudget = Budget::m_WoodLeft = 5;
    const auto saveBridge = [] {
        BridgeSaveSlotData slot;
        BridgeSaveSlots::StoreCurrentBridge(slot);
        EXPECT_EQ(slot.m_Budget, 1000);
    };
    const auto saveLevel = [] {
        ASSERT_TRUE(SandboxLayout::Save("id.layout", "Arc"));
        const auto saved = SandboxLayout::Load(SandboxLayout::GetSavePath(), "Arc");
        EXPECT_EQ(saved->m_Bridge.m_BridgeEdges.size(), 5u);
    };
    const auto copyLevel = [] {
        Sandbox::m_UnsavedChanges = true;
        RecoveryCopy::WriteLevel();
    };
    const std::function<void()> saves[] = {saveBridge, saveLevel, copyLevel};
    for (const auto& save : saves)
        for (const double seconds : {0.0, 0.55}) {  // while the pieces appear, and just before the words
            SCOPED_TRACE(std::to_string(&save - saves) + " after " + std::to_string(seconds));
            BridgeTrace::Fill(2.0f);
            RunSeconds(seconds);
            save();
            EXPECT_EQ(NumEdges(), 5);
            ExpectFailure("TRACE_OUT_OF_MATERIAL", {10.0f, 0.0f}, true);
            save();
            EXPECT_TRUE(BridgeTrace::m_ErrorParticleSystem->IsPlaying());
            RunSeconds(4.0);
            Key('z');
        }
}

// The player draws to the chain's joint at (6, 0) before it has appeared. All of the chain then appears at
// once.
TEST_F(Trace, WhoBuildsOnMeanwhileFindsTheWholeChain) {
    BridgeTrace::m_Shape = ArcShape::FLAT;
    PlaceArc({8.0f, 0.0f});
    BridgeTrace::TurnOffTracing();
    Edge({8.0f, 0.0f}, {7.0f, 1.0f});
    BridgeTrace::Fill(2.0f);
    Drag({7.0f, 1.0f}, {6.0f, 0.0f});
    EXPECT_FALSE(BridgeTrace::IsFilling());
    EXPECT_EQ(NumJoints(), 5);
    EXPECT_FALSE(WorkshopSubmit::BridgeHasIllegalNodePlacement());
}

TEST_F(Trace, AFillEndsWithTheMaterial) {
    PlaceArc({10.0f, 0.0f});
    Budget::m_WoodBudget = Budget::m_WoodLeft = 0;
    EXPECT_FALSE(BridgeTrace::Fill(2.0f));
    ExpectFailure("TRACE_OUT_OF_MATERIAL", {}, false);
    RunSeconds(4.0);

    Budget::m_WoodBudget = Budget::m_WoodLeft = 2;
    EXPECT_TRUE(BridgeTrace::Fill(2.0f));
    // Points on the arc, each 2 metres from the one before.
    ExpectFailure("TRACE_OUT_OF_MATERIAL", {3.591f, 1.669f}, true);
    EXPECT_TRUE(EdgeAt({}, {1.693f, 1.057f}));
    EXPECT_TRUE(EdgeAt({1.693f, 1.057f}, {3.591f, 1.669f}));
}

TEST_F(Trace, AnArcThatIsFilledAlreadyTakesNoMore) {
    BridgeTrace::m_Shape = ArcShape::FLAT;
    PlaceArc({4.0f, 0.0f});
    Key('0');
    RunSeconds(1.0);
    EXPECT_TRUE(WasSoundPlayed("ui_build_tracetool_fill"));
    Key('0');
    EXPECT_FALSE(WasSoundPlayed("ui_build_tracetool_fill"));
    ExpectFailure("TRACE_INVALID_LOCATION", {2.0f, 0.0f}, false);
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);
}

TEST_F(Trace, AFillThatStopsShortLeavesNoLooseJoint) {
    BridgeTrace::m_Shape = ArcShape::FLAT;
    PlaceArc({10.0f, 0.0f});
    // Up to $500 can be spent, enough for two pieces of $200.
    Budget::m_CashBudget = 250;
    BridgeTrace::Fill(2.0f);
    ExpectFailure("TRACE_OUT_OF_CASH", {6.0f, 0.0f}, true);
    Key('z');
    Key('y');
    EXPECT_EQ(LastStep(), (Actions{CREATE_JOINT, CREATE_EDGE, CREATE_JOINT, CREATE_EDGE}));
    EXPECT_EQ(NumJoints(), 2);

    // This line starts where no joint is, and the joint at (2, 0) is in its way.
    Arc().StartDrawingFrom({2.0f, 2.0f});
    Arc().ContinueDrawingTo({2.0f, -2.0f});
    BridgeTrace::Fill(2.0f);
    ExpectFailure("TRACE_INVALID_LOCATION", {2.0f, 0.0f}, false);
    EXPECT_EQ(NumJoints(), 2);
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);
}

}  // namespace
