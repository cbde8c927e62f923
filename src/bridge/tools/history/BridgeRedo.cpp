/*
 * Takes the newest undone step, applies it through BridgeUndoRedo and passes it back to the undo
 * stack. The functions for single changes handle the actions that have no opposite action to
 * borrow from BridgeUndo.
 */
#include "bridge/tools/history/BridgeRedo.h"

#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/history/BridgeUndoRedo.h"

bool BridgeRedo::CanRedo() {
    return !m_Stack.empty() && BridgeUndoRedo::IsAllowed();
}

bool BridgeRedo::Redo() {
    if (!CanRedo()) return false;
    BridgeUndoStep step = std::move(m_Stack.back());
    // The step leaves the stack before it is tried, so each repeated call has one step less and
    // the recursion ends at an empty stack.
    m_Stack.pop_back();
    // A step that the changed level has made impossible is dropped, and the next one is redone instead.
    if (!BridgeUndoRedo::Redo(step)) return Redo();
    BridgeUndo::m_Stack.push_back(std::move(step));
    return true;
}

void BridgeRedo::RedoTranslateJoint(const BridgeActionPacket& packet) {
    if (BridgeJoint* joint = BridgeUndoRedo::FindJoint(packet))
        BridgeUndoRedo::MoveJoint(
            *joint, BridgeUndoRedo::PositionAfter(packet, joint->Position(), packet.m_Joint->m_Pos));
}

void BridgeRedo::RedoMakeAnchor(const BridgeActionPacket& packet) {
    if (BridgeJoint* joint = BridgeUndoRedo::FindJoint(packet)) joint->MakeAnchor();
}

void BridgeRedo::RedoTranslatePistonSlider(const BridgeActionPacket& packet) {
    BridgeUndoRedo::MovePistonSlider(packet, BridgeUndoRedo::PositionAfter);
}

void BridgeRedo::RedoTranslateSpringSlider(const BridgeActionPacket& packet) {
    BridgeUndoRedo::MoveSpringSlider(packet, BridgeUndoRedo::PositionAfter);
}
