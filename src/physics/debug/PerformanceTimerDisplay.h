#pragma once

#include <memory>
#include <vector>

#include "engine/core/Time.h"
#include "physics/debug/Timer.h"

namespace KeloPhysics::Utils {

// Gathers the timer's entries, step after step, into a tree of rows, and words that as a table.
class PerformanceTimerDisplay {
  public:
    static constexpr const char* NewLine = "\r\n";
    static constexpr int MostEntries = 6;  // three sections

    struct DisplayRow {
        TimerId id{};
        uint32_t totalTicks = 0;  // this and the next: of the current gather
        int numCalls = 0;
        int nextHistorySlot = 0;
        std::array<uint32_t, 100> history{};
        uint32_t numSamples = 0;
        uint32_t avgTicks = 0;
        uint32_t maxTicks = 0;
        DisplayRow* parent = nullptr;
        int indexInParent = -1;
        std::vector<std::unique_ptr<DisplayRow>> children;  // in the order in which they were first seen

        DisplayRow& FindOrAddRow(TimerId childId, bool forceAdd);
        // Each with all rows below.
        void ClearFrameData();
        void StoreFrameData();
        void ResetMax();
    };

    static inline std::unique_ptr<DisplayRow> persistentRoot;
    static inline bool bufferOverflownMessageShown = false;
    static inline int numGathersToIgnore = 3;  // the first steps of a process are slow

    static void Clear() { persistentRoot.reset(); }
    static void ResetMax();
    // Concatenated, a section that comes twice under one parent has one row.
    static std::string Gather(const Timer::Buffer& infos, int nextFreeIndex, bool showMax, bool showRealtime,
                              bool concatenate, float stepSeconds = engine::Time::FixedStep);
};

}  // namespace KeloPhysics::Utils
