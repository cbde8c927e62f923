/*
 * Collects packets between StartRecording and FlushRecording, then hands them to BridgeUndo as one
 * step. The public edit methods only build a packet, and Record drops it if no recording runs.
 */
#include "bridge/tools/BridgeActions.h"

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/Piston.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/BridgeUndo.h"

void BridgeActions::StartRecording() {
    // Packets of a recording that was never flushed are discarded here.
    m_Recorded.clear();
    m_IsRecording = true;
}

void BridgeActions::FlushRecording() {
    m_IsRecording = false;
    // An empty recording adds no undo step and leaves redo intact.
    if (m_Recorded.empty()) return;
    BridgeUndo::m_Steps.push_back(std::move(m_Recorded));
    BridgeRedo::Reset();
    m_Recorded.clear();
}

void BridgeActions::Record(BridgeActionPacket packet) {
    if (m_IsRecording) m_Recorded.push_back(std::move(packet));
}

void BridgeActions::Delete(const BridgeJoint& joint) {
    Record({BridgeActionPacket::Kind::DeleteJoint, joint.m_Guid, 0.0f});
}

void BridgeActions::TranslateSpringSlider(const BridgeSpring& spring, float translation) {
    Record({BridgeActionPacket::Kind::TranslateSpringSlider, spring.m_Guid, translation});
}

void BridgeActions::TranslatePistonSlider(const Piston& piston, float translation) {
    Record({BridgeActionPacket::Kind::TranslatePistonSlider, piston.m_Guid, translation});
}
