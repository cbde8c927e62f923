#pragma once

#include <chrono>
#include <cstdint>
#include <string>
#include <string_view>

namespace Localize {

// A moment as the player's language writes it. The text of the key is a pattern of engine::DateText.
std::string GetDate(std::string_view key, int64_t localTicks);
// How long something still takes, such as "4d 14h 0m"; the last minute is counted in seconds.
std::string GetTimeLeft(std::chrono::seconds left);

}  // namespace Localize
