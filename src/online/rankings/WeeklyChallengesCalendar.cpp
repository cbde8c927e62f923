/*
 * Converts a UTC time into a week number counted from a baseline year and week. The day is
 * assigned to a year by that year's first Monday, then the weeks of the full years since the
 * baseline are added. The result is at least 1, also before the baseline.
 */
#include "online/rankings/WeeklyChallengesCalendar.h"

#include <algorithm>

#include "engine/core/DateText.h"
#include "online/rankings/WeeklyChallenges.h"

namespace {

using CalendarDay = WeeklyChallengesCalendar::Day;

// The first week of a year is the one that contains 4 January.
CalendarDay FirstMondayOf(int year) {
    const CalendarDay fourth = std::chrono::year(year) / std::chrono::January / 4;
    // Weekday differences run from 0 to 6. 4 January 2020 is a Saturday, so five days back gives
    // 30 December 2019.
    return fourth - (std::chrono::weekday(fourth) - std::chrono::Monday);
}

int WeekOfYear(CalendarDay day, int year) {
    return static_cast<int>((day - FirstMondayOf(year)).count() / 7) + 1;
}

}  // namespace

WeeklyChallengesCalendar::TimePoint WeeklyChallengesCalendar::Now() {
    return TimePoint(std::chrono::seconds((m_UtcTicks() - engine::TicksAt1970) / engine::TicksPerSecond));
}

int WeeklyChallengesCalendar::GetWeekRelativeToBaseline() {
    return GetWeekRelativeToBaseline(Now(), WeeklyChallenges::m_StartYear, WeeklyChallenges::m_StartWeek);
}

int WeeklyChallengesCalendar::GetWeekRelativeToBaseline(TimePoint utcDateTime, int baselineYear,
                                                        int baselineWeek) {
    const Day day = DayOf(utcDateTime);
    int year = static_cast<int>(std::chrono::year_month_day(day).year());
    if (day < FirstMondayOf(year)) year--;  // the day belongs to the last week of the previous year
    if (year < baselineYear) return 1;
    // This may be negative until the loop has run: 4 January 2021 gives 1 - 36 + 1 = -34, and the
    // 53 weeks of 2020 make it 19.
    int week = WeekOfYear(day, year) - baselineWeek + 1;
    for (int past = baselineYear; past < year; past++) week += GetWeeksInYear(past);
    return std::max(1, week);
}

int WeeklyChallengesCalendar::GetWeeksInYear(int year) {
    return WeekOfYear(std::chrono::year(year) / std::chrono::December / 31, year);
}
