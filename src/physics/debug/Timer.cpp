/*
 * Writes begin and end marks into a fixed buffer, counting how deeply sections lie within each
 * other.
 */
#include "physics/debug/Timer.h"

#include <chrono>
#include <utility>

namespace KeloPhysics::Utils {

void Timer::Open(TimerId id) {
    if (currentDepth++ < maxDepth) AddEntry(id, true);
}

void Timer::Close(TimerId id) {
    // With `maxDepth` 1, an outer section goes from depth 0 to 1 and back and is recorded, while
    // one inside it goes from 1 to 2 and back and isn't. The test for 0 keeps a surplus End from
    // making the depth negative.
    if (currentDepth > 0 && --currentDepth < maxDepth) AddEntry(id, false);
}

void Timer::AddEntry(TimerId id, bool isBeginning) {
    if (nextFreeIndex < infosSize)
        infos[nextFreeIndex++] = {id, isBeginning, static_cast<uint32_t>(Timestamp())};
}

void Timer::SwapTimerStreams() {
    // Neither buffer is emptied here, so new entries go behind those already in the other one
    // until Clear resets the count.
    std::swap(infos, infosSecondBuffer);
    std::swap(nextFreeIndex, nextFreeIndexSecondary);
}

int64_t Timer::Timestamp() {
    using Ticks = std::chrono::duration<int64_t, std::ratio<1, Frequency>>;
    return std::chrono::duration_cast<Ticks>(std::chrono::steady_clock::now().time_since_epoch()).count();
}

std::string Timer::Info() {
    return "  Timer is high-resolution.\r\n  Timer frequency is " + std::to_string(Frequency) +
           " ticks per second.\r\n  Timer is accurate within " + std::to_string(1'000'000'000 / Frequency) +
           " nanoseconds.\r\n";
}

}  // namespace KeloPhysics::Utils
