#include "bridge/tools/history/BridgeRedo.h"

#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/history/Replay.h"

bool BridgeRedo::CanRedo() {
    return !m_Stack.empty() && Replay::IsAllowed();
}

bool BridgeRedo::Redo() {
    if (!CanRedo()) return false;
    BridgeStep step = std::move(m_Stack.back());
    m_Stack.pop_back();
    // A step that the changed level has made impossible is dropped, and the next one is redone instead.
    if (!Replay::Redo(step)) return Redo();
    BridgeUndo::m_Stack.push_back(std::move(step));
    return true;
}

void BridgeRedo::RedoTranslateJoint(const BridgeActionPacket& packet) {
    if (BridgeJoint* joint = Replay::FindJoint(packet))
        Replay::MoveJoint(*joint, Replay::After(packet, joint->Position(), packet.m_Joint->m_Pos));
}

void BridgeRedo::RedoMakeAnchor(const BridgeActionPacket& packet) {
    if (BridgeJoint* joint = Replay::FindJoint(packet)) joint->MakeAnchor();
}

void BridgeRedo::RedoTranslatePistonSlider(const BridgeActionPacket& packet) {
    Replay::MovePistonSlider(packet, Replay::After);
}

void BridgeRedo::RedoTranslateSpringSlider(const BridgeActionPacket& packet) {
    Replay::MoveSpringSlider(packet, Replay::After);
}
