#include "bridge/actuators/BridgeSpringSlider.h"

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "engine/content/FieldValues.h"

FIELDS_OF_DERIVED(BridgeSpringSlider, EdgeSlider, m_BridgeSpring)

void BridgeSpringSlider::UpdatePosition() {
    const BridgeEdge* edge = m_BridgeSpring ? m_BridgeSpring->m_ParentEdge.Get() : nullptr;
    if (!edge || !edge->m_JointA || !edge->m_JointB) return;
    GetTransform().SetPosition(
        LerpUnclamped(edge->m_JointA->Position(), edge->m_JointB->Position(), m_NormalizedValue));
}

void BridgeSpringSlider::UpdateRotation() {
    const BridgeEdge* edge = m_BridgeSpring ? m_BridgeSpring->m_ParentEdge.Get() : nullptr;
    if (edge) GetTransform().SetAngle(edge->CalculateAngle());
}
