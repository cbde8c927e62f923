#pragma once

#include <cstdint>
#include <utility>

// Counts everything that changes where edges are or whether they are shown: joints that move, pieces that
// appear or disappear, and sliders. Bridge::UpdateManual only visits the edges if there were changes, so a
// bridge at which nobody works costs next to nothing.
class BridgeDirtyFlag {
  public:
    static inline uint64_t m_Count = 1;

    static void MarkDirty() { m_Count++; }
    // Whether anything has changed since the last call.
    static bool TestAndClear() { return std::exchange(m_LastCount, m_Count) != m_Count; }

  private:
    static inline uint64_t m_LastCount = 0;
};
