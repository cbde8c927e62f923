/*
 * Copies joints, edges, pistons and springs into records that outlast the live objects, and writes
 * the split state of a joint back. The packet constructors go through the MakeProxy functions and
 * note hydraulics phases by guid, so that undo and redo can look them up again. JointSplitSnapshot
 * reads HydraulicsController::m_ControllerPhases and the joint's edges, and ApplyTo writes to the
 * same places.
 */
#include "bridge/tools/history/BridgeActionPacket.h"

#include <algorithm>

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "level/SandboxSettings.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"

using engine::Vector3;

namespace {

// Returns a reference, so that the snapshot's constructor can read the part and ApplyTo can set
// it. An edge that doesn't have the joint as A is taken to have it as B, so pass only edges that
// end at this joint.
SplitJointPart& PartAt(const BridgeJoint& joint, BridgeEdge& edge) {
    return edge.m_JointA.Get() == &joint ? edge.m_JointAPart : edge.m_JointBPart;
}

// Whether an entry in a phase's list of split joints is still valid. Deleted joints stay in the list until a
// run or the level editor rebuilds it.
bool IsStillSplit(const BridgeSplitJoint& entry) {
    return entry.m_BridgeJoint && entry.m_BridgeJoint->IsActive() && entry.m_BridgeJoint->m_IsSplit;
}

}  // namespace

void SkippedPhases::Add(const HydraulicsPhase& phase) {
    m_Guids.push_back(phase.m_Guid);
    m_HadController = SandboxSettings::m_HydraulicControllerEnabled;
}

bool SkippedPhases::Contain(const HydraulicsPhase& phase) const {
    // Only a switch from on to off voids the list. If the controller was already off when the
    // phases were added, the list still counts.
    const bool hasLostController = m_HadController && !SandboxSettings::m_HydraulicControllerEnabled;
    return !hasLostController && std::ranges::find(m_Guids, phase.m_Guid) != m_Guids.end();
}

JointSplitSnapshot::JointSplitSnapshot(const BridgeJoint& joint) : m_IsSplit(joint.m_IsSplit) {
    for (const HydraulicsControllerPhase& phase : HydraulicsController::m_ControllerPhases) {
        if (!phase.m_HydraulicsPhase) continue;
        const auto& joints = phase.m_SplitJoints;
        // The index counts only the valid entries in front of the joint. In a list of A, a deleted
        // D, B and this joint, it is 2 and not 3, so it still fits after a rebuild has dropped D.
        const auto entry =
            std::ranges::find(joints, &joint, [](const auto& each) { return each.m_BridgeJoint.Get(); });
        if (entry == joints.end())
            m_SkippedPhases.Add(*phase.m_HydraulicsPhase);
        else
            m_Openings.push_back({phase.m_HydraulicsPhase->m_Guid, entry->m_SplitJointState,
                                  std::count_if(joints.begin(), entry, IsStillSplit)});
    }
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(&joint))
        m_Parts.emplace_back(edge->m_Guid, PartAt(joint, *edge));
}

void JointSplitSnapshot::ApplyTo(BridgeJoint& joint) const {
    if (m_IsSplit != joint.m_IsSplit) m_IsSplit ? joint.Split() : joint.UnSplit();
    // Takes the joint out of each list before the insertions below, which would otherwise add a
    // second entry for it.
    HydraulicsController::RemoveSplitJointFromAllPhases(&joint);
    for (const Opening& opening : m_Openings) {
        auto* phase = HydraulicsController::FindControllerPhaseWithHydraulicsPhase(
            HydraulicsPhases::FindByGuid(opening.phase));
        if (!phase) continue;
        auto& joints = phase->m_SplitJoints;
        auto position = joints.begin();
        // Steps over entries until `before` valid ones have been passed. With index 2 and the list
        // A, deleted D, B, it stops after B; with A, B it stops there too. If the list has become
        // shorter, the joint goes to the end.
        for (ptrdiff_t before = opening.index; position != joints.end() && before > 0; ++position)
            before -= IsStillSplit(*position);
        joints.insert(position, {&joint, opening.state});
    }
    // Has to follow the insertions: AffectsSplitJoint then holds for the restored phases, and
    // Contain rules out the skipped ones. What is left are phases that the snapshot doesn't know,
    // or all the others if the controller was lost.
    for (HydraulicsControllerPhase& phase : HydraulicsController::m_ControllerPhases)
        if (m_IsSplit && phase.m_HydraulicsPhase && !phase.AffectsSplitJoint(&joint) &&
            !m_SkippedPhases.Contain(*phase.m_HydraulicsPhase))
            phase.AddSplitJoint(&joint, SplitJointState::ALL_SPLIT);
    for (const auto& [guid, part] : m_Parts)
        if (BridgeEdge* edge = BridgeEdges::FindByGuid(guid)) PartAt(joint, *edge) = part;
    for (BridgeEdge* edge : BridgeEdges::GetEdgesConnectedToJoint(&joint))
        edge->EnableJointSelectorForJoint(joint);
}

BridgeActionPacket::BridgeActionPacket(BridgeAction action, const BridgeJoint& joint, Vector3 translation)
    : m_Action(action), m_Joint(BridgeJoints::MakeProxy(joint)), m_Translation(translation) {
    // A split or unsplit needs a snapshot even if the joint is now in one piece, because SetSplit
    // looks for the one whose m_IsSplit matches the state it wants.
    const bool changesSplit = action == BridgeAction::SPLIT_JOINT || action == BridgeAction::UNSPLIT_JOINT;
    if (joint.m_IsSplit || changesSplit) m_Split.emplace(joint);
}

BridgeActionPacket::BridgeActionPacket(BridgeAction action, const Piston& piston, Vector3 translation)
    : m_Action(action), m_Piston(Pistons::MakeProxy(piston)), m_Translation(translation) {}

BridgeActionPacket::BridgeActionPacket(BridgeAction action, const BridgeSpring& spring, Vector3 translation)
    : m_Action(action), m_Spring(BridgeSprings::MakeProxy(spring)), m_Translation(translation) {}

BridgeActionPacket::BridgeActionPacket(BridgeAction action, const BridgeEdge& edge)
    : m_Action(action), m_Edge(BridgeEdges::MakeProxy(edge)) {
    if (edge.m_SpringCoilVisualization) m_Spring = BridgeSprings::MakeProxy(*edge.m_SpringCoilVisualization);
    const Piston* piston = edge.IsPiston() ? Pistons::GetPistonOnEdge(&edge) : nullptr;
    if (!piston) return;
    m_Piston = Pistons::MakeProxy(*piston);
    // Set even if no phase moves the piston, because RestorePhasesOfPiston dereferences the list
    // whenever the packet has a piston.
    m_PistonHydraulicPhases.emplace();
    for (const HydraulicsControllerPhase& phase : HydraulicsController::m_ControllerPhases)
        if (phase.m_HydraulicsPhase && phase.AffectsPiston(piston))
            m_PistonHydraulicPhases->push_back(phase.m_HydraulicsPhase->m_Guid);
        else if (phase.m_HydraulicsPhase)
            m_PistonSkippedPhases.Add(*phase.m_HydraulicsPhase);
}
