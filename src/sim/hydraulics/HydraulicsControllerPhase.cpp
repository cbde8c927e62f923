#include <algorithm>

#include "bridge/actuators/Piston.h"
#include "bridge/joints/BridgeJoint.h"
#include "sim/hydraulics/HydraulicsController.h"
#include "sim/hydraulics/HydraulicsPhase.h"

// The functions of HydraulicsControllerPhase, which is declared in HydraulicsController.h.

namespace {

// A joint in a phase's list always opens.
SplitJointState Listed(SplitJointState state) {
    return state == SplitJointState::NONE_SPLIT ? SplitJointState::ALL_SPLIT : state;
}

}  // namespace

HydraulicsControllerPhase::HydraulicsControllerPhase(HydraulicsPhase* phase,
                                                     const std::vector<Piston*>& pistons,
                                                     const std::vector<BridgeJoint*>& joints)
    : m_HydraulicsPhase(phase), m_Pistons(pistons.begin(), pistons.end()) {
    for (BridgeJoint* joint : joints) AddSplitJoint(joint, joint->m_SplitJointState);
}

bool HydraulicsControllerPhase::AffectsPiston(const Piston* piston) const {
    return std::ranges::any_of(m_Pistons, [&](const auto& own) { return own.Get() == piston; });
}

bool HydraulicsControllerPhase::AffectsSplitJoint(const BridgeJoint* joint) const {
    return std::ranges::any_of(m_SplitJoints,
                               [&](const BridgeSplitJoint& own) { return own.m_BridgeJoint.Get() == joint; });
}

void HydraulicsControllerPhase::AddSplitJoint(BridgeJoint* joint, SplitJointState state) {
    m_SplitJoints.push_back({joint, Listed(state)});
}

void HydraulicsControllerPhase::SetStateForJoint(const BridgeJoint* joint, SplitJointState state) {
    for (BridgeSplitJoint& own : m_SplitJoints)
        if (own.m_BridgeJoint.Get() == joint) own.m_SplitJointState = state;
}

SplitJointState HydraulicsControllerPhase::GetStateForJoint(const BridgeJoint* joint) const {
    for (const BridgeSplitJoint& own : m_SplitJoints)
        if (own.m_BridgeJoint.Get() == joint) return own.m_SplitJointState;
    return SplitJointState::NONE_SPLIT;
}

void HydraulicsControllerPhase::RemoveSplitJoint(const BridgeJoint* joint) {
    std::erase_if(m_SplitJoints,
                  [&](const BridgeSplitJoint& own) { return own.m_BridgeJoint.Get() == joint; });
}

void HydraulicsControllerPhase::RemoveAllSplitJoints() {
    for (const BridgeSplitJoint& own : m_SplitJoints)
        if (own.m_BridgeJoint) own.m_BridgeJoint->m_SplitJointState = SplitJointState::NONE_SPLIT;
    m_SplitJoints.clear();
}

void HydraulicsControllerPhase::FixupSplitJointState() {
    for (BridgeSplitJoint& own : m_SplitJoints) {
        const bool isSinglePart = own.m_SplitJointState >= SplitJointState::A_SPLIT_ONLY;
        if (own.m_BridgeJoint && isSinglePart &&
            !own.m_BridgeJoint->HasConnectedEdgeUsingSplitJointPart(SplitJointPart::C))
            own.m_SplitJointState = SplitJointState::ALL_SPLIT;
    }
}

BridgeSplitJointProxy BridgeSplitJoint::MakeProxy() const {
    return {m_BridgeJoint ? m_BridgeJoint->m_Guid : "", m_SplitJointState};
}
