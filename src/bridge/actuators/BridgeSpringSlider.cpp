/*
 * Places the spring's handle on the line between the edge's two joints and turns drags into
 * stepped values. A drag changes just the stored value and the handle; the free length and the
 * coils follow when RecordChange closes the drag.
 */
#include "bridge/actuators/BridgeSpringSlider.h"

#include "bridge/actuators/BridgeSpring.h"
#include "bridge/actuators/BridgeSprings.h"
#include "bridge/edges/BridgeEdge.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/tools/history/BridgeActions.h"
#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"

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

void BridgeSpringSlider::Drag(float from, engine::Vector3 movement) {
    const BridgeEdge* edge = m_BridgeSpring ? m_BridgeSpring->m_ParentEdge.Get() : nullptr;
    if (!edge) return;
    const float value = ValueAfter(from, movement, edge->m_JointB->Position() - edge->m_JointA->Position());
    constexpr int Interval = BridgeSprings::SPRING_SLIDER_INTERVAL;
    // Snaps to whole steps of 5 percent. A value of 0.43 is 8.6 steps, which rounds to 9, so the
    // slider gets 0.45.
    const int percent = engine::RoundToInt(value * 100.0f / Interval) * Interval;
    SetNormalizedValue(static_cast<float>(percent) / 100.0f);
}

void BridgeSpringSlider::RecordChange(float from) {
    if (!m_BridgeSpring) return;
    BridgeActions::TranslateSpringSlider(*m_BridgeSpring, m_NormalizedValue - from, from);
    // The free length has to be current before MaybeRecreateLinks decides on the number of loops
    // from it. UpdateLinks comes last so that newly made coils are placed as well.
    m_BridgeSpring->UpdateFreeLengthFromSliderPos();
    m_BridgeSpring->MaybeRecreateLinks();
    m_BridgeSpring->UpdateLinks();
}
