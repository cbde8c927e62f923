/*
 * Carries out undo and redo, for whole steps and for single changes. Apply runs the packets of a
 * step, and if the level's anchors differ from the recorded ones, it checks the outcome and may
 * revert it. Each packet first has its record refreshed; then OperationsOf leads to the matching
 * function in BridgeUndo or BridgeRedo, which uses the find and move helpers from here.
 */
#include "bridge/tools/history/BridgeUndoRedo.h"

#include <algorithm>

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSpringSlider.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/PistonSlider.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/GameToolMode.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndo.h"
#include "engine/core/EnumNames.h"
#include "engine/core/Log.h"
#include "game/build/GameStateBuild.h"
#include "input/GameInput.h"

namespace BridgeUndoRedo {

namespace {

// The functions that undo and redo one kind of change.
struct Operations {
    BridgeAction action;
    void (*undo)(const BridgeActionPacket&);
    void (*redo)(const BridgeActionPacket&);
};

const Operations* OperationsOf(BridgeAction action) {
    using enum BridgeAction;
    // Rows are found by their action and not by position, so their order is free. A new
    // BridgeAction needs a row here, otherwise its packets only log an error and change nothing.
    static constexpr Operations Table[] = {
        {CREATE_JOINT, BridgeUndo::UndoCreateJoint, BridgeRedo::RedoCreateJoint},
        {DELETE_JOINT, BridgeUndo::UndoDeleteJoint, BridgeRedo::RedoDeleteJoint},
        {CREATE_EDGE, BridgeUndo::UndoCreateEdge, BridgeRedo::RedoCreateEdge},
        {DELETE_EDGE, BridgeUndo::UndoDeleteEdge, BridgeRedo::RedoDeleteEdge},
        {TRANSLATE_JOINT, BridgeUndo::UndoTranslateJoint, BridgeRedo::RedoTranslateJoint},
        {MAKE_ANCHOR, BridgeUndo::UndoMakeAnchor, BridgeRedo::RedoMakeAnchor},
        {PISTON_SLIDER_TRANSLATE, BridgeUndo::UndoTranslatePistonSlider,
         BridgeRedo::RedoTranslatePistonSlider},
        {SPRING_SLIDER_TRANSLATE, BridgeUndo::UndoTranslateSpringSlider,
         BridgeRedo::RedoTranslateSpringSlider},
        {SPLIT_JOINT, BridgeUndo::UndoSplitJoint, BridgeRedo::RedoSplitJoint},
        {UNSPLIT_JOINT, BridgeUndo::UndoUnSplitJoint, BridgeRedo::RedoUnSplitJoint},
    };
    for (const Operations& operations : Table)
        if (operations.action == action) return &operations;
    engine::LogError("Unsupported action " + engine::NameOf(action));
    return nullptr;
}

// Updates the packet's record before the piece may get hidden, so that the piece returns in its current
// state.
void UpdateRecord(BridgeActionPacket& packet) {
    using enum BridgeAction;
    if (packet.m_Action == CREATE_JOINT || packet.m_Action == DELETE_JOINT) {
        const BridgeJoint* joint = FindJoint(packet);
        // A hidden joint keeps its old record, which shows it as it last was when visible. The
        // assignment replaces the whole packet, including the split snapshot.
        if (joint && joint->IsActive()) packet = {packet.m_Action, *joint};
    } else if (packet.m_Action == SPLIT_JOINT || packet.m_Action == UNSPLIT_JOINT) {
        const BridgeJoint* joint = FindJoint(packet);
        // Refreshes only the snapshot of the current state. When a split is undone, the joint is
        // still split, so m_Split is renewed, while m_SplitBefore stays as it is for SetSplit to
        // apply.
        for (std::optional<JointSplitSnapshot>* split : {&packet.m_SplitBefore, &packet.m_Split})
            if (joint && *split && (*split)->m_IsSplit == joint->m_IsSplit) split->emplace(*joint);
    } else if (packet.m_Edge) {
        const BridgeEdge* edge = BridgeEdges::FindByGuid(packet.m_Edge->m_Guid);
        if (edge && edge->IsActive()) packet = {packet.m_Action, *edge};
    }
}

void MoveSlider(EdgeSlider& slider, const BridgeActionPacket& packet, float end,
                PositionFunction positionFunction) {
    slider.SetNormalizedValue(positionFunction(packet, {slider.GetNormalizedValue(), 0.0f}, {end, 0.0f}).x);
}

void UndoChanges(BridgeUndoStep& step) {
    // Backwards, because later changes can build on earlier ones: if a step created a joint and
    // then an edge on it, the edge has to go first. Redo runs forwards, so that the joint is there
    // before the edge.
    for (auto packet = step.rbegin(); packet != step.rend(); ++packet) Undo(*packet);
}

void RedoChanges(BridgeUndoStep& step) {
    for (BridgeActionPacket& packet : step) Redo(packet);
}

// Whether a joint that the step moves is on another one, or too far away for one of its edges.
bool HasInvalidMove(const BridgeUndoStep& step) {
    // Judges the joints where they are now, so the result before and after applying a step can
    // differ. Hidden joints don't count.
    return std::ranges::any_of(step, [](const BridgeActionPacket& packet) {
        const bool isMove = packet.m_Action == BridgeAction::TRANSLATE_JOINT;
        const BridgeJoint* joint = isMove ? FindJoint(packet) : nullptr;
        return joint && joint->IsActive() &&
               (BridgeJoints::HasCoincidentJoint(*joint) ||
                !std::ranges::all_of(BridgeEdges::GetEdgesConnectedToJoint(joint),
                                     [](const BridgeEdge* edge) { return edge->IsValidLength(); }));
    });
}

// Deletes restored pieces that are too long, or that lie on others.
void DeleteInvalidPieces(const BridgeUndoStep& step) {
    bool hasDeleted = false;
    for (const BridgeActionPacket& packet : step) {
        BridgeJoint* joint = packet.m_Joint ? FindJoint(packet) : nullptr;
        BridgeEdge* edge = packet.m_Edge ? BridgeEdges::FindByGuid(packet.m_Edge->m_Guid) : nullptr;
        // Anchors stay even if they coincide with another joint. Pieces that the step has just
        // hidden are inactive and are passed over.
        if (joint && joint->IsActive() && !joint->m_IsAnchor && BridgeJoints::HasCoincidentJoint(*joint)) {
            joint->Object().SetActive(false);
            hasDeleted = true;
        } else if (edge && edge->IsActive() && !edge->IsValidLength()) {
            edge->ForceDisable();
            hasDeleted = true;
        }
    }
    // The cleanup runs once after the loop, and only if something was hidden, since that can leave
    // joints without edges.
    if (!hasDeleted) return;
    BridgeEdges::UpdateManual();
    BridgeJoints::DeleteOrphanedJoints();
}

using ApplyFunction = void (*)(BridgeUndoStep& step);

bool Apply(BridgeUndoStep& step, ApplyFunction apply, ApplyFunction revert) {
    // Has to be asked before the step is applied. If a moved joint was already in an invalid
    // place, the step isn't refused for leaving one there.
    const bool hadInvalidMove = HasInvalidMove(step);
    apply(step);
    // Only the level editor changes anchors. If it hasn't, the bridge is as it was, so nothing has to be
    // checked. It may have been loaded with pieces that the rules forbid.
    if (step.m_Anchors == BridgeJoints::SerializeAnchors()) return true;
    if (!hadInvalidMove && HasInvalidMove(step)) {
        // Suppose an undo would put a joint back where the level editor has since placed an
        // anchor. The opposite function then moves it away again, and the caller drops the step
        // and tries the next one on its stack.
        revert(step);
        return false;
    }
    // Unlike an invalid move, an invalid piece doesn't make the step fail: the piece is hidden
    // again and the rest of the step stands.
    DeleteInvalidPieces(step);
    return true;
}

}  // namespace

void ClearHistory() {
    BridgeUndo::Reset();
    BridgeRedo::Reset();
}

// Refused only while erase mode and the held binding come together; in other modes the binding
// doesn't matter.
bool IsAllowed() {
    return GameToolMode::GetMode() != GameToolModeType::ERASE ||
           !GameInput::IsDown(BindingType::DRAW_BUILD_PAN);
}

void Undo(BridgeActionPacket& packet) {
    UpdateRecord(packet);
    if (const Operations* operations = OperationsOf(packet.m_Action)) operations->undo(packet);
}

void Redo(BridgeActionPacket& packet) {
    UpdateRecord(packet);
    if (const Operations* operations = OperationsOf(packet.m_Action)) operations->redo(packet);
}

bool Undo(BridgeUndoStep& step) {
    return Apply(step, UndoChanges, RedoChanges);
}

bool Redo(BridgeUndoStep& step) {
    return Apply(step, RedoChanges, UndoChanges);
}

// The packet must have m_Joint, which is dereferenced unchecked. The result is null if no joint
// has that guid.
BridgeJoint* FindJoint(const BridgeActionPacket& packet) {
    return BridgeJoints::FindByGuid(packet.m_Joint->m_Guid);
}

void MoveJoint(BridgeJoint& joint, engine::Vector3 position) {
    joint.GetTransform().SetPosition(position);
    // Both positions have to agree, because undo of a move starts from m_BuildPos and redo from
    // Position(). The edges are updated last, when the joint is already in its new place.
    joint.m_BuildPos = position;
    joint.TryRecreateSpringVisualizationForAttachedEdges();
    GameStateBuild::ClearFirstBreakAttachedToJoint(joint.m_Guid);
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(&joint)) {
        edge->UpdateTransform();
        edge->UpdateJointSelectors();
    }
}

