#pragma once

#include <algorithm>
#include <string>
#include <unordered_map>
#include <vector>

#include "foundation/Lives.h"

// The registries of the bridge stand in the order of creation, which decides every tie of the physics. What a
// run or an undo makes anew under its old guid goes back to its old place among the others.
class CreationOrder {
  public:
    static void Reset() { m_Places.clear(); }  // a bridge that is loaded brings its own order
    template <class Record>
    static bool IsThatOf(const std::vector<Record>& records) {
        return std::ranges::is_sorted(records, {},
                                      [](const Record& record) { return PlaceOf(record.m_Guid); });
    }

    template <class Piece>
    static void PlaceLast(std::vector<Piece>& pieces) {
        const std::string& guid = pieces.back()->m_Guid;
        if (guid.empty()) return;
        const size_t own = m_Places.try_emplace(guid, m_Places.size() + 1).first->second;
        auto place = pieces.end() - 1;
        while (place != pieces.begin() && PlaceOf((*std::prev(place))->m_Guid) > own) --place;
        std::rotate(place, pieces.end() - 1, pieces.end());
    }

  private:
    static size_t PlaceOf(const std::string& guid) {
        const auto found = m_Places.find(guid);
        return found == m_Places.end() ? 0 : found->second;
    }

    static inline OfLevel<std::unordered_map<std::string, size_t>> m_Places{};
};
