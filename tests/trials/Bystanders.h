#pragma once

#include <array>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/math/Vector2.h"
#include "records/level/SandboxItemType.h"

class SandboxItem;

// Checks that an edit in the level editor changes no other objects. It is made before the edit, and notes how
// everything is. After the edit, it reports each object that has changed, unless that object stands on the
// edited one or belongs to it. All ids are those by which undo knows the objects (m_UndoGuid).
class Bystanders {
  public:
    using Ids = std::vector<std::string>;

    Bystanders();
    void ExpectUntouchedBy(Ids edited) const;

  private:
    struct Thing {
        SandboxItemType type{};
        engine::Vector2 place;
        std::string text;             // its record in the level's file
        std::set<std::string> own{};  // the ids of what belongs to it, see OwnOf
        bool IsLike(const Thing& other) const { return place == other.place && text == other.text; }
    };
    using Things = std::map<std::string, Thing>;

    static Things TakeAll();
    static std::set<std::string> OwnOf(const SandboxItem& item);
    static bool IsBackAt(const SandboxItem& ground, const Thing& thing);
    bool MayChange(const std::string& edited, const std::string& guid, const Thing* now) const;
    const Thing& Find(const std::string& guid) const;  // also finds an object that the edit has added
    void ExpectBridgeUntouchedBy(const Ids& edited) const;

    // The height and lock of each water. The key consists of the ids of the ground on both sides, and its
    // own.
    using Waters = std::map<std::array<std::string, 3>, std::pair<float, bool>>;
    static Waters TakeWaters();
    void ExpectWatersUntouchedBy(const Ids& edited) const;

    Things m_Things;
    std::set<std::string> m_Edges;
    std::map<std::string, engine::Vector2> m_Joints;
    Waters m_Waters;
};
