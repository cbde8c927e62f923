#pragma once

#include <chrono>

#include "engine/core/DateText.h"
#include "online/rankings/WeeklyChallengesCalendar.h"

// Sets the date and time (UTC) from which the game works out the challenge of the week. It then stands still.
inline void SetDate(std::chrono::year_month_day day, std::chrono::seconds time = {}) {
    static int64_t ticks;
    const std::chrono::seconds since1970 = std::chrono::sys_days(day).time_since_epoch() + time;
    ticks = engine::TicksAt1970 + since1970.count() * engine::TicksPerSecond;
    WeeklyChallengesCalendar::m_UtcTicks = [] { return ticks; };
}
