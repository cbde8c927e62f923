#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/selectors/BridgeJointSelector.h"
#include "bridge/tools/selectors/BridgeJointSelectors.h"
#include "engine/scene/SceneObject.h"
#include "progress/CampaignTutorial.h"

// The part of BridgeEdge for ends at split joints: to which part of the joint each end belongs, and the
// selectors with which the player changes that.

void BridgeEdge::MaybeCreateJointSelectors() {
    if (CampaignTutorial::IsRunning()) return;
    const auto create = [&](const BridgeJoint* joint, engine::Ref<BridgeJointSelector>& selector,
                            BridgeJointSelectorSide side) {
        if (!joint || !joint->m_IsSplit || selector) return;
        selector = BridgeJointSelectors::Create(*this, side);
        if (!selector) return;
        selector->UpdateTransform();
        selector->RefreshNumber();
        selector->Object().SetActive(false);  // so that RefreshVisibility resolves overlaps
        selector->RefreshVisibility();
    };
    create(m_JointA, m_JointSelectorA, BridgeJointSelectorSide::A);
    create(m_JointB, m_JointSelectorB, BridgeJointSelectorSide::B);
}

void BridgeEdge::EnableJointSelectorForJoint(const BridgeJoint& joint) {
    for (BridgeJointSelector* selector : {m_JointSelectorA.Get(), m_JointSelectorB.Get()}) {
        if (!selector || selector->GetAssociatedJoint() != &joint || !selector->IsVisible()) continue;
        selector->Object().SetActive(true);
        selector->RefreshVisibility();
    }
    RefreshJointSelectorNumbers();
}

void BridgeEdge::DisableJointSelectorForJoint(const BridgeJoint& joint) {
    for (BridgeJointSelector* selector : {m_JointSelectorA.Get(), m_JointSelectorB.Get()})
        if (selector && selector->GetAssociatedJoint() == &joint) selector->Object().SetActive(false);
}

void BridgeEdge::RefreshJointSelectorNumbers() {
    if (m_JointSelectorA) m_JointSelectorA->RefreshNumber();
    if (m_JointSelectorB) m_JointSelectorB->RefreshNumber();
}

void BridgeEdge::RefreshJointSelectorVisibility() {
    if (m_JointSelectorA) m_JointSelectorA->RefreshVisibility();
    if (m_JointSelectorB) m_JointSelectorB->RefreshVisibility();
}

void BridgeEdge::UpdateJointSelectors() {
    if (m_JointSelectorA) m_JointSelectorA->UpdateTransform();
    if (m_JointSelectorB) m_JointSelectorB->UpdateTransform();
}

void BridgeEdge::ResolveJointSelectorOverlap() {
    for (BridgeJointSelector* selector : {m_JointSelectorA.Get(), m_JointSelectorB.Get()})
        if (selector && selector->IsVisible()) selector->ResolveOverlap();
}

int BridgeEdge::GetNumActiveJointSelectors() const {
    return (m_JointSelectorA && m_JointSelectorA->Object().IsActiveInTree()) +
           (m_JointSelectorB && m_JointSelectorB->Object().IsActiveInTree());
}

void BridgeEdge::ClampJointSelectorsToTwoWay() {
    if (m_JointAPart == SplitJointPart::C) m_JointAPart = SplitJointPart::B;
    if (m_JointBPart == SplitJointPart::C) m_JointBPart = SplitJointPart::B;
}

// Edges to the left of the joint belong to part A, those to its right to part B. At an anchor all belong to
// B, because part A is fixed there.
SplitJointPart BridgeEdge::CalculateJointPart(const BridgeJoint& joint) const {
    const bool liesRight = GetTransform().Position().x > joint.Position().x;
    return joint.m_IsAnchor || liesRight ? SplitJointPart::B : SplitJointPart::A;
}
