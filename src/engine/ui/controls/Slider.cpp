/*
 * Maps a value between two limits onto a horizontal track and back. Pointer input goes through
 * SetFromPointer() to SetValue(), which rounds, limits, shows and reports it. A mouse sets the
 * value when pressed, a finger only by a tap or an accepted drag, so touching the slider to scroll
 * a list leaves it alone.
 */
#include "engine/ui/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"

namespace engine {

FIELDS_OF_DERIVED(Slider, Control, m_Min, m_Max, m_Value, m_IsInteger, Optional, m_Handle, m_Fill)

void Slider::SetValue(float value) {
    if (m_IsInteger) value = std::nearbyint(value);
    // Unlike std::clamp, this is defined even if m_Min is above m_Max; m_Min then wins. NaN passes
    // through and is rejected below.
    value = std::max(std::min(value, m_Max), m_Min);
    if (value == m_Value || std::isnan(value)) return;
    m_Value = value;
    ShowValue();
    m_OnChange.Invoke(value);
}

void Slider::SetLimits(float min, float max) {
    m_Min = min;
    m_Max = max;
    SetValue(m_Value);
    // Needed even if the value stays: 5 is at 0.5 between 0 and 10, but at 0.25 between 0 and 20.
    ShowValue();
}

void Slider::ShowValue() {
    const float fraction = m_Max > m_Min ? (m_Value - m_Min) / (m_Max - m_Min) : 0.0f;
    if (m_Handle) m_Handle->SetAnchors({{fraction, 0.5f}, {fraction, 0.5f}});
    if (m_Fill) m_Fill->SetAnchors({{0.0f, 0.0f}, {fraction, 1.0f}});
}

void Slider::SetFromPointer(const PointerEvent& event) {
    if (event.button != 0 || !IsInteractable()) return;
    const Element* track = m_Handle ? m_Handle->ParentElement() : &GetElement();
    const Rect rect = track->LocalRect();
    if (rect.width <= 0.0f) return;
    const float fraction = (track->PixelsToLocal(event.position).x - rect.x) / rect.width;
    // Limits 10 and 20 with fraction 0.3 give 13. Beyond the track's ends, the nearest limit is
    // used.
    SetValue(m_Min + (m_Max - m_Min) * std::clamp(fraction, 0.0f, 1.0f));
}

void Slider::PointerDown(PointerEvent& event) {
    Control::PointerDown(event);
    // Stored before SetFromPointer() can change the value.
    m_ValueBeforePress = m_Value;
    if (!event.isFinger) SetFromPointer(event);
}

void Slider::PointerUp(PointerEvent& event) {
    Control::PointerUp(event);
    if (Input::IsTap()) SetFromPointer(event);
}

bool Slider::AcceptsDrag(Vector2 offset) const {
    // A tie goes to the slider. A ScrollView takes only drags that are more vertical, so the two
    // never accept the same one.
    return std::fabs(offset.x) >= std::fabs(offset.y);
}

void Slider::Dragged(PointerEvent& event) {
    SetFromPointer(event);
}

}  // namespace engine
