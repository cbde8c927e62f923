#pragma once

#include <chrono>
#include <cstdint>
#include <iosfwd>

namespace PrecisionTimerTestCs {

// The precise wall clock of Windows, which no system that the game runs on has.
struct HighResolutionDateTime {
    static constexpr bool IsAvailable = false;
    [[noreturn]] static std::chrono::system_clock::time_point UtcNow();  // throws a std::runtime_error
};

// The system's performance counter.
struct PT {
    static constexpr int64_t Frequency = 1'000'000'000;  // counts in a second
    static int64_t Now();
};

// Reads the timers' stopwatch and the counter in turn, a million times, tells the last hundred readings, and
// waits for a line.
struct Program {
    static void Main(std::ostream& out, std::istream& in);
};

}  // namespace PrecisionTimerTestCs
