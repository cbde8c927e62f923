#pragma once

#include <memory>
#include <vector>

#include "engine/core/Time.h"
#include "physics/debug/Timer.h"

namespace KeloPhysics::Utils {

// Adds up how long the sections of a step take, and shows the times as a table. A section within another one
// has its row below the row of that one.
class PerformanceTimerDisplay {
  public:
    static constexpr const char* NewLine = "\r\n";
    // Begin and end of three sections. Of a step with more entries, Gather returns only a notice.
    static constexpr int MaxEntries = 6;

    struct DisplayRow {
        TimerId id{};
        uint32_t totalTicks = 0;  // in the last step, see Timer::Frequency
        int numCalls = 0;         // in the last step
        int nextHistorySlot = 0;
        std::array<uint32_t, 100> history{};  // totalTicks of the last steps
        uint32_t numSamples = 0;
        uint32_t avgTicks = 0;
        uint32_t maxTicks = 0;
        DisplayRow* parent = nullptr;
        int indexInParent = -1;
        std::vector<std::unique_ptr<DisplayRow>> children;  // in the order in which they were first seen

        DisplayRow& FindOrAddRow(TimerId childId, bool forceAdd);  // true: a new row even if there is one
        // These three also change all rows below.
        void ClearFrameData();
        void StoreFrameData();
        void ResetMax();
    };

    static inline std::unique_ptr<DisplayRow> persistentRoot;

    static void Clear() { persistentRoot.reset(); }
    static void ResetMax();
    // Adds the entries of a step and returns the table. With `concatenate`, a section that comes several
    // times has one row.
    static std::string Gather(const Timer::Buffer& infos, int nextFreeIndex, bool showMax, bool showRealtime,
                              bool concatenate, float stepSeconds = engine::Time::FixedStep);

  private:
    static inline bool bufferOverflownMessageShown = false;
    static inline int numGathersToIgnore = 3;  // the first steps of a process are slower than all others
};

}  // namespace KeloPhysics::Utils
