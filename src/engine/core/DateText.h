#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// Points in time are ticks of 100 ns since the start of year 1.
namespace engine {

inline constexpr int64_t TicksAt1970 = 621355968000000000;
inline constexpr int64_t TicksPerSecond = 10000000;

int64_t UtcToLocalTicks(int64_t utcTicks);

inline constexpr std::string_view EnglishMonths = "Jan Feb Mar Apr May Jun Jul Aug Sep Oct Nov Dec";

// Writes a date. In the pattern, "yyyy" is the year, "yy" its last two digits, "MMM" the short name of the
// month and "tt" AM or PM. M (month), d (day), H (hour), h (hour from 1 to 12), m (minute) and s (second) are
// numbers, which have two digits if the letter is doubled. All other characters stay as they are: "MMM d
// yyyy, h:mm tt" gives "Dec 18 2026, 3:05 AM".
std::string DateText(int64_t ticks, std::string_view pattern, std::string_view months = EnglishMonths);

}  // namespace engine
