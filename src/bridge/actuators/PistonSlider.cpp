/*
 * Places the piston's handle on the line through its joints and passes value changes on to the
 * edge. The piston computes its target length from the value when asked, so RecordChange only has
 * to record the undo step.
 */
#include "bridge/actuators/PistonSlider.h"

#include "bridge/actuators/Piston.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/history/BridgeActions.h"
#include "engine/content/FieldValues.h"
#include "engine/picking/PolygonCollider2D.h"
#include "progress/CampaignTutorial.h"

FIELDS_OF_DERIVED(PistonSlider, EdgeSlider, m_Piston)

void PistonSlider::Created() {
    if (!CampaignTutorial::IsRunning()) return;
    // In tutorials the handle is easier to hit.
    if (auto* collider = Object().GetBelow<engine::PolygonCollider2D>(engine::InactiveToo))
        for (engine::Vector2& point : collider->m_Points) point *= 1.5f;
}

void PistonSlider::UpdatePosition() {
    if (!m_Piston || !m_Piston->m_JointA || !m_Piston->m_JointB) return;
    // From the middle of the edge to half a length beyond joint B.
    GetTransform().SetPosition(LerpUnclamped(m_Piston->m_JointA->Position(), m_Piston->m_JointB->Position(),
                                             0.5f + m_NormalizedValue));
}

void PistonSlider::UpdateRotation() {
    if (m_Piston) GetTransform().SetAngle(m_Piston->CalculatePistonAngle());
}

void PistonSlider::SetNormalizedValue(float value) {
    EdgeSlider::SetNormalizedValue(value);
    // Runs for each new value, also in the middle of a drag, so the edge keeps up with the handle.
    if (m_Piston && m_Piston->m_Edge) m_Piston->m_Edge->ReinitHydraulicVisualization();
}

void PistonSlider::Drag(float from, engine::Vector3 movement) {
    if (!m_Piston || !m_Piston->m_JointA || !m_Piston->m_JointB) return;
    SetNormalizedValue(
        ValueAfter(from, movement, m_Piston->m_JointB->Position() - m_Piston->m_JointA->Position()));
}

void PistonSlider::RecordChange(float from) {
    if (m_Piston) BridgeActions::TranslatePistonSlider(*m_Piston, m_NormalizedValue - from, from);
}
