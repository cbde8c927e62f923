#pragma once

#include <algorithm>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/core/Assert.h"
#include "foundation/ScopedState.h"

// Keeps the registries of the bridge (joints, edges, pistons, springs) in the order in which the player
// created their members. The results of the physics depend on that order. So a piece that is created again
// under its old guid, after a run or by undo, has to return to its old position in its registry.
class CreationOrder {
  public:
    // For a newly loaded bridge, whose records give the order. Anchors belong to the level and keep theirs.
    template <class Joint>
    static void Reset(const std::vector<Joint*>& joints) {
        m_Indices.clear();
        for (const Joint* joint : joints)
            if (joint->m_IsAnchor) m_Indices.try_emplace(joint->m_Guid, m_Indices.size() + 1);
    }
    // Whether the records are all known, and in the remembered order.
    template <class Record>
    static bool Matches(const std::vector<Record>& records) {
        const auto index = [](const Record& record) { return IndexOf(record.m_Guid); };
        const auto isKnown = [](const Record& record) {
            return record.m_Guid.empty() || IndexOf(record.m_Guid) > 0;
        };
        return std::ranges::all_of(records, isKnown) && std::ranges::is_sorted(records, {}, index);
    }

    // Moves the last member of a registry, which has just been created, to its position. Debris of the last
    // run, which has no guid, may still be in front of it.
    template <class Piece>
    static void MoveLastIntoOrder(std::vector<Piece>& pieces) {
        ASSERT(!pieces.empty());
        const std::string& guid = pieces.back()->m_Guid;
        if (guid.empty()) return;
        const size_t index = m_Indices.try_emplace(guid, m_Indices.size() + 1).first->second;
        // Pieces that were destroyed in this frame may still be in the list, too. They are passed over,
        // because looking up their indices takes long.
        const auto isLater = [index](const auto& piece) {
            return piece->Object().IsDestroyed() || piece->m_Guid.empty() || IndexOf(piece->m_Guid) > index;
        };
        auto position = pieces.end() - 1;
        while (position != pieces.begin() && isLater(*std::prev(position))) --position;
        std::rotate(position, pieces.end() - 1, pieces.end());
    }

  private:
    static size_t IndexOf(const std::string& guid) {
        const auto found = m_Indices.find(guid);
        return found == m_Indices.end() ? 0 : found->second;
    }

    static inline LevelScoped<std::unordered_map<std::string, size_t>> m_Indices{};
};
