#pragma once

#include <chrono>
#include <cstdint>

#include "engine/core/Time.h"

// Counts the weeks of the weekly challenges in UTC, as the service does. A week begins on Monday, and a
// year's first week is the first with at least four days in that year, as in ISO 8601. Unlike there, the last
// days of December never belong to the next year's first week: the week changes on 1 January instead.
class WeeklyChallengesCalendar {
  public:
    using TimePoint = std::chrono::sys_seconds;
    using Day = std::chrono::sys_days;

    static inline int64_t (*m_UtcTicks)() = engine::Time::UtcTicks;  // tests replace the clock

    static TimePoint Now();
    static Day DayOf(TimePoint time) { return std::chrono::floor<std::chrono::days>(time); }

    static int GetWeekRelativeToBaseline();  // the current week; the first challenge has week 1
    static int GetWeekRelativeToBaseline(TimePoint utcDateTime, int baselineYear, int baselineWeek);
    static int GetWeeksInYear(int year);
};
