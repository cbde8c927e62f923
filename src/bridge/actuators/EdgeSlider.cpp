/*
 * Stores a handle's value and keeps the handle in place, with position and rotation supplied by
 * the derived class. A new value moves the handle at once, without waiting for UpdateManual.
 */
#include "bridge/actuators/EdgeSlider.h"

#include "bridge/BridgeDirtyFlag.h"
#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/math/Numbers.h"
#include "foundation/scene/Visibility.h"

FIELDS_OF(EdgeSlider, m_Handle)

void EdgeSlider::UpdateManual() {
    UpdateVisibility();
    UpdatePosition();
    UpdateRotation();
}

// The handle always shows while its slider's object is active.
void EdgeSlider::UpdateVisibility() {
    SetVisible(m_Handle, true);
}

void EdgeSlider::SetNormalizedValue(float value) {
    m_NormalizedValue = value;
    BridgeDirtyFlag::MarkDirty();
    UpdatePosition();
}

float EdgeSlider::ValueAfter(float from, engine::Vector3 movement, engine::Vector3 edge) {
    // Only movement along the edge counts. For an edge (4, 0) and a movement (1, 3), 4 / 16 adds
    // 0.25.
    return engine::Clamp01(from + Dot(movement, edge) / edge.LengthSquared());
}

void EdgeSlider::MakeVisible() {
    m_VisibilityExpiresTime = engine::Time::UnscaledNow() + SLIDER_VISIBLE_LINGER_SECONDS;
}
