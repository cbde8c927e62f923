#include "bridge/actuators/EdgeSlider.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "foundation/scene/Show.h"

FIELDS_OF(EdgeSlider, m_Handle)

void EdgeSlider::UpdateManual() {
    UpdateVisibility();
    UpdatePosition();
    UpdateRotation();
}

// It is hidden only together with the whole slider.
void EdgeSlider::UpdateVisibility() {
    Show(m_Handle, true);
}

void EdgeSlider::SetNormalizedValue(float value) {
    m_NormalizedValue = value;
    UpdatePosition();
}

void EdgeSlider::MakeVisible() {
    m_VisibilityExpiresTime = engine::Time::UnscaledNow() + SLIDER_VISIBLE_LINGER_SECONDS;
}
