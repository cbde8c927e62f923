/*
 * Keeps an entry for each hydraulics phase with the pistons and split joints that take part in it,
 * and how each joint comes apart. Most methods look up the entry of a phase first; without one,
 * changes do nothing and queries return a default. Additions go either to one given phase or to
 * all entries that accept new ones. Serialize and Deserialize translate the entries to and from
 * guids, so phases, pistons and joints must exist before loading. The flags against new additions
 * aren't part of that record and are kept separately, by guid.
 */
#include "sim/hydraulics/HydraulicsController.h"

#include <algorithm>

#include "bridge/CreationOrder.h"
#include "bridge/actuators/Piston.h"
#include "bridge/actuators/Pistons.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/core/Log.h"
#include "sim/hydraulics/HydraulicsPhase.h"
#include "sim/hydraulics/HydraulicsPhases.h"

namespace {

using ControllerPhase = HydraulicsControllerPhase;

// Calls `call` with the phase's entry, if it has one.
template <class Call>
void WithEntry(HydraulicsController::Phase phase, Call call) {
    // The call gets a reference into m_ControllerPhases, so it must not remove entries from there.
    if (ControllerPhase* found = HydraulicsController::FindControllerPhaseWithHydraulicsPhase(phase))
        call(*found);
}

template <class Call>
void ForEachAcceptingPhase(Call call) {
    for (ControllerPhase& phase : HydraulicsController::m_ControllerPhases)
        if (!phase.m_DisableNewAdditions) call(phase);
}

// A joint that a file lists always opens: into all of its parts, unless the state names a single one.
SplitJointState StateFromFile(SplitJointState state) {
    // Relies on the states for single parts standing together in the enum, from A_SPLIT_ONLY to
    // C_SPLIT_ONLY.
    const bool isPart = state >= SplitJointState::A_SPLIT_ONLY && state <= SplitJointState::C_SPLIT_ONLY;
    return isPart ? state : SplitJointState::ALL_SPLIT;
}

std::vector<Piston*> PistonsOf(const HydraulicsControllerPhaseProxy& record) {
    std::vector<Piston*> pistons;
    // Guids without a piston are passed over, so the result may be shorter than the record.
    for (const std::string& guid : record.m_PistonGuids)
        if (Piston* piston = Pistons::FindByGuid(guid)) pistons.push_back(piston);
    return pistons;
}

// Also sets how each of these joints comes apart.
std::vector<BridgeJoint*> SplitJointsOf(const HydraulicsControllerPhaseProxy& record) {
    std::vector<BridgeJoint*> joints;
    for (const BridgeSplitJointProxy& split : record.m_BridgeSplitJoints) {
        BridgeJoint* joint = BridgeJoints::FindByGuid(split.m_BridgeJointGuid);
        if (!joint) continue;
        // The returned list only holds joints, so the state is left on the joint itself. If
        // several records name the same joint, it keeps the state from the last one read.
        joint->SetSplitJointState(StateFromFile(split.m_SplitJointState));
        joints.push_back(joint);
    }
    return joints;
}

}  // namespace

void HydraulicsController::AddPhase(HydraulicsPhase* phase, const std::vector<Piston*>& pistons,
                                    const std::vector<BridgeJoint*>& joints) {
    // Doesn't check whether the phase already has an entry. A lookup would only ever find the
    // first of two, so callers have to check this themselves.
    m_ControllerPhases.emplace_back(phase, pistons, joints);
}

void HydraulicsController::RemovePhase(Phase phase) {
    std::erase_if(m_ControllerPhases,
                  [&](const auto& entry) { return entry.m_HydraulicsPhase.Get() == phase; });
}

// Empties the entries but keeps them, along with their flags against new additions. DestroyAll
// removes the entries as well.
void HydraulicsController::Reset() {
    for (ControllerPhase& phase : m_ControllerPhases) {
        phase.m_Pistons.clear();
        phase.m_SplitJoints.clear();
    }
}

void HydraulicsController::DestroyAll() {
    m_ControllerPhases.clear();
}

HydraulicsControllerPhase* HydraulicsController::FindControllerPhaseWithHydraulicsPhase(Phase phase) {
    for (ControllerPhase& entry : m_ControllerPhases)
        if (phase && entry.m_HydraulicsPhase.Get() == phase) return &entry;
    return nullptr;
}

