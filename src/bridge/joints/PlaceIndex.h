#pragma once

#include <algorithm>
#include <optional>
#include <vector>

#include "engine/math/Vector2.h"

// Many places, for who asks again and again which of them is near.
class PlaceIndex {
  public:
    explicit PlaceIndex(const std::vector<engine::Vector2>& places) {
        m_FromLeft.reserve(places.size());
        for (const engine::Vector2 place : places) m_FromLeft.push_back({place, m_FromLeft.size()});
        std::ranges::sort(m_FromLeft, {}, [](const Entry& entry) { return entry.place.x; });
    }

    // The number of the nearest one that fits and is closer than the distance; on a tie the first.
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
