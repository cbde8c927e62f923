#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"

class SandboxItem;
class TerrainIsland;

// While the editor raises, lowers or moves terrain, TerrainLoad moves the vehicles, flags, checkpoints and
// anchors that stand on it up and down. Boats follow the water that they float on. Everything else stays,
// also if the ground covers it.
class TerrainLoad {
  public:
    static void Note(const std::vector<TerrainIsland*>& grounds);  // to be called before a change
    // To be called after each change. An anchor stays behind if the bridge holds it back.
    static void Follow();
    static void Settle();  // to be called when the player has finished

  private:
    struct Load {
        engine::Ref<SandboxItem> item;
        engine::Ref<TerrainIsland> ground;
        engine::Vector3 place;  // the item's position before the change
        float height = 0.0f;    // height of the ground or water below it before the change
    };
    static float HeightBelow(const Load& load);
    static bool LeaveBehindWhatIsHeld();

    static inline OfLevel<std::vector<Load>> m_Loads{};
    static inline OfLevel<bool> m_LeavesAnchors{false};
};
