/*
 * Reads two clocks in turn in a tight loop and prints only afterwards, so that the output doesn't
 * disturb the readings. Each clock's values are printed as the distance from its own start, since
 * the two needn't count from the same origin.
 */
#include "dev/timing/PrecisionTimerTest.h"

#include <ctime>
#include <istream>
#include <ostream>
#include <stdexcept>
#include <string>
#include <vector>

#include "physics/debug/Timer.h"

namespace PrecisionTimerTestCs {

std::chrono::system_clock::time_point HighResolutionDateTime::UtcNow() {
    throw std::runtime_error("High resolution clock isn't available.");
}

int64_t PT::Now() {
    timespec now{};
    // Time synchronization doesn't adjust this clock, so differences between readings aren't
    // stretched or shortened by it.
    clock_gettime(CLOCK_MONOTONIC_RAW, &now);
    // Frequency is also the number of nanoseconds in a second, so 2 s and 5 ns give 2,000,000,005.
    return now.tv_sec * Frequency + now.tv_nsec;
}

void Program::Main(std::ostream& out, std::istream& in) {
    using KeloPhysics::Utils::Timer;
    constexpr size_t Count = 1'000'000;
    // Filled in advance, so that the measured loop doesn't allocate.
    std::vector<int64_t> stopwatch(Count), counter(Count);
    Timer::Timestamp();  // the first reading of each clock is slow
    PT::Now();
    const int64_t stopwatchStart = Timer::Timestamp(), counterStart = PT::Now();
    for (size_t i = 0; i < Count; i++) {
        stopwatch[i] = Timer::Timestamp();
        counter[i] = PT::Now();
    }
    counter.back() = PT::Now();
    for (size_t i = Count - 100; i < Count; i++)
        out << "SW Ticks: " << stopwatch[i] - stopwatchStart << "\nPT Ticks: " << counter[i] - counterStart
            << "\n\n";
    std::string line;
    std::getline(in, line);
}

}  // namespace PrecisionTimerTestCs
