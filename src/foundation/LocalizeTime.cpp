/*
 * Puts dates and remaining times into localized patterns from Localize::Get, choosing the pattern
 * by the largest unit needed.
 */
#include "foundation/LocalizeTime.h"

#include "engine/core/DateText.h"
#include "foundation/Localize.h"

std::string Localize::GetDate(std::string_view key, int64_t localTicks) {
    return engine::DateText(localTicks, Get(key), Get("DATE_MONTHS"));
}

std::string Localize::GetTimeLeft(std::chrono::seconds left) {
    using namespace std::chrono;
    if (left < 1min) return Get("UI_TIME_LEFT_SECONDS", std::to_string(left.count()));
    // Each unit keeps only what the next larger one leaves over: 93784 seconds are 1563 minutes,
    // shown as 3, then 26 hours, shown as 2, and 1 day.
    const std::string minutesLeft = std::to_string((floor<minutes>(left) % 1h).count());
    if (left < 1h) return Get("UI_TIME_LEFT_MINUTES", minutesLeft);
    const std::string hoursLeft = std::to_string((floor<hours>(left) % 24h).count());
    if (left < 24h) return Get("UI_TIME_LEFT_HOURS", hoursLeft, minutesLeft);
    return Get("UI_TIME_LEFT_DAYS", std::to_string(floor<days>(left).count()), hoursLeft, minutesLeft);
}
