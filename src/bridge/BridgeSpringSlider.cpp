/*
 * Keeps the slider on its spring edge by placing it between the edge's joints and turning it to
 * the edge's angle at each update. A new value moves it at once, without waiting for the next
 * update. Without a spring or its edge, it stays where it is.
 */
#include "bridge/BridgeSpringSlider.h"

#include "bridge/BridgeEdge.h"
#include "bridge/BridgeJoint.h"
#include "bridge/BridgeSpring.h"
#include "bridge/Show.h"
#include "engine/FieldValues.h"
#include "engine/SpriteRenderer.h"
#include "engine/Time.h"

FIELDS_OF(BridgeSpringSlider, m_BridgeSpring, m_Handle)

void BridgeSpringSlider::UpdateManual() {
    UpdateVisibility();
    UpdatePosition();
    UpdateRotation();
}

// It is hidden only together with the whole slider.
void BridgeSpringSlider::UpdateVisibility() {
    Show(m_Handle, true);
}

void BridgeSpringSlider::UpdatePosition() {
    const BridgeEdge* edge = m_BridgeSpring ? m_BridgeSpring->m_ParentEdge.Get() : nullptr;
    if (!edge || !edge->m_JointA || !edge->m_JointB) return;
    // A value of 0 is at joint A and 1 at joint B: between x = 2 and x = 6, 0.25 gives x = 3.
    GetTransform().SetPosition(
        LerpUnclamped(edge->m_JointA->Position(), edge->m_JointB->Position(), m_NormalizedValue));
}

void BridgeSpringSlider::UpdateRotation() {
    const BridgeEdge* edge = m_BridgeSpring ? m_BridgeSpring->m_ParentEdge.Get() : nullptr;
    if (edge) GetTransform().SetAngle(edge->CalculateAngle());
}

void BridgeSpringSlider::SetNormalizedValue(float value) {
    m_NormalizedValue = value;
    UpdatePosition();
}

void BridgeSpringSlider::MakeVisible() {
    m_VisibilityExpiresTime = engine::Time::UnscaledNow() + SLIDER_VISIBLE_LINGER_SECONDS;
}
