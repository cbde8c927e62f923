#include "engine/ui/controls/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/content/FieldValues.h"
#include "engine/platform/Input.h"

namespace engine {

FIELDS_OF_DERIVED(Slider, Control, m_Least, m_Most, m_Value, m_IsWhole, Optional, m_Handle, m_Fill)

void Slider::SetValue(float value) {
    if (m_IsWhole) value = std::nearbyint(value);
    value = std::max(std::min(value, m_Most), m_Least);
    if (value == m_Value || std::isnan(value)) return;
    m_Value = value;
    ShowValue();
    m_OnChange.Invoke(value);
}

void Slider::SetLimits(float least, float most) {
    m_Least = least;
    m_Most = most;
    SetValue(m_Value);
    ShowValue();
}

void Slider::ShowValue() {
    const float share = m_Most > m_Least ? (m_Value - m_Least) / (m_Most - m_Least) : 0.0f;
    if (m_Handle) m_Handle->SetAnchors({{share, 0.5f}, {share, 0.5f}});
    if (m_Fill) m_Fill->SetAnchors({{0.0f, 0.0f}, {share, 1.0f}});
}

void Slider::TakeFrom(const PointerEvent& event) {
    if (event.button != 0 || !IsInteractable()) return;
    const Element* track = m_Handle ? m_Handle->ParentElement() : &GetElement();
    const Rect rect = track->LocalRect();
    if (rect.width <= 0.0f) return;
    const float share = (track->PixelsToLocal(event.position).x - rect.x) / rect.width;
    SetValue(m_Least + (m_Most - m_Least) * std::clamp(share, 0.0f, 1.0f));
}

void Slider::PointerDown(PointerEvent& event) {
    Control::PointerDown(event);
    m_ValueBeforePress = m_Value;
    if (!event.isFinger) TakeFrom(event);
}

void Slider::PointerUp(PointerEvent& event) {
    Control::PointerUp(event);
    if (Input::IsTap()) TakeFrom(event);
}

bool Slider::FollowsFinger(Vector2 way) const {
    return std::fabs(way.x) >= std::fabs(way.y);
}

void Slider::Dragged(PointerEvent& event) {
    TakeFrom(event);
}

}  // namespace engine
