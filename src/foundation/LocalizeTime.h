#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

namespace Localize {

// A date in the player's language. The key's text is a pattern for engine::DateText. Ticks are 100 ns, in
// local time.
std::string GetDate(std::string_view key, int64_t localTicks);
// The time left until something ends, such as "4d 14h 0m"; the last minute is counted in seconds.
std::string GetTimeLeft(std::chrono::seconds left);

}  // namespace Localize