bool HydraulicsController::PhaseAffectsPiston(Phase phase, const Piston* piston) {
    const ControllerPhase* found = FindControllerPhaseWithHydraulicsPhase(phase);
    return found && found->AffectsPiston(piston);
}

// Returns a copy, so changing the result has no effect on the phase.
std::vector<engine::Ref<Piston>> HydraulicsController::GetPistonsForPhase(Phase phase) {
    const ControllerPhase* found = FindControllerPhaseWithHydraulicsPhase(phase);
    return found ? found->m_Pistons : std::vector<engine::Ref<Piston>>();
}

void HydraulicsController::AddAllPistonsToPhase(Phase phase) {
    // Goes through the method for a single piston, which skips those already listed and keeps the
    // order. The flag against new additions isn't looked at, as the phase is named explicitly.
    for (Piston* piston : Pistons::m_Pistons) AddPistonToHydraulicsPhase(phase, piston);
}

void HydraulicsController::RemoveAllPistonsFromPhase(Phase phase) {
    WithEntry(phase, [](ControllerPhase& entry) { entry.m_Pistons.clear(); });
}

void HydraulicsController::TogglePiston(Phase phase, Piston* piston) {
    WithEntry(phase, [&](ControllerPhase& entry) {
        if (!piston) return;
        // Removal leaves the order of the others intact, but an added piston has to be sorted in,
        // so that is left to AddPistonToHydraulicsPhase.
        if (entry.AffectsPiston(piston))
            std::erase_if(entry.m_Pistons, [&](const auto& p) { return p.Get() == piston; });
        else
            AddPistonToHydraulicsPhase(phase, piston);
    });
}

void HydraulicsController::AddPistonToHydraulicsPhase(Phase phase, Piston* piston) {
    WithEntry(phase, [&](ControllerPhase& entry) {
        if (!piston || entry.AffectsPiston(piston)) return;
        entry.m_Pistons.emplace_back(piston);
        // The new piston was appended, so it is the only one that may be out of order.
        CreationOrder::MoveLastIntoOrder(entry.m_Pistons);
    });
}

void HydraulicsController::AddPistonToAllPhasesAcceptingNewAdditions(Piston* piston) {
    if (!piston) return;
    ForEachAcceptingPhase([&](ControllerPhase& phase) {
        if (!phase.AffectsPiston(piston)) phase.m_Pistons.emplace_back(piston);
    });
}

// Also reaches the phases that take no new additions, since that flag doesn't protect what they
// already list.
void HydraulicsController::RemovePistonFromAllPhases(const Piston* piston) {
    for (ControllerPhase& phase : m_ControllerPhases)
        std::erase_if(phase.m_Pistons, [&](const auto& entry) { return entry.Get() == piston; });
}

bool HydraulicsController::PhaseAffectsSplitJoint(Phase phase, const BridgeJoint* joint) {
    const ControllerPhase* found = FindControllerPhaseWithHydraulicsPhase(phase);
    return found && found->AffectsSplitJoint(joint);
}

std::vector<BridgeSplitJoint> HydraulicsController::GetSplitJointsForPhase(Phase phase) {
    const ControllerPhase* found = FindControllerPhaseWithHydraulicsPhase(phase);
    return found ? found->m_SplitJoints : std::vector<BridgeSplitJoint>();
}

void HydraulicsController::AddAllSplitJointsToPhase(Phase phase) {
    WithEntry(phase, [](ControllerPhase& entry) {
        for (BridgeJoint* joint : BridgeJoints::GetSplitjoints()) {
            // Joints that the phase already lists are set back to ALL_SPLIT, so a choice of a
            // single part is lost.
            if (entry.AffectsSplitJoint(joint))
                entry.SetStateForJoint(joint, SplitJointState::ALL_SPLIT);
            else
                entry.AddSplitJoint(joint, SplitJointState::ALL_SPLIT);
        }
    });
}

void HydraulicsController::AddSplitJointToPhase(BridgeJoint* joint, Phase phase) {
    WithEntry(phase, [&](ControllerPhase& entry) {
        // Takes over the state that the joint has at this moment, whereas ToggleSplitJoint begins
        // with ALL_SPLIT.
        if (joint) entry.AddSplitJoint(joint, joint->m_SplitJointState);
    });
}

