#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/math/Vector2.h"

// A sorted list of positions, to find the nearest one quickly. Used where thousands of searches follow each
// other.
class SpatialIndex {
  public:
    explicit SpatialIndex(const std::vector<engine::Vector2>& positions) {
        m_SortedByX.reserve(positions.size());
        for (const engine::Vector2 position : positions)
            m_SortedByX.push_back({position, m_SortedByX.size()});
        std::ranges::sort(m_SortedByX, {}, [](const Entry& entry) { return entry.position.x; });
    }

    // Returns the index of the nearest position that is closer than `distance` and for which `fits` returns
    // true. If two are equally near, the one with the lower index.
    template <class Fits>
    std::optional<size_t> FindWithin(engine::Vector2 point, float distance, Fits fits) const {
        std::optional<size_t> nearest;
        const auto isLeftOf = [](const Entry& entry, float x) { return entry.position.x < x; };
        auto entry = std::lower_bound(m_SortedByX.begin(), m_SortedByX.end(), point.x - distance, isLeftOf);
        for (; entry != m_SortedByX.end() && entry->position.x <= point.x + distance; ++entry) {
            const float gap = Distance(entry->position, point);
            const bool isNearer = gap < distance || (nearest && gap == distance && entry->index < *nearest);
            if (!isNearer || !fits(entry->index)) continue;
            nearest = entry->index;
            distance = gap;
        }
        return nearest;
    }

  private:
    struct Entry {
        engine::Vector2 position;
        size_t index;
    };
    std::vector<Entry> m_SortedByX;
};
