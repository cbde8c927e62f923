#include "engine/platform/SteadyLift.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/platform/Device.h"

namespace engine {
namespace {

// Nobody reacts faster than this. So a finger that moves only later does it because it lifts.
constexpr float LiftSeconds = 0.1f;
constexpr float RestSeconds = 0.2f;  // before that
constexpr float LongestSlip = 0.7f;  // in millimeters; players correct by more, even when they are quick

}  // namespace

void SteadyLift::Land(int finger, Vector2 place) {
    m_Paths.try_emplace(finger);
    Follow(finger, place);
}

void SteadyLift::Follow(int finger, Vector2 place) {
    const auto known = m_Paths.find(finger);
    if (known == m_Paths.end()) return;
    const float now = Time::HandNow();
    Path& path = known->second;
    path.push_back({now, place});
    while (path.size() > 1 && path[1].time <= now - LiftSeconds - RestSeconds) path.pop_front();
}

Vector2 SteadyLift::PlaceAt(const Path& path, float time) {
    const auto next = std::ranges::upper_bound(path, time, {}, &Step::time);
    return next == path.begin() ? next->place : std::prev(next)->place;
}

Vector2 SteadyLift::LetGo(int finger, Vector2 place) {
    const auto known = m_Paths.extract(finger);
    const float lifts = Time::HandNow() - LiftSeconds, rests = lifts - RestSeconds;
    if (known.empty() || known.mapped().front().time > rests) return place;
    const Vector2 rest = PlaceAt(known.mapped(), lifts);
    const float slip = Distance(rest, place);
    // A slow finger moves on as before, and a resting one has hardly moved until now.
    const bool hasRested = Distance(PlaceAt(known.mapped(), rests), rest) < 0.75f * slip;
    return hasRested && slip <= LongestSlip * Device::PixelsPerMillimeter() ? rest : place;
}

}  // namespace engine
