/*
 * Tests undo and redo by editing a bridge, pressing "z" and "y", and comparing the bridge with
 * what it was at the same step before. Exact comparisons use `BridgeSave::Serialize`, and the long
 * random test uses a `Description`, which ignores order and allows for rounding. Pieces made with
 * `Edge` leave no undo step, so the stack holds only the edits that a test makes with the tools or
 * with `BridgeActions`. Many tests also run the simulation between an edit and its undo, because
 * deleted pieces that were merely hidden can be gone after a run and then have to be made anew.
 */
#include <algorithm>
#include <functional>
#include <map>
#include <set>

#include "bridge/BridgeSave.h"
#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/tools/clipboard/ClipboardManager.h"
#include "bridge/tools/history/BridgeActions.h"
#include "bridge/tools/placement/BridgeJointPlacement.h"
#include "bridge/tools/selection/BridgeSelectionSet.h"
#include "bridge/tools/trace/ArcTracer.h"
#include "bridge/tools/trace/BridgeTrace.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Random.h"
#include "foundation/GameManager.h"
#include "level/Sandbox.h"
#include "level/SandboxItem.h"
#include "level/SandboxItems.h"
#include "progress/Profile.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"
#include "tests/bridge/tools/EmptyLevel.h"
#include "ui/GameUI.h"

using namespace engine::Driver;