void HydraulicsController::RemoveAllSplitJointsFromPhase(Phase phase) {
    WithEntry(phase, [](ControllerPhase& entry) { entry.RemoveAllSplitJoints(); });
}

void HydraulicsController::RemoveSplitJointFromPhase(const BridgeJoint* joint, Phase phase) {
    WithEntry(phase, [&](ControllerPhase& entry) { entry.RemoveSplitJoint(joint); });
}

// The state isn't remembered: a joint that opened into a single part has ALL_SPLIT after being
// switched off and on again.
void HydraulicsController::ToggleSplitJoint(Phase phase, BridgeJoint* joint) {
    WithEntry(phase, [&](ControllerPhase& entry) {
        if (!joint) return;
        if (entry.AffectsSplitJoint(joint))
            entry.RemoveSplitJoint(joint);
        else
            entry.AddSplitJoint(joint, SplitJointState::ALL_SPLIT);
    });
}

void HydraulicsController::AddSplitJointToAllPhasesAcceptingNewAdditions(BridgeJoint* joint) {
    if (!joint) return;
    ForEachAcceptingPhase([&](ControllerPhase& phase) {
        // A joint that is already listed is left alone, so that it keeps its state in this phase.
        if (!phase.AffectsSplitJoint(joint)) phase.AddSplitJoint(joint, SplitJointState::ALL_SPLIT);
    });
}

void HydraulicsController::RemoveSplitJointFromAllPhases(const BridgeJoint* joint) {
    for (ControllerPhase& phase : m_ControllerPhases) phase.RemoveSplitJoint(joint);
}

void HydraulicsController::RemoveJointFromAllPhases(const BridgeJoint* joint) {
    for (ControllerPhase& phase : m_ControllerPhases) {
        // Erases the first match in each phase, which is enough as long as a phase lists a joint
        // only once.
        const auto found = std::ranges::find_if(
            phase.m_SplitJoints, [&](const auto& entry) { return entry.m_BridgeJoint.Get() == joint; });
        if (found != phase.m_SplitJoints.end()) phase.m_SplitJoints.erase(found);
    }
}

SplitJointState HydraulicsController::GetSplitJointStateForPhase(Phase phase, const BridgeJoint* joint) {
    const ControllerPhase* found = FindControllerPhaseWithHydraulicsPhase(phase);
    // Without an entry the answer is ALL_SPLIT, so this can't tell whether the joint takes part;
    // PhaseAffectsSplitJoint does.
    return found ? found->GetStateForJoint(joint) : SplitJointState::ALL_SPLIT;
}

void HydraulicsController::SetSplitJointStateForPhase(Phase phase, const BridgeJoint* joint,
                                                      SplitJointState state) {
    WithEntry(phase, [&](ControllerPhase& entry) { entry.SetStateForJoint(joint, state); });
}

void HydraulicsController::CopySplitJointState(const BridgeJoint* source, const BridgeJoint* destination) {
    for (ControllerPhase& phase : m_ControllerPhases) {
        // Works phase by phase, as the source may have a different state in each. Where the source
        // isn't listed, the destination is taken out too, so that it doesn't open in a phase in
        // which the source stays closed.
        if (phase.AffectsSplitJoint(source))
            phase.SetStateForJoint(destination, phase.GetStateForJoint(source));
        else
            phase.RemoveSplitJoint(destination);
    }
}

void HydraulicsController::FixupSplitJointStateInAllPhases() {
    for (ControllerPhase& phase : m_ControllerPhases) phase.FixupSplitJointState();
}

void HydraulicsController::EnableNewAdditionsFromPhase(Phase phase) {
    WithEntry(phase, [](ControllerPhase& entry) { entry.m_DisableNewAdditions = false; });
}

void HydraulicsController::DisableNewAdditionsFromPhase(Phase phase) {
    WithEntry(phase, [](ControllerPhase& entry) { entry.m_DisableNewAdditions = true; });
}

