/*
 * Holds one phase's pistons and split joints as plain lists and finds entries by comparing
 * pointers one after another. A listed joint is meant to open, so adding one turns NONE_SPLIT into
 * ALL_SPLIT. NONE_SPLIT is also what a lookup returns for a joint that isn't listed.
 */
#include <algorithm>

#include "bridge/actuators/Piston.h"
#include "bridge/joints/BridgeJoint.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"

// The functions of HydraulicsControllerPhase, which is declared in HydraulicsController.h.

namespace {

// A joint in a phase's list always opens.
SplitJointState AsOpenState(SplitJointState state) {
    return state == SplitJointState::NONE_SPLIT ? SplitJointState::ALL_SPLIT : state;
}

}  // namespace

// Each joint enters with the state it carries itself. The joints must not be null, because that
// state is read here.
HydraulicsControllerPhase::HydraulicsControllerPhase(HydraulicsPhase* phase,
                                                     const std::vector<Piston*>& pistons,
                                                     const std::vector<BridgeJoint*>& joints)
    : m_HydraulicsPhase(phase), m_Pistons(pistons.begin(), pistons.end()) {
    for (BridgeJoint* joint : joints) AddSplitJoint(joint, joint->m_SplitJointState);
}

bool HydraulicsControllerPhase::AffectsPiston(const Piston* piston) const {
    return std::ranges::any_of(m_Pistons, [&](const auto& entry) { return entry.Get() == piston; });
}

bool HydraulicsControllerPhase::AffectsSplitJoint(const BridgeJoint* joint) const {
    return std::ranges::any_of(
        m_SplitJoints, [&](const BridgeSplitJoint& entry) { return entry.m_BridgeJoint.Get() == joint; });
}

// Doesn't look for an existing entry. With two entries for one joint, GetStateForJoint answers
// from the first, while SetStateForJoint and RemoveSplitJoint treat both.
void HydraulicsControllerPhase::AddSplitJoint(BridgeJoint* joint, SplitJointState state) {
    m_SplitJoints.push_back({joint, AsOpenState(state)});
}

void HydraulicsControllerPhase::SetStateForJoint(const BridgeJoint* joint, SplitJointState state) {
    for (BridgeSplitJoint& entry : m_SplitJoints)
        if (entry.m_BridgeJoint.Get() == joint) entry.m_SplitJointState = state;
}

SplitJointState HydraulicsControllerPhase::GetStateForJoint(const BridgeJoint* joint) const {
    for (const BridgeSplitJoint& entry : m_SplitJoints)
        if (entry.m_BridgeJoint.Get() == joint) return entry.m_SplitJointState;
    return SplitJointState::NONE_SPLIT;
}

void HydraulicsControllerPhase::RemoveSplitJoint(const BridgeJoint* joint) {
    std::erase_if(m_SplitJoints,
                  [&](const BridgeSplitJoint& entry) { return entry.m_BridgeJoint.Get() == joint; });
}

void HydraulicsControllerPhase::RemoveAllSplitJoints() {
    // Resets the joints' own state too, which RemoveSplitJoint leaves alone. This has to come
    // before the list is cleared.
    for (const BridgeSplitJoint& entry : m_SplitJoints)
        if (entry.m_BridgeJoint) entry.m_BridgeJoint->m_SplitJointState = SplitJointState::NONE_SPLIT;
    m_SplitJoints.clear();
}

void HydraulicsControllerPhase::FixupSplitJointState() {
    for (BridgeSplitJoint& entry : m_SplitJoints) {
        // Counts on the enum's order: the single-part states start at A_SPLIT_ONLY, with
        // NONE_SPLIT and ALL_SPLIT below it.
        const bool isSinglePart = entry.m_SplitJointState >= SplitJointState::A_SPLIT_ONLY;
        if (entry.m_BridgeJoint && isSinglePart &&
            !entry.m_BridgeJoint->HasConnectedEdgeUsingSplitJointPart(SplitJointPart::C))
            entry.m_SplitJointState = SplitJointState::ALL_SPLIT;
    }
}

BridgeSplitJointProxy BridgeSplitJoint::MakeProxy() const {
    return {m_BridgeJoint ? m_BridgeJoint->m_Guid : "", m_SplitJointState};
}
