#include "engine/platform/Fingers.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/platform/Screen.h"

namespace engine {
namespace {

constexpr float RestSeconds = 0.2f;  // the fingers of a pinch land closer to each other

// Where the hand that holds the phone reaches over.
bool IsAtEdge(Vector2 place) {
    const float width = 4.0f * Fingers::Slip();
    const Vector2 size = Screen::Size();
    return std::min({place.x, place.y, size.x - place.x, size.y - place.y}) < width;
}

}  // namespace

float Fingers::Slip() {
    return std::max(Screen::Size().y, 720.0f) / 72.0f;
}

Fingers::Finger* Fingers::Find(int id) {
    const auto found = std::ranges::find(m_Fingers, id, [](const Finger& finger) { return finger.touch.id; });
    return found == m_Fingers.end() ? nullptr : &*found;
}

bool Fingers::Has(int id) const {
    return std::ranges::any_of(m_Fingers, [&](const Finger& finger) { return finger.touch.id == id; });
}

bool Fingers::Rests(const Finger& finger) const {
    const bool isAtEdge = IsAtEdge(finger.touch.position);
    // A thumb may lie on something, too.
    if (m_PointerCarries && IsPointer(finger.touch.id)) return isAtEdge && !finger.hasMoved;
    return isAtEdge || Time::HandNow() - finger.restsSince >= RestSeconds;
}

bool Fingers::PointerRests() const {
    return std::ranges::any_of(
        m_Fingers, [&](const Finger& finger) { return IsPointer(finger.touch.id) && Rests(finger); });
}

void Fingers::BeginFrame(bool pointerCarries) {
    m_PointerCarries = pointerCarries && HasPointer();
    for (Finger& finger : m_Fingers) finger.touch.movement = {};
}

void Fingers::Land(int id, Vector2 place) {
    if (!m_Pointer)
        for (Finger& finger : m_Fingers) finger.acts &= !Rests(finger);
    const bool acts = !m_Pointer || (!m_PointerCarries && !IsAtEdge(place) && HasRoomForAnother());
    if (!m_Pointer) m_Pointer = id;
    m_Fingers.push_back({{id, place, {}}, place, Time::HandNow(), false, acts});
}

void Fingers::Move(int id, Vector2 place) {
    Finger& finger = *Find(id);
    finger.touch.movement += place - finger.touch.position;
    finger.touch.position = place;
    if (Distance(place, finger.restPlace) <= Slip()) return;
    finger.restPlace = place;
    finger.restsSince = Time::HandNow();
    finger.hasMoved = true;
    // No pinch begins in the middle of a stroke.
    const Finger* pointer = m_Pointer ? Find(*m_Pointer) : nullptr;
    const bool isInStroke = pointer && m_PointerCarries && pointer->hasMoved;
    finger.acts |= !isInStroke && HasRoomForAnother();
}

void Fingers::Lift(int id) {
    std::erase_if(m_Fingers, [&](const Finger& finger) { return finger.touch.id == id; });
    if (IsPointer(id)) m_Pointer.reset();
}

bool Fingers::HasRoomForAnother() const {
    return std::ranges::count_if(m_Fingers, &Finger::acts) < 2;
}

void Fingers::CollectActing(std::vector<Touch>& touches) const {
    touches.clear();
    for (const bool isPointer : {true, false})
        for (const Finger& finger : m_Fingers)
            if (finger.acts && IsPointer(finger.touch.id) == isPointer) touches.push_back(finger.touch);
}

}  // namespace engine
