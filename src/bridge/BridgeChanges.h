#pragma once

#include <cstdint>
#include <utility>

// Counts everything that changes where edges are, how they look or what they cost: joints that move, pieces
// that appear or disappear, and sliders. Whoever derives something from all edges keeps a BridgeChanges, and
// works it out again only if there were changes. So a bridge at which nobody works costs next to nothing.
class BridgeChanges {
  public:
    static inline uint64_t m_Count = 1;

    static void Note() { m_Count++; }
    // Whether anything has changed since the last call. True at the first one.
    bool AreNew() { return std::exchange(m_Known, m_Count) != m_Count; }

  private:
    uint64_t m_Known = 0;
};
