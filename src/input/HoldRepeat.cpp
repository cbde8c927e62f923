/*
 * Times the repeats of a held button with two counters of the caller. Each repeat takes 0.05 s off
 * the second one, so 0.06 s leaves 0.01 s towards the next.
 */
#include "input/HoldRepeat.h"

#include <algorithm>

#include "engine/core/Time.h"

bool IsRepeatDue(float& heldSeconds, float& secondsSinceRepeat) {
    constexpr float DelaySeconds = 0.3f, PauseSeconds = 0.05f;
    heldSeconds += engine::Time::UnscaledFrameTime();
    secondsSinceRepeat += engine::Time::UnscaledFrameTime();
    if (heldSeconds <= DelaySeconds || secondsSinceRepeat <= PauseSeconds) return false;
    // A slow frame is made up for by one repeat.
    secondsSinceRepeat = std::min(secondsSinceRepeat - PauseSeconds, PauseSeconds);
    return true;
}