// With a start of 1, a translation of 2 and an end of 3, a piece at 3 returns to exactly 1. If it
// is at 5 by now, it goes to 5 - 2 = 3, so a later displacement is kept. Without m_From, the
// translation is always subtracted.
engine::Vector3 PositionBefore(const BridgeActionPacket& packet, engine::Vector3 now, engine::Vector3 end) {
    return packet.m_From && now == end ? *packet.m_From : now - packet.m_Translation;
}

// The mirror image: with the same numbers, a piece at 1 goes to exactly 3, and one at 2 goes to 2
// + 2 = 4.
engine::Vector3 PositionAfter(const BridgeActionPacket& packet, engine::Vector3 now, engine::Vector3 end) {
    return packet.m_From && now == *packet.m_From ? end : now + packet.m_Translation;
}

void MovePistonSlider(const BridgeActionPacket& packet, PositionFunction positionFunction) {
    const Piston* piston = Pistons::FindByGuid(packet.m_Piston->m_Guid);
    if (!piston || !piston->m_Slider) return;
    // The recorded m_NormalizedValue is the slider's value at the end of the change, the
    // counterpart of a joint's m_Pos.
    MoveSlider(*piston->m_Slider, packet, packet.m_Piston->m_NormalizedValue, positionFunction);
    piston->m_Slider->MakeVisible();
}

void MoveSpringSlider(const BridgeActionPacket& packet, PositionFunction positionFunction) {
    BridgeSpring* spring = BridgeSprings::FindByGuid(packet.m_Spring->m_Guid);
    if (!spring || !spring->m_Slider) return;
    MoveSlider(*spring->m_Slider, packet, packet.m_Spring->m_NormalizedValue, positionFunction);
    // The slider has to be moved first, since the spring's free length is taken from its position;
    // the links are brought up to date after that.
    spring->UpdateFreeLengthFromSliderPos();
    spring->MaybeRecreateLinks();
    spring->UpdateLinks();
    spring->m_Slider->MakeVisible();
}

}  // namespace BridgeUndoRedo