namespace {

// Everything that undo restores, in any order. The key says what a piece is, the value is its position or its
// setting.
using Description = std::map<std::string, engine::Vector2>;

// What must match exactly goes into the key, and what may differ by rounding goes into the value.
// A joint that comes back unsplit thus has another key, while one that is slightly off only has
// another value.
Description DescribeBridge() {
    const BridgeSaveData bridge = BridgeSave::Serialize();
    Description pieces;
    for (const BridgeJointProxy& joint : BridgeJoints::Serialize())
        pieces["joint " + joint.m_Guid + (joint.m_IsSplit ? " split" : "")] = joint.m_Pos.XY();
    // The key holds the guids of both joints, so an edge that comes back between other joints
    // counts as a different piece. It has no value of its own.
    for (const BridgeEdgeProxy& edge : bridge.m_BridgeEdges)
        pieces[engine::NameOf(edge.m_Material) + edge.m_Guid + edge.m_NodeA_Guid + edge.m_NodeB_Guid] = {};
    for (const BridgeSpringProxy& spring : bridge.m_BridgeSprings)
        pieces["spring " + spring.m_Guid] = {spring.m_NormalizedValue, 0.0f};
    for (const PistonProxy& piston : bridge.m_Pistons) {
        std::string name = "piston " + piston.m_Guid;
        // Adds the phases to the name, as in "piston x in 1 in 2". A piston that comes back into
        // the wrong phases is then missing under its expected name.
        for (const HydraulicsControllerPhase& phase : HydraulicsController::m_ControllerPhases)
            if (phase.AffectsPiston(Pistons::FindByGuid(piston.m_Guid)))
                name += " in " + phase.m_HydraulicsPhase->m_Guid;
        pieces[name] = {piston.m_NormalizedValue, 0.0f};
    }
    return pieces;
}

void ExpectBridge(const Description& expected) {
    RunFrames();
    const Description found = DescribeBridge();
    // An equal size, together with every expected name being found, means that there are no
    // surplus pieces.
    EXPECT_EQ(found.size(), expected.size());
    for (const auto& [name, values] : expected) {
        // Has to be an ASSERT, since `at` throws for a name that isn't there.
        ASSERT_TRUE(found.contains(name)) << name;
        EXPECT_NEAR(Distance(found.at(name), values), 0.0f, 1e-4f) << name;
    }
}

class History : public EmptyLevel {
  protected:
    // Deletes as a player does, by selection and key, so that the deletion is an undo step.
    static void DeleteEdge(BridgeEdge* edge) {
        BridgeSelectionSet::SelectEdge(edge);
        Key('d');
    }
};

// An empty recording, or an action outside of a recording, is no undo step and keeps the redo steps.
TEST_F(History, OnlyARecordingThatHoldsSomethingIsAStep) {
    // Leaves one step to undo and one to redo. The edits that follow must change neither number.
    Draw({0.0f, 0.0f}, {2.0f, 0.0f});
    Draw({0.0f, 0.0f}, {0.0f, 2.0f});
    Key('z');
    Sandbox::m_UnsavedChanges = false;
    BridgeActions::MakeAnchor(*JointAt({2.0f, 0.0f}));
    BridgeActions::StartRecording();
    BridgeActions::FlushRecording();
    EXPECT_TRUE(BridgeRedo::CanRedo());
    EXPECT_EQ(BridgeUndo::m_Stack.size(), 1u);
    EXPECT_FALSE(Sandbox::m_UnsavedChanges);

    BridgeJoint& joint = *JointAt({2.0f, 0.0f});
    // A real recording drops the redo steps in both modes, but only in the sandbox does it leave
    // unsaved changes. CAMPAIGN has to come first, because the flag isn't reset between the two.
    for (const GameMode mode : {GameMode::CAMPAIGN, GameMode::SANDBOX}) {
        GameManager::SetGameMode(mode);
        BridgeActions::StartRecording();
        BridgeActions::MakeAnchor(joint);
        BridgeActions::FlushRecording();
        EXPECT_FALSE(BridgeRedo::CanRedo());
        EXPECT_EQ(Sandbox::m_UnsavedChanges, mode == GameMode::SANDBOX);
    }
    BridgeUndo::Undo();
    BridgeRedo::Redo();
    EXPECT_TRUE(joint.m_IsAnchor);
    BridgeUndo::Undo();
    EXPECT_FALSE(joint.m_IsAnchor);
    // The level editor lists anchors as objects of the level, but no other joints.
    EXPECT_EQ(std::ranges::count(SandboxItems::m_Items, joint.m_SandboxItem.Get()), 0);
    // The object of the level has to return to the list exactly once, not a second time beside an
    // old entry.
    BridgeRedo::Redo();
    EXPECT_EQ(std::ranges::count(SandboxItems::m_Items, joint.m_SandboxItem.Get()), 1);
}

// A bridge from an old file may have pieces that are longer than the rules allow now.
TEST_F(History, UndoGivesBackWhatTheRulesWouldForbid) {
    Edge({0.0f, 0.0f}, {2.0f, 0.0f});
    // This piece is 3 metres long, though wood reaches only 2. `Edge` can make it because it
    // doesn't go through the player's tools.
    BridgeEdge& edge = Edge({2.0f, 0.0f}, {5.0f, 0.0f});
    const BridgeSaveData before = BridgeSave::Serialize();
    // Shortens the piece to 1.5 metres, which the rules allow. Its undo then has to stretch it
    // beyond the limit again.
    const std::function<void()> shorten = [] {
        GameToolMode::SetMode(GameToolModeType::MOVE);
        Drag({5.0f, 0.0f}, {3.5f, 0.0f});
        GameToolMode::SetMode(GameToolModeType::BUILD);
    };
    for (const auto& edit : {shorten, std::function([&] { DeleteEdge(&edge); })}) {
        edit();
        const BridgeSaveData after = BridgeSave::Serialize();
        // If the edit had done nothing, the comparisons below would succeed without testing
        // anything.
        ASSERT_NE(after, before);
        Key('z');
        EXPECT_EQ(BridgeSave::Serialize(), before);
        Key('y');
        EXPECT_EQ(BridgeSave::Serialize(), after);
        // The next edit starts from `before` again, and it uses the same `edge`, so that object
        // has to survive the undo and redo.
        Key('z');
    }
}

TEST_F(History, OfVeryManyDeletedPiecesTheOldestAreDestroyedAndStillComeBack) {
    constexpr size_t MaxPieces = 2000;
    // Fills 50 rows of 50 pieces, each half a metre long. Number 49 starts at (24.5, 1), and
    // number 50 begins the next row at (0, 1.5). Neighbours share a joint, which makes 51 joints
    // in a row and 2550 in all, so both edges and joints exceed the limit.
    for (int i = 0; i < 2500; i++) {
        const Vector2 place(0.5f * static_cast<float>(i % 50), 1.0f + 0.5f * static_cast<float>(i / 50));
        Edge(place, place + Vector2(0.5f, 0.0f));
    }
    const BridgeSaveData before = BridgeSave::Serialize();
    // The lower border at 0.5 leaves out the anchor at (0, 0).
    BridgeSelectionSet::SelectAllInRect({-1.0f, 0.5f, 50.0f, 50.0f}, false);
    Key('d');
    EXPECT_EQ(NumEdges(), 0);
    // Gives the game time to destroy what exceeds the limit.
    RunFrames(60);
    EXPECT_LE(BridgeEdges::m_Edges.size(), MaxPieces);
    EXPECT_LE(BridgeJoints::m_Joints.size(), MaxPieces);
    // Showing the hidden pieces again isn't enough here. Those that were destroyed have to be
    // created from what the undo step has recorded.
    Key('z');
    EXPECT_EQ(BridgeSave::Serialize(), before);
}

// The piston was in both phases. The second is gone, and the third is new.
TEST_F(History, APistonComesBackIntoThePhasesThatStillExist) {
    const HydraulicsPhase& first = AddPhase("1");
    HydraulicsPhase& second = AddPhase("2");
    DeleteEdge(&Edge({0.0f, 0.0f}, {2.0f, 0.0f}, HYDRAULICS));
    const std::string guid = Pistons::m_Pistons[0]->m_Guid;
    // The run removes the deleted piston for good, as the next line checks, so the undo can't
    // simply show the old object.
    RunAndReturn();
    ASSERT_FALSE(Pistons::FindByGuid(guid));
    HydraulicsPhases::DestroyPhase(second);
    const HydraulicsPhase& later = AddPhase("3");
    Key('z');
    EXPECT_TRUE(HydraulicsController::PhaseAffectsPiston(&first, Pistons::FindByGuid(guid)));
    EXPECT_FALSE(HydraulicsController::PhaseAffectsPiston(&later, Pistons::FindByGuid(guid)));
}

// "Comes back" means that all undo steps after `before` lead to an equal bridge.
TEST_F(History, ASplitJointComesBackWithItsPhasesAndItsParts) {
    const HydraulicsPhase &first = AddPhase("1"), &second = AddPhase("2");
    Edge({0.0f, 0.0f}, {2.0f, 0.0f});
    BridgeEdge& edge = Edge({2.0f, 0.0f}, {4.0f, 0.0f});
    BridgeJoint* joint = JointAt({2.0f, 0.0f});
    BridgeJointPlacement::ProcessDoubleClickOnJoint(*joint);
    // These settings differ from the defaults, so a joint that came back with default settings
    // would be noticed.
    HydraulicsController::RemoveSplitJointFromPhase(joint, &first);
    HydraulicsController::SetSplitJointStateForPhase(&second, joint, SplitJointState::B_SPLIT_ONLY);
    edge.m_JointAPart = SplitJointPart::A;
    const BridgeSaveData before = BridgeSave::Serialize();

    // A double click splits a joint or joins it again. The joint is looked up each time, because
    // it can be a new object after an undo or a run.
    const auto unSplit = [] { BridgeJointPlacement::ProcessDoubleClickOnJoint(*JointAt({2.0f, 0.0f})); };
    const auto splitAgain = [&] { unSplit(), unSplit(); };
    const auto erase = [] {
        BridgeSelectionSet::SelectJointAndConnectedEdges(JointAt({2.0f, 0.0f}));
        Key('d');
    };
    // The number of steps is the same afterwards, so the loop below has nothing to undo. The redo
    // alone has to bring back the settings that were made after the split.
    const auto undoAndRedo = [] { Key('z'), Key('y'); };
    const std::function<void()> edits[] = {unSplit, splitAgain, erase, undoAndRedo};
    for (const bool runs : {false, true}) {
        for (const auto& edit : edits) {
            SCOPED_TRACE(testing::Message() << "edit " << &edit - edits << (runs ? " with a run" : ""));
            // The edits add different numbers of steps. `splitAgain` adds two, for example, so the
            // loop below undoes until the old number is reached.
            const size_t steps = BridgeUndo::m_Stack.size();
            edit();
            if (runs) RunAndReturn();
            while (BridgeUndo::m_Stack.size() > steps) Key('z');
            EXPECT_EQ(BridgeSave::Serialize(), before);
        }
    }
}

// The editor replaces a phase by one with the same guid, for example when its own undo is used.
TEST_F(History, WhatWasHiddenJoinsAPhaseThatTheEditorHasMadeAnew) {
    HydraulicsPhase& phase = AddPhase("1");
    Edge({0.0f, 0.0f}, {2.0f, 0.0f}, HYDRAULICS);
    Edge({2.0f, 0.0f}, {4.0f, 0.0f});
    BridgeJointPlacement::ProcessDoubleClickOnJoint(*JointAt({2.0f, 0.0f}));
    const BridgeSaveData before = BridgeSave::Serialize();
    BridgeSelectionSet::SelectJointAndConnectedEdges(JointAt({2.0f, 0.0f}));
    Key('d');
    // Destroys the phase that the hidden piston and joint belonged to. The new one is another
    // object, and only its guid connects it with them, so a pointer to the old phase would be of
    // no use.
    HydraulicsPhases::DestroyPhase(phase);
    AddPhase("1");
    Key('z');
    EXPECT_EQ(BridgeSave::Serialize(), before);
}

TEST_F(History, APistonIsRedoneInThePhasesThatWereChosenForIt) {
    const HydraulicsPhase &phase = AddPhase("1"), &second = AddPhase("2");
    // This piston is number 0 and has no undo step. The drawn one is number 1, and it is the one
    // that is undone and redone below.
    Edge({0.0f, 0.0f}, {0.0f, 2.0f}, HYDRAULICS);
    Draw({0.0f, 0.0f}, {2.0f, 0.0f}, HYDRAULICS);
    HydraulicsController::TogglePiston(&phase, Pistons::m_Pistons[1]);
    // Toggling twice takes the first piston out of the second phase and puts it back. It has then
    // joined that phase later than the drawn piston, and the comparison covers this too.
    for (int i = 0; i < 2; i++) HydraulicsController::TogglePiston(&second, Pistons::m_Pistons[0]);
    const BridgeSaveData before = BridgeSave::Serialize();
    // Without a run the redo finds the hidden piston, and after a run it may have to make a new
    // one. The chosen phases have to be the same in both cases.
    for (const bool runs : {false, true}) {
        Key('z');
        if (runs) RunAndReturn();
        Key('y');
        EXPECT_EQ(BridgeSave::Serialize(), before);
    }
}

// Each stroke erases the joints at these x positions in one undo step.
TEST_F(History, SplitJointsKeepTheirOrderInAPhase) {
    AddPhase("1");
    // Makes a row of four pieces from x = 0 to 8. The joints between them, at 2, 4 and 6, are then
    // split in this order.
    for (const float x : {0.0f, 2.0f, 4.0f, 6.0f}) Edge({x, 0.0f}, {x + 2.0f, 0.0f});
    for (const float x : {2.0f, 4.0f, 6.0f})
        BridgeJointPlacement::ProcessDoubleClickOnJoint(*JointAt({x, 0.0f}));
    const BridgeSaveData before = BridgeSave::Serialize();
    using Strokes = std::vector<std::vector<float>>;
    // The first case deletes the joints at 2 and 4 in two steps. The second deletes those at 6 and
    // 2 in one step, selected against their order in the phase, and takes all four edges with
    // them. After the undo the phase has to list 2, 4 and 6 again.
    for (const Strokes& strokes : {Strokes{{2.0f}, {4.0f}}, Strokes{{6.0f, 2.0f}}}) {
        for (const std::vector<float>& stroke : strokes) {
            for (const float x : stroke) BridgeSelectionSet::SelectJointAndConnectedEdges(JointAt({x, 0.0f}));
            Key('d');
        }
        RunAndReturn();
        for (size_t i = 0; i < strokes.size(); i++) Key('z');
        EXPECT_EQ(BridgeSave::Serialize(), before);
    }
}

TEST_F(History, NothingIsTakenBackWhileASliderIsHeld) {
    for (const BridgeMaterialType material : {HYDRAULICS, SPRING}) {
        // Removes the piece of the previous material, so that index 0 is the new one.
        Bridge::Clear();
        Draw({0.0f, 0.0f}, {2.0f, 0.0f}, material);
        // Reads the setting from the saved form of the bridge. `at(0)` throws if the piece is
        // gone, which is why the number of edges is checked first below.
        const auto value = [&] {
            const BridgeSaveData bridge = BridgeSave::Serialize();
            return material == SPRING ? bridge.m_BridgeSprings.at(0).m_NormalizedValue
                                      : bridge.m_Pistons.at(0).m_NormalizedValue;
        };
        const float before = value();
        const EdgeSlider* slider = material == SPRING
                                       ? static_cast<EdgeSlider*>(BridgeSprings::m_BridgeSprings[0]->m_Slider)
                                       : Pistons::m_Pistons[0]->m_Slider;
        const Vector2 handle = slider->GetTransform().Position().XY();
        Hold(handle, handle + Vector2(0.4f, 0.0f));
        // The slider is still held here. If this key worked, it would undo the drawing, and no
        // edge would be left.
        Key('z');
        Release();
        ASSERT_EQ(NumEdges(), 1);
        EXPECT_GT(value(), before);
        // After the release the same key takes back the pull, which has become a step of its own.
        Key('z');
        EXPECT_EQ(value(), before);
    }
}

// The player sets the slider, moves the piece's end twice, takes the second move back, and touches the slider
// again: at the end of its way he pulls on, and elsewhere he thinks better of it.
TEST_F(History, ASliderThatEndsWhereItWasAddsNoStepAndKeepsRedo) {
    // The piece is about 1.7 metres long, so a pull by `away`, three times its length, goes far
    // beyond the end of the slider's way.
    const Vector2 end(1.7f, 0.2f), away = end * 3.0f;
    const struct {
        // In the first case the slider is at its end already and is pulled further. In the second
        // it is moved by (0.3, 0.1) and brought back before the release.
        Vector2 first, then, andBack;
    } cases[] = {{away, away, {}}, {end * 0.3f, {0.3f, 0.1f}, {-0.3f, -0.1f}}};
    for (const BridgeMaterialType material : {HYDRAULICS, SPRING})
        for (const auto& [first, then, andBack] : cases) {
            OpenAnew();
            Edge({}, end, material);
            RunFrames();
            const EdgeSlider& slider =
                material == SPRING ? static_cast<EdgeSlider&>(*BridgeSprings::m_BridgeSprings[0]->m_Slider)
                                   : *Pistons::m_Pistons[0]->m_Slider;
            const auto pull = [&](Vector2 by, Vector2 andBy) {
                // Read again for each pull, because the slider has moved with the last pull and
                // with the piece.
                const Vector2 handle = slider.GetTransform().Position().XY();
                Hold(handle, handle + by);
                PointAt(handle + by + andBy);
                Release();
            };
            pull(first, {});
            GameToolMode::SetMode(GameToolModeType::MOVE);
            Drag(end, {1.3f, 0.7f});
            Drag({1.3f, 0.7f}, end);
            Key('z');
            GameToolMode::SetMode(GameToolModeType::BUILD);
            pull(then, andBack);
            // The two steps are the first pull and the first move, and the second move waits for a
            // redo. If the last pull were recorded, there would be three steps and nothing left to
            // redo.
            EXPECT_EQ(BridgeUndo::m_Stack.size(), 2u);
            EXPECT_EQ(BridgeRedo::m_Stack.size(), 1u);
        }
}

TEST_F(History, UndoInAStrokeTakesBackTheStrokeAlone) {
    Draw({0.0f, 0.0f}, {2.0f, 0.0f});
    // The second edge is still being drawn when "z" is pressed. The key cancels that stroke and
    // leaves the finished edge alone, and the release afterwards must not create the second one
    // after all.
    Hold({0.0f, 0.0f}, {0.0f, 2.0f});
    Key('z');
    engine::Driver::Release();
    EXPECT_EQ(NumEdges(), 1);
    Key('z');
    EXPECT_EQ(NumEdges(), 0);
}

// Old files have edges without a guid.
TEST_F(History, AnEdgeOfAnOldBridgeIsKnownByItsJoints) {
    BridgeEdge* edge =
        BridgeEdges::CreateEdge(JointAt({}), BridgeJoints::CreateJoint({2.0f, 0.0f}, "b"), WOOD, "", nullptr);
    DeleteEdge(edge);
    Key('z');
    // Asks the old pointer, so the same object has to come back and not a new edge in its place.
    EXPECT_TRUE(edge->IsActive());
    Key('y');
    EXPECT_EQ(NumEdges(), 0);
}

// Edits the bridge at random, like a player who can't decide.
class Fidget : public EmptyLevel {
  protected:
    // Returns a random place close by. The limits keep it on the screen and in the air.
    Vector2 Near(Vector2 place) {
        // The two numbers are drawn in a fixed order, x before y, so the same seed gives the same
        // places with every compiler.
        const float x = random.Next(), y = random.Next();
        return {std::clamp(place.x + 1.8f * x, -4.0f, 10.0f), std::clamp(place.y + 1.8f * y, -2.0f, 3.0f)};
    }
    template <class Piece>
    Piece* AnyActive(std::vector<Piece*> pieces) {
        // Works on a copy of the list, as `pieces` is passed by value. The list of the bridge
        // itself keeps its inactive pieces.
        std::erase_if(pieces, [](const Piece* piece) { return !piece->Object().IsActiveInTree(); });
        return pieces.empty() ? nullptr : pieces[random.Below(pieces.size())];
    }
    void DragWith(GameToolModeType tool, Vector2 from, Vector2 to) {
        GameToolMode::SetMode(tool);
        // Two quick edits at one joint would otherwise count as a double press.
        BridgeJointPlacement::ClearDoubleClickTimer();
        Drag(from, to);
    }
    template <class Actuator>
    void DragSlider(const Actuator* actuator) {
        // No actuator of this kind is active, so this edit does nothing and the caller's loop
        // tries another one.
        if (!actuator) return;
        const Vector2 handle = actuator->m_Slider->GetTransform().Position().XY();
        DragWith(GameToolModeType::BUILD, handle, Near(handle));
    }
    // Cuts in one of three cases and copies otherwise. Clearing the clipboard at the end keeps the
    // copy out of the edits that follow.
    void PasteAround(BridgeJoint& joint) {
        BridgeSelectionSet::SelectJointAndConnectedEdges(&joint);
        random.Below(3) == 0 ? BridgeSelectionSet::CutSelectionSet() : BridgeSelectionSet::CopySelectionSet();
        ClipboardManager::SetContainerPosition(Near(joint.Position().XY()));
        ClipboardManager::Rotate(90.0f * random.Next());
        ClipboardManager::Paste();
        ClipboardManager::ClearClipboard();
    }
    // Fills a random arc with edges.
    void FillFrom(Vector2 place) {
        // The end is two random steps away from the start, so that the arc can be long enough for
        // several edges.
        BridgeTrace::m_ArcTracer->StartDrawingFrom(place);
        BridgeTrace::m_ArcTracer->ContinueDrawingTo(Near(Near(place)));
        BridgeTrace::m_ArcTracer->SetShape(ArcShape::CURVED);
        BridgeTrace::Fill(1.0f);
        // Finishes within this call, so that the new edges are part of the state that is recorded
        // after the edit.
        BridgeTrace::CompleteFillingInstantly();
        BridgeTrace::ClearTraceLine();
    }
    void EditSomething() {
        constexpr BridgeMaterialType Materials[] = {ROAD, REINFORCED_ROAD, WOOD,  STEEL, HYDRAULICS,
                                                    ROPE, CABLE,           SPRING};
        Bridge::m_BuildMaterialType = Materials[random.Below(std::size(Materials))];
        BridgeJoint& joint = *AnyActive(BridgeJoints::m_Joints);
        const Vector2 place = joint.Position().XY(), other = Near(place);
        // Of the 11 numbers, 7 to 10 build and only 1 and 2 erase, so the bridge tends to grow and
        // the other edits find something to work on.
        switch (random.Below(11)) {
            case 0:
                return DragWith(GameToolModeType::MOVE, place, other);
            case 1:
            case 2:
                return DragWith(GameToolModeType::ERASE, other, place);
            case 3:
                return BridgeJointPlacement::ProcessDoubleClickOnJoint(joint);
            case 4:
                return DragSlider(AnyActive(Pistons::m_Pistons));
            case 5:
                return DragSlider(AnyActive(BridgeSprings::m_BridgeSprings));
            case 6:
                return random.Below(2) == 0 ? PasteAround(joint) : FillFrom(place);
            default:
                return DragWith(GameToolModeType::BUILD, place, other);
        }
    }

