#pragma once

#include <chrono>
#include <cstdint>
#include <iosfwd>

namespace PrecisionTimerTestCs {

// A precise wall clock that only Windows has, and the game doesn't run there.
struct HighResolutionDateTime {
    static constexpr bool IsAvailable = false;
    [[noreturn]] static std::chrono::system_clock::time_point UtcNow();  // always throws std::runtime_error
};

// The system's performance counter.
struct PT {
    static constexpr int64_t Frequency = 1'000'000'000;  // counts in a second
    static int64_t Now();
};

// Compares the timers' stopwatch with the performance counter: reads both a million times, prints the last
// hundred readings, and waits for a line of input.
struct Program {
    static void Main(std::ostream& out, std::istream& in);
};

}  // namespace PrecisionTimerTestCs
