#include "engine/ui/controls/ScrollView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/content/FieldValues.h"
#include "engine/core/Time.h"
#include "engine/ui/controls/ScrollBar.h"

namespace engine {

FIELDS_OF_DERIVED(ScrollView, Widget, m_WheelStep, Optional, m_Content, m_Window, m_Bar)

namespace {

// The part of its speed that a scrolling list still has after a second.
constexpr float SpeedLeftAfterSecond = 0.1f;

}  // namespace

void ScrollView::Created() {
    if (m_Bar) m_Bar->m_OnMove.Add(this, [this](float position) { SetVerticalPosition(position); });
}

// A list that is shown again has stopped scrolling.
void ScrollView::Disabled() {
    m_IsDragged = false;
    m_Speed = 0.0f;
}

Element* ScrollView::Content() const {
    const SceneObject* child = m_Content ? nullptr : Object().FindChild("Content");
    if (child) m_Content = child->Get<Element>();
    return m_Content;
}

const Element& ScrollView::Window() const {
    return m_Window ? *m_Window : GetElement();
}

float ScrollView::Overflow() const {
    return Content() ? std::max(m_Content->Size().y - Window().Size().y, 0.0f) : 0.0f;
}

float ScrollView::VerticalPosition() const {
    const float overflow = Overflow();
    return overflow > 0.0f ? 1.0f - std::clamp(m_Content->Position().y / overflow, 0.0f, 1.0f) : 1.0f;
}

void ScrollView::SetVerticalPosition(float position) {
    m_Speed = 0.0f;
    MoveTo((1.0f - position) * Overflow());
}

void ScrollView::MoveTo(float y) {
    if (!Content()) return;
    const Vector2 position = m_Content->Position();
    y = std::clamp(y, 0.0f, Overflow());
    if (position.y != y) m_Content->SetPosition({position.x, y});
}

void ScrollView::ScrollTo(const Element& element) {
    if (!Content()) return;
    const Rect window = Window().PixelRect(), item = element.PixelRect();
    const float above = item.Max().y - window.Max().y, below = window.y - item.y;
    const float pixelsPerUnit = window.height / std::max(Window().Size().y, 1.0f);
    if (above <= 0.0f && below <= 0.0f) return;
    m_Speed = 0.0f;
    MoveTo(m_Content->Position().y + (above > 0.0f ? -above : below) / pixelsPerUnit);
}

void ScrollView::WheelTurned(float notches) {
    m_Speed = 0.0f;
    if (Content()) MoveTo(m_Content->Position().y - notches * m_WheelStep);
}

void ScrollView::DragStarted(PointerEvent& event) {
    if (event.button == 0) m_IsDragged = true;
}

void ScrollView::Dragged(PointerEvent& event) {
    if (!m_IsDragged || !Content()) return;
    const Element& window = Window();
    const float moved =
        window.PixelsToLocal(event.position).y - window.PixelsToLocal(event.position - event.movement).y;
    MoveTo(m_Content->Position().y + moved);
    // The average over about a tenth of a second, because a finger often rests for a moment before it is
    // lifted.
    const float time = Time::UnscaledFrameTime();
    if (time > 0.0f) m_Speed += (moved / time - m_Speed) * std::min(10.0f * time, 1.0f);
}

void ScrollView::DragEnded(PointerEvent&) {
    m_IsDragged = false;
}

bool ScrollView::AcceptsDrag(Vector2 offset) const {
    return CanScroll() && std::fabs(offset.y) > std::fabs(offset.x);
}

// A list that moves more slowly than this can already be read. The finger then presses what is under it.
bool ScrollView::StopScrolling() {
    constexpr float ReadableSpeed = 80.0f;  // units per second
    return std::abs(std::exchange(m_Speed, 0.0f)) > ReadableSpeed;
}

void ScrollView::LateUpdate() {
    const float time = Time::UnscaledFrameTime();
    if (Content() && !m_IsDragged && m_Speed != 0.0f) {
        const float wanted = m_Content->Position().y + m_Speed * time;
        MoveTo(wanted);
        m_Speed *= std::pow(SpeedLeftAfterSecond, time);
        const bool isAtEnd = m_Content->Position().y != wanted;
        if (isAtEnd || std::abs(m_Speed) < 5.0f) m_Speed = 0.0f;  // slower can't be seen
    } else if (Content()) {
        MoveTo(m_Content->Position().y);  // the content may have become shorter
    }
    if (!m_Bar) return;
    m_Bar->Object().SetActive(CanScroll());
    const float height = Content() ? m_Content->Size().y : 0.0f;
    m_Bar->Show(VerticalPosition(), height > 0.0f ? std::min(Window().Size().y / height, 1.0f) : 1.0f);
}

}  // namespace engine