// Stores guids instead of pointers, so the flags can be applied to new entries after the old ones
// have been replaced, for example by Deserialize. Flags from an earlier call are dropped.
void HydraulicsController::SaveDisableNewAdditionsState() {
    m_DisableNewAdditionsMap.clear();
    for (const ControllerPhase& phase : m_ControllerPhases)
        if (phase.m_HydraulicsPhase)
            m_DisableNewAdditionsMap.emplace(phase.m_HydraulicsPhase->m_Guid, phase.m_DisableNewAdditions);
}

void HydraulicsController::RestoreDisableNewAdditionsState() {
    // The entries must exist again by now. Guids whose phase or entry is gone are ignored, and the
    // map is kept, so the same flags can be restored more than once.
    for (const auto& [guid, disabled] : m_DisableNewAdditionsMap)
        WithEntry(HydraulicsPhases::FindByGuid(guid),
                  [disabled = disabled](ControllerPhase& entry) { entry.m_DisableNewAdditions = disabled; });
}

void HydraulicsController::OnLayoutLoaded() {
    // The saved flags belong to the layout before this one and must not be applied to its phases.
    m_DisableNewAdditionsMap.clear();
}

HydraulicsControllerProxy HydraulicsController::Serialize() {
    HydraulicsControllerProxy proxy;
    for (ControllerPhase& phase : m_ControllerPhases) {
        // Every entry gets a record, even if all its pistons and joints are left out below. A
        // record without any phases would make Deserialize add everything to all phases.
        HydraulicsControllerPhaseProxy& record = proxy.m_Phases.emplace_back();
        if (phase.m_HydraulicsPhase) record.m_HydraulicsPhaseGuid = phase.m_HydraulicsPhase->m_Guid;
        for (const auto& piston : phase.m_Pistons)
            if (piston && piston->Object().IsActiveInTree()) record.m_PistonGuids.push_back(piston->m_Guid);
        for (BridgeSplitJoint& joint : phase.m_SplitJoints) {
            // This changes the live entry too, not just the record. A listed joint always opens,
            // and StateFromFile follows the same rule when loading.
            if (joint.m_SplitJointState == SplitJointState::NONE_SPLIT)
                joint.m_SplitJointState = SplitJointState::ALL_SPLIT;
            const BridgeJoint* bridgeJoint = joint.m_BridgeJoint;
            if (bridgeJoint && bridgeJoint->IsActive() && bridgeJoint->m_IsSplit)
                record.m_BridgeSplitJoints.push_back(joint.MakeProxy());
        }
    }
    return proxy;
}

void HydraulicsController::Deserialize(int32_t version, const HydraulicsControllerProxy* proxy) {
    // Without a record the present entries stay, whereas a record without phases replaces them.
    if (!proxy) return;
    m_ControllerPhases.clear();
    // If the bridge lists no phases, all of its pistons and split joints take part in all phases of the
    // level.
    if (proxy->m_Phases.empty())
        for (HydraulicsPhase* phase : HydraulicsPhases::m_Phases)
            AddPhase(phase, Pistons::m_Pistons, BridgeJoints::GetSplitjoints());

    // Phases of the level that the record doesn't name get no entry. If it names one of three, the
    // other two affect no pistons or joints.
    for (const HydraulicsControllerPhaseProxy& record : proxy->m_Phases) {
        HydraulicsPhase* phase = HydraulicsPhases::FindByGuid(record.m_HydraulicsPhaseGuid);
        if (!phase) {
            engine::LogWarning("Could not find HydraulicsPhase with GUID " + record.m_HydraulicsPhaseGuid +
                               " when deserializing Hydraulic Controller");
            // Only this record is lost; the others are still loaded.
            continue;
        }
        // Has to come right before AddPhase, so that the joints carry the states of this record
        // and not those of the next when the entry is made.
        const std::vector<BridgeJoint*> joints = SplitJointsOf(record);
        // If two records name the same phase, the pistons and joints of the first are kept.
        if (!FindControllerPhaseWithHydraulicsPhase(phase)) AddPhase(phase, PistonsOf(record), joints);
        // Needs the entry from the line above. It gives the phase every split joint, with the
        // state ALL_SPLIT; from version 3 on, the list in the record is used as it is.
        if (version <= 2) AddAllSplitJointsToPhase(phase);  // these files don't list split joints
    }
}
