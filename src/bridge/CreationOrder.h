#pragma once

#include <algorithm>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Assert.h"
#include "foundation/Lives.h"

// Keeps the registries of the bridge (joints, edges, pistons, springs) in the order in which the player
// created their members. The results of the physics depend on that order. So a piece that is created again
// under its old guid, after a run or by undo, has to return to its old place in its registry.
class CreationOrder {
  public:
    // For a newly loaded bridge, whose records give the order. Anchors belong to the level and keep theirs.
    template <class Joint>
    static void Reset(const std::vector<Joint*>& joints) {
        m_Places.clear();
        for (const Joint* joint : joints)
            if (joint->m_IsAnchor) m_Places.try_emplace(joint->m_Guid, m_Places.size() + 1);
    }
    // Whether the records are in the remembered order.
    template <class Record>
    static bool IsThatOf(const std::vector<Record>& records) {
        return std::ranges::is_sorted(records, {},
                                      [](const Record& record) { return PlaceOf(record.m_Guid); });
    }

    // Moves the last member of a registry, which has just been created, to its place. Debris of the last run,
    // which has no guid, may still be in front of it.
    template <class Piece>
    static void PlaceLast(std::vector<Piece>& pieces) {
        ASSERT(!pieces.empty());
        const std::string& guid = pieces.back()->m_Guid;
        if (guid.empty()) return;
        const size_t own = m_Places.try_emplace(guid, m_Places.size() + 1).first->second;
        // Pieces that were destroyed in this frame may still be in the list, too. They are passed over,
        // because looking up their places takes long.
        const auto isLater = [own](const auto& piece) {
            return piece->Object().IsDestroyed() || piece->m_Guid.empty() || PlaceOf(piece->m_Guid) > own;
        };
        auto place = pieces.end() - 1;
        while (place != pieces.begin() && isLater(*std::prev(place))) --place;
        std::rotate(place, pieces.end() - 1, pieces.end());
    }

  private:
    static size_t PlaceOf(const std::string& guid) {
        const auto found = m_Places.find(guid);
        return found == m_Places.end() ? 0 : found->second;
    }

    static inline OfLevel<std::unordered_map<std::string, size_t>> m_Places{};
};
