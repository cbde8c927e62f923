#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/math/Vector2.h"

// A sorted list of positions, to find the nearest one quickly. Used where thousands of searches follow each
// other.
class PlaceIndex {
  public:
    explicit PlaceIndex(const std::vector<engine::Vector2>& places) {
        m_FromLeft.reserve(places.size());
        for (const engine::Vector2 place : places) m_FromLeft.push_back({place, m_FromLeft.size()});
        std::ranges::sort(m_FromLeft, {}, [](const Entry& entry) { return entry.place.x; });
    }

    // Returns the index of the nearest place that is closer than `distance` and for which `fits` returns
    // true. If two are equally near, the one with the lower index.
    template <class Fits>
    std::optional<size_t> FindWithin(engine::Vector2 point, float distance, Fits fits) const {
        std::optional<size_t> nearest;
        const auto isLeftOf = [](const Entry& entry, float x) { return entry.place.x < x; };
        auto entry = std::lower_bound(m_FromLeft.begin(), m_FromLeft.end(), point.x - distance, isLeftOf);
        for (; entry != m_FromLeft.end() && entry->place.x <= point.x + distance; ++entry) {
            const float gap = Distance(entry->place, point);
            const bool isNearer = gap < distance || (nearest && gap == distance && entry->number < *nearest);
            if (!isNearer || !fits(entry->number)) continue;
            nearest = entry->number;
            distance = gap;
        }
        return nearest;
    }

  private:
    struct Entry {
        engine::Vector2 place;
        size_t number;
    };
    std::vector<Entry> m_FromLeft;
};
