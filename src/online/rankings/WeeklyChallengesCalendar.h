#pragma once

#include <chrono>
#include <cstdint>

#include "engine/core/Time.h"

// Counts the weeks of the challenges, in UTC. A week begins on Monday, and a year's first week is the first
// with four days in it. Unlike in the usual count, the last days of December never belong to that: there the
// week changes on 1 January. The service counts the same way.
class WeeklyChallengesCalendar {
  public:
    using Moment = std::chrono::sys_seconds;
    using Day = std::chrono::sys_days;

    static inline int64_t (*m_UtcTicks)() = engine::Time::UtcTicks;  // tests bring their own clock

    static Moment Now();
    static Day DayOf(Moment moment) { return std::chrono::floor<std::chrono::days>(moment); }

    static int GetWeekRelativeToBaseline();  // now; that of the first challenge is 1
    static int GetWeekRelativeToBaseline(Moment utcDateTime, int baselineYear, int baselineWeek);
    static int GetWeeksInYear(int year);
};
