#pragma once

#include <array>
#include <string>

#include "physics/debug/TimerId.h"

namespace KeloPhysics::Utils {

// The moment when a section of the step began or ended.
struct TimerInfo {
    TimerId id{};
    bool isBeginning = false;
    uint32_t elapsedTicks = 0;  // may wrap around, but differences stay right
};

// Records when the sections of a step begin and end, for PerformanceTimerDisplay. In the game `maxDepth` is
// 0, and a call costs one branch. Entries for which the buffer has no room are lost.
class Timer {
  public:
    static constexpr int infosSize = 16;
    static constexpr int64_t Frequency = 10'000'000;  // ticks in a second
    using Buffer = std::array<TimerInfo, infosSize>;

    static inline int maxDepth = 0;  // sections that lie deeper within others aren't recorded
    static inline int nextFreeIndexSecondary = 0;
    static inline Buffer infosSecondBuffer;  // can be read while the first one fills

    static void Begin(TimerId id) {
        if (maxDepth > 0) [[unlikely]]
            Open(id);
    }
    static void End(TimerId id) {
        if (maxDepth > 0) [[unlikely]]
            Close(id);
    }
    // Ends one section and begins the next.
    static void Split(TimerId id) { Split(TimerId::MatchLast, id); }
    static void Split(TimerId prevId_toRemove, TimerId id) {
        if (maxDepth <= 0) [[likely]]
            return;
        Close(prevId_toRemove);
        Open(id);
    }
    // For sections that overlap instead of lying within each other. The table cannot show these.
    static void BeginAsync(TimerId) {}
    static void EndAsync(TimerId) {}

    static bool isEmpty() { return nextFreeIndex == 0; }
    static void Clear() { nextFreeIndex = currentDepth = 0; }
    static void SwapTimerStreams();
    static int64_t Timestamp();
    static std::string Info();

  private:
    static void Open(TimerId id);
    static void Close(TimerId id);
    static void AddEntry(TimerId id, bool isBeginning);

    static inline int currentDepth = 0;
    static inline int nextFreeIndex = 0;
    static inline Buffer infos;
};

}  // namespace KeloPhysics::Utils
