#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "records/level/SandboxItemType.h"

class SandboxItem;
class TerrainIsland;

// What an edit has to leave alone: all that neither stands on what was edited nor belongs to it. Made before
// the edit, and asked after it. Things are named by the ids that undo knows them by.
class Bystanders {
  public:
    using Ids = std::vector<std::string>;

    Bystanders();
    void ExpectUntouchedBy(const Ids& edited) const;

  private:
    struct Thing {
        SandboxItemType type{};
        engine::Vector2 place;
        std::string text;
        std::set<std::string> own{};  // what belongs to it
        bool IsLike(const Thing& other) const { return place == other.place && text == other.text; }
    };
    using Things = std::map<std::string, Thing>;

    static Things TakeAll();
    static std::set<std::string> OwnOf(const SandboxItem& item);
    static bool IsCarriedBy(const TerrainIsland& ground, const std::string& guid, const Thing& before,
                            const Thing& now);
    bool MayChange(const std::string& edited, const std::string& guid, const Thing* now) const;
    const Thing& Find(const std::string& guid) const;  // also one that was made by the edit
    void ExpectBridgeUntouchedBy(const Ids& edited) const;

    Things m_Things;
    std::set<std::string> m_Edges;
    std::map<std::string, engine::Vector2> m_Joints;
};
