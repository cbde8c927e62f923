#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"

class SandboxItem;
class TerrainIsland;

// While the editor raises, lowers or moves terrain, TerrainLoad moves the vehicles, flags, checkpoints and
// anchors that stand on it up and down. Everything else stays, also if the ground covers it.
class TerrainLoad {
  public:
    // To be called before a change. While a button is held, all its changes count as one.
    static void Note(const std::vector<TerrainIsland*>& grounds);
    // To be called after each change. An anchor stays behind if the bridge holds it back.
    static void Follow();

  private:
    struct Load {
        engine::Ref<SandboxItem> item;
        engine::Ref<TerrainIsland> ground;
        engine::Vector3 place;  // the item's position before the change
        float height = 0.0f;    // of the ground before the change
    };
    static bool LeaveBehindWhatIsHeld();

    static inline OfLevel<std::vector<engine::Ref<TerrainIsland>>> m_Grounds{};
    static inline OfLevel<std::vector<Load>> m_Loads{};
    static inline OfLevel<bool> m_LeavesAnchors{false};
};
