#include "engine/platform/Fingers.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/platform/Screen.h"

namespace engine {
namespace {

// A finger rests when it hasn't moved for this long; the fingers of a pinch land within a shorter time.
constexpr float RestSeconds = 0.2f;
constexpr float JoinSeconds = 0.5f;  // the second finger of a pinch moves within this time

// How far a resting finger may move without being seen as moving. On a phone, this is about 2 mm.
float RestRadius() {
    return 2.5f * Fingers::TapRadius();
}

// Near the edge, the hand that holds the phone may touch the screen.
bool IsAtEdge(Vector2 position) {
    const float width = 4.0f * Fingers::TapRadius();
    const Vector2 size = Screen::Size();
    return std::min({position.x, position.y, size.x - position.x, size.y - position.y}) < width;
}

}  // namespace

float Fingers::TapRadius() {
    constexpr float Pixels = 10.0f;  // on a screen of the design height
    return Pixels * std::max(Screen::Size().y, Screen::DesignHeight) / Screen::DesignHeight;
}

Fingers::Finger* Fingers::Find(int id) {
    const auto found = std::ranges::find(m_Fingers, id, [](const Finger& finger) { return finger.touch.id; });
    return found == m_Fingers.end() ? nullptr : &*found;
}

const Fingers::Finger* Fingers::Pointer() const {
    const auto found =
        std::ranges::find_if(m_Fingers, [&](const Finger& finger) { return IsPointer(finger.touch.id); });
    return found == m_Fingers.end() ? nullptr : &*found;
}

bool Fingers::Has(int id) const {
    return std::ranges::any_of(m_Fingers, [&](const Finger& finger) { return finger.touch.id == id; });
}

bool Fingers::HasJustMoved(int id) const {
    return std::ranges::any_of(m_Fingers, [&](const Finger& finger) {
        return finger.touch.id == id && !(finger.touch.movement == Vector2());
    });
}

// Returns whether the pointer is dragging something. No other finger can take that over.
bool Fingers::IsDragging() const {
    return m_PointerDrags && PointerHasMoved();
}

bool Fingers::Rests(const Finger& finger) const {
    if (IsPointer(finger.touch.id) && IsDragging()) return false;
    return IsAtEdge(finger.touch.position) || Time::RealNow() - finger.restsSince >= RestSeconds;
}

bool Fingers::PointerRests() const {
    return Pointer() && Rests(*Pointer());
}

bool Fingers::PointerHasMoved() const {
    return Pointer() && Pointer()->hasMoved;
}

void Fingers::PutPointerToRest() {
    Find(*m_Pointer)->isActive = false;
    m_Pointer.reset();
    m_HavePinched = true;
}

void Fingers::BeginFrame(bool pointerDrags) {
    m_PointerDrags = pointerDrags && HasPointer();
    m_HavePinched &= !m_Fingers.empty();
    for (Finger& finger : m_Fingers) {
        finger.touch.movement = {};
        if (!m_HavePinched && !IsPointer(finger.touch.id)) finger.isActive &= !Rests(finger);
    }
}

void Fingers::Land(int id, Vector2 position) {
    const float now = Time::RealNow();
    Finger finger{.touch = {id, position, {}},
                  .restPosition = position,
                  .restsSince = now,
                  .pinchDeadline = IsDragging() ? now : now + JoinSeconds};
    if (m_Pointer) {
        const bool isFree = !m_PointerDrags && !PointerHasMoved() && CountActive() < 2;
        finger.isActive = isFree && !IsAtEdge(position);
    } else {
        for (Finger& other : m_Fingers) other.isActive &= !Rests(other);
        finger.isActive = true;
        m_Pointer = id;
        m_HavePinched = false;
    }
    m_Fingers.push_back(finger);
}

void Fingers::Move(int id, Vector2 position) {
    Finger& finger = *Find(id);
    finger.touch.movement += position - finger.touch.position;
    finger.touch.position = position;
    if (Distance(position, finger.restPosition) <= RestRadius()) return;
    const float now = Time::RealNow();
    finger.restPosition = position;
    finger.restsSince = now;
    finger.hasMoved = true;
    finger.isActive |= CountActive() < 2 && (!IsDragging() || now < finger.pinchDeadline);
    m_HavePinched |= m_Pointer && finger.isActive && CountActive() == 2;
}

void Fingers::Lift(int id) {
    // Two fingers that tap at the same time count as a pinch, so the first one presses nothing.
    const auto taps = [&](const Finger& finger) {
        return !IsPointer(finger.touch.id) && !Rests(finger) && Time::RealNow() < finger.pinchDeadline;
    };
    const bool isPointer = IsPointer(id);
    const bool areTapping = isPointer ? std::ranges::any_of(m_Fingers, taps) : taps(*Find(id));
    m_HavePinched |= m_Pointer && !IsDragging() && areTapping;
    std::erase_if(m_Fingers, [&](const Finger& finger) { return finger.touch.id == id; });
    if (isPointer) m_Pointer.reset();
}

int Fingers::CountActive() const {
    return static_cast<int>(std::ranges::count_if(m_Fingers, &Finger::isActive));
}

void Fingers::CollectActive(std::vector<Touch>& touches) const {
    touches.clear();
    for (const bool isPointer : {true, false})
        for (const Finger& finger : m_Fingers)
            if (finger.isActive && IsPointer(finger.touch.id) == isPointer) touches.push_back(finger.touch);
}

}  // namespace engine
