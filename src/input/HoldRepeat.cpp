#include "input/HoldRepeat.h"

#include <algorithm>

#include "engine/core/Time.h"

bool IsRepeatDue(float& heldSeconds, float& secondsSinceRepeat) {
    constexpr float Delay = 0.3f, Pause = 0.05f;
    heldSeconds += engine::Time::UnscaledFrameTime();
    secondsSinceRepeat += engine::Time::UnscaledFrameTime();
    if (heldSeconds <= Delay || secondsSinceRepeat <= Pause) return false;
    secondsSinceRepeat =
        std::min(secondsSinceRepeat - Pause, Pause);  // a slow frame is made up for by one repeat
    return true;
}
