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
float Tremble() {
    return 2.5f * Fingers::Slip();
}

// Near the edge, the hand that holds the phone may touch the screen.
bool IsAtEdge(Vector2 place) {
    const float width = 4.0f * Fingers::Slip();
    const Vector2 size = Screen::Size();
    return std::min({place.x, place.y, size.x - place.x, size.y - place.y}) < width;
}

}  // namespace

float Fingers::Slip() {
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
bool Fingers::IsInStroke() const {
    return m_PointerCarries && PointerHasMoved();
}

bool Fingers::Rests(const Finger& finger) const {
    if (IsPointer(finger.touch.id) && IsInStroke()) return false;
    return IsAtEdge(finger.touch.position) || Time::HandNow() - finger.restsSince >= RestSeconds;
}

bool Fingers::PointerRests() const {
    return Pointer() && Rests(*Pointer());
}

bool Fingers::PointerHasMoved() const {
    return Pointer() && Pointer()->hasMoved;
}

void Fingers::PutPointerToRest() {
    Find(*m_Pointer)->acts = false;
    m_Pointer.reset();
    m_HavePinched = true;
}

void Fingers::BeginFrame(bool pointerCarries) {
    m_PointerCarries = pointerCarries && HasPointer();
    m_HavePinched &= !m_Fingers.empty();
    for (Finger& finger : m_Fingers) {
        finger.touch.movement = {};
        if (!m_HavePinched && !IsPointer(finger.touch.id)) finger.acts &= !Rests(finger);
    }
}

void Fingers::Land(int id, Vector2 place) {
    const float now = Time::HandNow();
    Finger finger{.touch = {id, place, {}},
                  .restPlace = place,
                  .restsSince = now,
                  .joinsUntil = IsInStroke() ? now : now + JoinSeconds};
    if (m_Pointer) {
        const bool isFree = !m_PointerCarries && !PointerHasMoved() && CountActing() < 2;
        finger.acts = isFree && !IsAtEdge(place);
    } else {
        for (Finger& other : m_Fingers) other.acts &= !Rests(other);
        finger.acts = true;
        m_Pointer = id;
        m_HavePinched = false;
    }
    m_Fingers.push_back(finger);
}

void Fingers::Move(int id, Vector2 place) {
    Finger& finger = *Find(id);
    finger.touch.movement += place - finger.touch.position;
    finger.touch.position = place;
    if (Distance(place, finger.restPlace) <= Tremble()) return;
    const float now = Time::HandNow();
    finger.restPlace = place;
    finger.restsSince = now;
    finger.hasMoved = true;
    finger.acts |= CountActing() < 2 && (!IsInStroke() || now < finger.joinsUntil);
    m_HavePinched |= m_Pointer && finger.acts && CountActing() == 2;
}

void Fingers::Lift(int id) {
    // Two fingers that tap at the same time count as a pinch, so the first one presses nothing.
    const auto taps = [&](const Finger& finger) {
        return !IsPointer(finger.touch.id) && !Rests(finger) && Time::HandNow() < finger.joinsUntil;
    };
    const bool isPointer = IsPointer(id);
    const bool areTapping = isPointer ? std::ranges::any_of(m_Fingers, taps) : taps(*Find(id));
    m_HavePinched |= m_Pointer && !IsInStroke() && areTapping;
    std::erase_if(m_Fingers, [&](const Finger& finger) { return finger.touch.id == id; });
    if (isPointer) m_Pointer.reset();
}

int Fingers::CountActing() const {
    return static_cast<int>(std::ranges::count_if(m_Fingers, &Finger::acts));
}

void Fingers::CollectActing(std::vector<Touch>& touches) const {
    touches.clear();
    for (const bool isPointer : {true, false})
        for (const Finger& finger : m_Fingers)
            if (finger.acts && IsPointer(finger.touch.id) == isPointer) touches.push_back(finger.touch);
}

}  // namespace engine
