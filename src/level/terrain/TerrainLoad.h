#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"

class SandboxItem;
class TerrainIsland;

// While the editor raises, lowers or moves terrain, TerrainLoad moves the vehicles, flags, checkpoints and
// anchors that stand on it up and down. Boats follow the water beside it. Objects that were already below the
// surface stay, and so do those that the ground only reaches on its way.
class TerrainLoad {
  public:
    static void Note(const std::vector<TerrainIsland*>& grounds);  // to be called before a change
    // To be called after each change. An anchor stays behind if the bridge holds it back.
    static void Follow();
    // To be called when the player has finished. Lifts objects that the ground now covers.
    static void Settle(const TerrainIsland& ground);

  private:
    struct Load {
        engine::Ref<SandboxItem> item;
        engine::Ref<TerrainIsland> ground;
        engine::Vector3 place;  // the item's position before the change
        float height = 0.0f;    // height of the ground or water below it before the change
        bool isBuried = false;  // was already below the surface
    };
    static float HeightBelow(const Load& load);
    static bool LeaveBehindWhatIsHeld();

    static inline OfLevel<std::vector<Load>> m_Loads{};
    static inline OfLevel<bool> m_LeavesAnchors{false};
};
