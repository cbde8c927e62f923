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
class SideEffectCheck {
  public:
    using Ids = std::vector<std::string>;

    SideEffectCheck();
    void ExpectUntouchedBy(Ids edited) const;

  private:
    struct State {
        SandboxItemType type{};
        engine::Vector2 position;
        std::string text;                 // its record in the level's file
        std::set<std::string> related{};  // the ids of what belongs to it, see FindRelated
        bool IsLike(const State& other) const { return position == other.position && text == other.text; }
    };
    using States = std::map<std::string, State>;

    static States TakeAll();
    static std::set<std::string> FindRelated(const SandboxItem& item);
    static bool IsBackAt(const SandboxItem& ground, const State& item);
    bool MayChange(const std::string& edited, const std::string& guid, const State* now) const;
    const State& Find(const std::string& guid) const;  // also finds an object that the edit has added
    void ExpectBridgeUntouchedBy(const Ids& edited) const;

    // The height and lock of each water. The key consists of the ids of the ground on both sides, and its
    // own.
    using Waters = std::map<std::array<std::string, 3>, std::pair<float, bool>>;
    static Waters TakeWaters();
    void ExpectWatersUntouchedBy(const Ids& edited) const;

    States m_Items;
    std::set<std::string> m_Edges;
    std::map<std::string, engine::Vector2> m_Joints;
    Waters m_Waters;
};
