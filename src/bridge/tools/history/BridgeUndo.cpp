#include "bridge/tools/history/BridgeUndo.h"

#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/history/BridgeRedo.h"
#include "bridge/tools/history/BridgeUndoRedo.h"
#include "game/build/GameStateBuild.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhases.h"

namespace {

// Edges from old files have no guid. They are found by their joints and material.
BridgeEdge* FindEdge(const BridgeEdgeProxy& record, bool enabled) {
    if (!record.m_Guid.empty()) return BridgeEdges::FindByGuid(record.m_Guid);
    const auto find =
        enabled ? BridgeEdges::FindEnabledEdgeByJointGuids : BridgeEdges::FindDisabledEdgeByJointGuids;
    return find(record.m_NodeA_Guid, record.m_NodeB_Guid, record.m_Material);
}

void RecreateEdge(const BridgeActionPacket& packet) {
    const BridgeEdge* edge = BridgeEdges::CreateEdgeFromProxy(*packet.m_Edge);
    if (!edge) return;
    if (edge->IsPiston() && packet.m_Piston) Pistons::CreatePistonFromProxy(*packet.m_Piston);
    if (edge->IsSpring() && packet.m_Spring) BridgeSprings::CreateSpringFromProxy(*packet.m_Spring);
}

// Necessary even for a piston that still exists and was only hidden by its deletion: the level editor may
// have replaced a phase since then, or added all pistons to it.
void RestorePhasesOfPiston(const BridgeActionPacket& packet) {
    Piston* piston = packet.m_Piston ? Pistons::FindByGuid(packet.m_Piston->m_Guid) : nullptr;
    if (!piston) return;
    for (const std::string& guid : *packet.m_PistonHydraulicPhases)
        HydraulicsController::AddPistonToHydraulicsPhase(HydraulicsPhases::FindByGuid(guid), piston);
    for (const std::string& guid : packet.m_PistonSkippedPhases.m_Guids) {
        const HydraulicsPhase* phase = HydraulicsPhases::FindByGuid(guid);
        // Contain is false for all phases if the level has lost its hydraulics controller: then each moves
        // the piston.
        if (phase && packet.m_PistonSkippedPhases.Contain(*phase) ==
                         HydraulicsController::PhaseAffectsPiston(phase, piston))
            HydraulicsController::TogglePiston(phase, piston);
    }
}

// Splits or unsplits the joint, with the details that were recorded before or after the step.
void SetSplit(const BridgeActionPacket& packet, bool isSplit) {
    BridgeJoint* joint = BridgeUndoRedo::FindJoint(packet);
    if (!joint) return;
    for (const std::optional<JointSplitSnapshot>* split : {&packet.m_SplitBefore, &packet.m_Split})
        if (*split && (*split)->m_IsSplit == isSplit) return (*split)->ApplyTo(*joint);
    if (!isSplit) return joint->UnSplit();
    joint->Split();
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(joint))
        edge->EnableJointSelectorForJoint(*joint);
}

}  // namespace

bool BridgeUndo::CanUndo() {
    return !m_Stack.empty() && BridgeUndoRedo::IsAllowed();
}

bool BridgeUndo::Undo() {
    if (!CanUndo()) return false;
    BridgeUndoStep step = std::move(m_Stack.back());
    m_Stack.pop_back();
    // A step that the changed level has made impossible is dropped, and the one before it is undone instead.
    if (!BridgeUndoRedo::Undo(step)) return Undo();
    BridgeRedo::m_Stack.push_back(std::move(step));
    return true;
}

void BridgeUndo::UndoCreateJoint(const BridgeActionPacket& packet) {
    const BridgeJoint* joint = BridgeUndoRedo::FindJoint(packet);
    // The joint has been turned into an anchor since then, so it belongs to the level.
    if (!joint || joint->m_IsAnchor) return;
    joint->Object().SetActive(false);
    GameStateBuild::ClearFirstBreakAttachedToJoint(joint->m_Guid);
}

void BridgeUndo::UndoDeleteJoint(const BridgeActionPacket& packet) {
    BridgeJoint* joint = BridgeUndoRedo::FindJoint(packet);
    if (joint)
        joint->Object().SetActive(true);
    else
        joint = BridgeJoints::CreateJointFromProxy(*packet.m_Joint);
    if (joint && packet.m_Split) packet.m_Split->ApplyTo(*joint);
}

void BridgeUndo::UndoTranslateJoint(const BridgeActionPacket& packet) {
    if (BridgeJoint* joint = BridgeUndoRedo::FindJoint(packet))
        BridgeUndoRedo::MoveJoint(
            *joint, BridgeUndoRedo::PositionBefore(packet, joint->m_BuildPos, packet.m_Joint->m_Pos));
}

void BridgeUndo::UndoCreateEdge(const BridgeActionPacket& packet) {
    BridgeEdge* edge = FindEdge(*packet.m_Edge, true);
    if (!edge) return;
    edge->ForceDisable();
    GameStateBuild::ClearFirstBreakAttachedToJoint(packet.m_Edge->m_NodeA_Guid);
}

void BridgeUndo::UndoDeleteEdge(const BridgeActionPacket& packet) {
    if (BridgeEdge* edge = FindEdge(*packet.m_Edge, false)) {
        edge->ForceEnable();
        edge->RefreshJointSelectorNumbers();
        edge->RefreshJointSelectorVisibility();
    } else {
        RecreateEdge(packet);
    }
    RestorePhasesOfPiston(packet);
}

void BridgeUndo::UndoMakeAnchor(const BridgeActionPacket& packet) {
    if (BridgeJoint* joint = BridgeUndoRedo::FindJoint(packet)) joint->RevertAnchor();
}

void BridgeUndo::UndoTranslatePistonSlider(const BridgeActionPacket& packet) {
    BridgeUndoRedo::MovePistonSlider(packet, BridgeUndoRedo::PositionBefore);
}

void BridgeUndo::UndoTranslateSpringSlider(const BridgeActionPacket& packet) {
    BridgeUndoRedo::MoveSpringSlider(packet, BridgeUndoRedo::PositionBefore);
}

void BridgeUndo::UndoSplitJoint(const BridgeActionPacket& packet) {
    SetSplit(packet, false);
}

void BridgeUndo::UndoUnSplitJoint(const BridgeActionPacket& packet) {
    SetSplit(packet, true);
}
