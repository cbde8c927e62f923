/*
 * Turns ticks into text, one run of equal pattern characters at a time, and shifts UTC ticks to
 * local time. Both first reduce the ticks to whole seconds since 1970, as the C library expects.
 * DateText does no time zone conversion itself, so a caller who wants local time passes it the
 * result of UtcToLocalTicks.
 */
#include "engine/core/DateText.h"

#include <algorithm>
#include <ctime>

namespace engine {
namespace {

std::time_t SecondsSince1970(int64_t ticks) {
    // Dividing before subtracting also rounds down before 1970: half a second earlier gives -1,
    // not 0.
    return ticks / TicksPerSecond - TicksAt1970 / TicksPerSecond;
}

std::string_view MonthName(std::string_view months, int month) {
    // If the names run out, the rest becomes empty, and so does the result.
    for (; month > 0; --month) months.remove_prefix(std::min(months.find(' '), months.size() - 1) + 1);
    return months.substr(0, months.find(' '));
}

// Returns the text for a run of equal characters in a pattern.
std::string DatePiece(const std::tm& date, std::string_view run, std::string_view months) {
    const auto padded = [run](int number) {
        const std::string digits = std::to_string(number);
        return std::string(run.size() - std::min(run.size(), digits.size()), '0') + digits;
    };
    switch (run.front()) {
        case 'y':
            return padded(run.size() == 2 ? date.tm_year % 100 : date.tm_year + 1900);
        case 'M':
            return run.size() >= 3 ? std::string(MonthName(months, date.tm_mon)) : padded(date.tm_mon + 1);
        case 'd':
            return padded(date.tm_mday);
        case 'H':
            return padded(date.tm_hour);
        case 'h':
            // Hours 0 and 12 both give 12, and 13 gives 1.
            return padded((date.tm_hour + 11) % 12 + 1);
        case 'm':
            return padded(date.tm_min);
        case 's':
            return padded(date.tm_sec);
        case 't':
            return date.tm_hour < 12 ? "AM" : "PM";
        default:
            return std::string(run);
    }
}

}  // namespace

int64_t UtcToLocalTicks(int64_t utcTicks) {
    const std::time_t seconds = SecondsSince1970(utcTicks);
    std::tm local{};
    localtime_r(&seconds, &local);
    // The offset is the one in force at that moment, including daylight saving time.
    return utcTicks + local.tm_gmtoff * TicksPerSecond;
}

std::string DateText(int64_t ticks, std::string_view pattern, std::string_view months) {
    const std::time_t seconds = SecondsSince1970(ticks);
    std::tm date{};
    gmtime_r(&seconds, &date);
    std::string text;
    while (!pattern.empty()) {
        // "MMM d" splits into "MMM", " " and "d".
        const std::string_view run = pattern.substr(0, pattern.find_first_not_of(pattern.front()));
        text += DatePiece(date, run, months);
        pattern.remove_prefix(run.size());
    }
    return text;
}

}  // namespace engine
