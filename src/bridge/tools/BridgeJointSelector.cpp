/*
 * Ties a selector to one end of an edge: m_Side picks the joint, and both visibility and position
 * follow from that joint. Without an edge there is no joint, so the selector gets hidden and keeps
 * its position. Nothing is cached, so the two refresh methods have to be called again after the
 * edge or joint changes.
 */
#include "bridge/tools/BridgeJointSelector.h"

#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"
#include "game/GameStateManager.h"

FIELDS_OF(BridgeJointSelector)

BridgeJoint* BridgeJointSelector::GetAssociatedJoint() const {
    if (!m_Edge) return nullptr;
    return m_Side == BridgeJointSelectorSide::A ? m_Edge->m_JointA : m_Edge->m_JointB;
}

bool BridgeJointSelector::IsVisible() const {
    const BridgeJoint* joint = GetAssociatedJoint();
    return joint && joint->m_IsSplit && joint->IsActive() && GameStateManager::GetState() == GameState::BUILD;
}

void BridgeJointSelector::RefreshVisibility() {
    Object().SetActive(IsVisible());
}

void BridgeJointSelector::UpdateTransform() {
    constexpr float FromJoint = 0.5f;
    const BridgeJoint* joint = GetAssociatedJoint();
    if (!joint) return;
    // Points from the joint to the edge's own position. With the joint at x = 2 and the edge at x
    // = 6, the selector lands at x = 2.5.
    const engine::Vector3 toMiddle = m_Edge->GetTransform().Position() - joint->Position();
    GetTransform().SetPosition(joint->Position() + toMiddle.Normalized() * FromJoint);
}
