#include "engine/platform/ReleaseStabilizer.h"

#include <algorithm>

#include "engine/core/Time.h"
#include "engine/platform/Device.h"

namespace engine {
namespace {

// Nobody reacts faster than this. So a finger that moves only later does it because it lifts.
constexpr float LiftSeconds = 0.1f;
constexpr float PauseSeconds = 0.08f;  // people rest for a tenth of a second or longer
constexpr float MaxSlip = 0.7f;        // in millimeters; players correct by more, even when they are quick
constexpr float Steadiness = 0.4f;     // how much a resting finger may move, as a share of its slip

}  // namespace

void ReleaseStabilizer::Land(int finger, Vector2 position) {
    m_Paths.try_emplace(finger);
    Move(finger, position);
}

void ReleaseStabilizer::Move(int finger, Vector2 position) {
    const auto known = m_Paths.find(finger);
    if (known == m_Paths.end()) return;
    const float now = Time::RealNow();
    Path& path = known->second;
    path.push_back({now, position});
    while (path.size() > 1 && path[1].time <= now - LiftSeconds - PauseSeconds) path.pop_front();
}

const ReleaseStabilizer::Step& ReleaseStabilizer::StepAt(const Path& path, float time) {
    const auto next = std::ranges::upper_bound(path, time, {}, &Step::time);
    return next == path.begin() ? *next : *std::prev(next);
}

// What the last frame showed holds, unless the finger has gone elsewhere since then. But if it had rested and
// then rolled, the steadiest pause that ended while it lifted holds.
Vector2 ReleaseStabilizer::Lift(int finger, Vector2 position) {
    const auto known = m_Paths.extract(finger);
    if (known.empty()) return position;
    const Path& path = known.mapped();
    const float now = Time::RealNow(), maxSlip = MaxSlip * Device::PixelsPerMillimeter();
    const auto notShown = std::ranges::lower_bound(path, now, {}, &Step::time);
    if (notShown == path.begin()) return position;
    const Vector2 shown = std::prev(notShown)->position;
    Vector2 wanted = Distance(shown, position) <= maxSlip ? shown : position;
    float minMoved = Steadiness * maxSlip;
    for (auto step = path.begin(); step != notShown; ++step) {
        const float end = std::next(step) == path.end() ? now : std::next(step)->time;
        if (end < now - LiftSeconds || end - PauseSeconds < path.front().time) continue;
        const Step& before = StepAt(path, end - PauseSeconds);
        const float moved = Distance(before.position, step->position),
                    slip = Distance(step->position, position);
        const bool isSteady = moved <= Steadiness * slip;
        // A slow finger moves on as before.
        const bool isSlower = moved * (now - step->time) <= Steadiness * slip * (step->time - before.time);
        if (!isSteady || !isSlower || moved > minMoved || slip > maxSlip) continue;
        minMoved = moved;
        wanted = step->position;
    }
    return wanted;
}

}  // namespace engine
