/*
 * Keeps the slider of a piston on the line through the piston's two joints, turned to the piston's
 * angle. UpdateManual refreshes visibility, position and rotation from the piston's current state,
 * while SetNormalizedValue moves the handle at once, without waiting for the next update.
 */
#include "bridge/PistonSlider.h"

#include "bridge/BridgeJoint.h"
#include "bridge/Piston.h"
#include "bridge/Show.h"
#include "engine/FieldValues.h"
#include "engine/PolygonCollider2D.h"
#include "engine/SpriteRenderer.h"
#include "engine/Time.h"
#include "progress/CampaignTutorial.h"

FIELDS_OF(PistonSlider, m_Piston, m_Handle)

void PistonSlider::Created() {
    if (!CampaignTutorial::IsRunning()) return;
    // Beginners get a larger target.
    if (auto* collider = Object().GetBelow<engine::PolygonCollider2D>(true))
        for (engine::Vector2& point : collider->m_Points) point *= 1.5f;
}

void PistonSlider::UpdateManual() {
    UpdateVisibility();
    UpdatePosition();
    UpdateRotation();
}

// It is hidden only together with the whole slider.
void PistonSlider::UpdateVisibility() {
    Show(m_Handle, true);
}

// The value is an offset from the middle of the edge: 0 is the midpoint, 0.5 is joint B, and 1
// lies half a length beyond B. That is why the interpolation must not be clamped. If the piston or
// a joint is missing, the slider stays where it was.
void PistonSlider::UpdatePosition() {
    if (!m_Piston || !m_Piston->m_JointA || !m_Piston->m_JointB) return;
    GetTransform().SetPosition(LerpUnclamped(m_Piston->m_JointA->Position(), m_Piston->m_JointB->Position(),
                                             0.5f + m_NormalizedValue));
}

void PistonSlider::UpdateRotation() {
    if (m_Piston) GetTransform().SetAngle(m_Piston->CalculatePistonAngle());
}

void PistonSlider::SetNormalizedValue(float value) {
    m_NormalizedValue = value;
    UpdatePosition();
}

void PistonSlider::MakeVisible() {
    m_VisibilityExpiresTime = engine::Time::UnscaledNow() + SLIDER_VISIBLE_LINGER_SECONDS;
}