    // The fixed seed makes each run of the test do the same edits, so a failure can be repeated.
    engine::Random random{16};
};

TEST_F(Fidget, HundredsOfEditsAreUndoneAndRedoneAcrossRuns) {
    // `OpenAnew` switches these helpers off. With them, a single stroke can lead to several
    // actions in one undo step.
    Profile::m_AutoTriangulateEnabled = Profile::m_EdgeBisectEnabled = true;
    AddPhase("1");
    // New pieces join the first phase but not the second, so a piece that comes back into every
    // phase is noticed.
    HydraulicsController::DisableNewAdditionsFromPhase(&AddPhase("2"));
    GameUI::DisableHud();  // no buttons are needed, and frames are much faster without them
    // The bridge before the first undo step and after each of them.
    std::vector<Description> history{DescribeBridge()};
    while (BridgeUndo::m_Stack.size() < 300) {
        LookAt({3.0f, 0.0f}, 6.0f);
        EditSomething();
        RunFrames();
        // `history[n]` is the bridge with n steps on the stack. An edit without a step only writes
        // the last entry again. One that takes the stack from 10 steps to 12 fills entry 12 and
        // leaves entry 11 empty.
        history.resize(BridgeUndo::m_Stack.size() + 1);
        history.back() = DescribeBridge();
        if (random.Below(100) == 0) RunAndReturn();
    }
    // Checks the test itself: if the random edits stopped reaching some kind of action, its undo
    // would no longer be tested here.
    std::set<BridgeAction> kinds;
    for (const BridgeUndoStep& step : BridgeUndo::m_Stack)
        for (const BridgeActionPacket& packet : step) kinds.insert(packet.m_Action);
    EXPECT_EQ(kinds.size(), 9u);  // all kinds of action except making an anchor, which only the editor does

    for (const auto step : {BridgeUndo::Undo, BridgeRedo::Redo}) {
        // Stops at the first failure, since a wrong bridge would make the following steps fail as
        // well.
        for (size_t i = 1; i < history.size() && !HasFailure(); i++) {
            // Runs at the steps 75, 150, 225 and 300 in both directions, so that some steps find
            // hidden pieces and others have to make them anew.
            if (i % 75 == 0) RunAndReturn();
            step();
            SCOPED_TRACE("at step " + std::to_string(BridgeUndo::m_Stack.size()));
            // A single drag can move two sliders, which makes two steps. The state between them is unknown,
            // and thus empty.
            const Description& expected = history[BridgeUndo::m_Stack.size()];
            // The size of the stack after the step gives the entry to compare with. The first undo
            // from 300 steps leads to entry 299, and the redo steps go up through the same entries
            // again.
            if (!expected.empty()) ExpectBridge(expected);
        }
    }
    EXPECT_FALSE(BridgeRedo::CanRedo());
}

}  // namespace
