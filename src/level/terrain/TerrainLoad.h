#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"

class SandboxItem;
class TerrainIsland;

// Moves items up and down with the ground they stand on, while the ground is dragged or its height is changed
// in the editor. Boats move with the water beside it. An item that the ground merely touches on its way
// stays, and so does an item that was below the surface before.
class TerrainLoad {
  public:
    static void Note(const std::vector<TerrainIsland*>& grounds);  // to be called before the ground changes
    // Moves the items. An anchor stays if a bridge piece would become too long.
    static void Follow();
    static void Settle(
        // To be called after the change. Lifts items that the ground has covered by it.
        const TerrainIsland& ground);

  private:
    struct Load {
        engine::Ref<SandboxItem> item;
        engine::Ref<TerrainIsland> ground;
        engine::Vector3 place;  // before the ground changed
        float height = 0.0f;    // of the ground or water below the item at that time
        bool isBuried = false;
    };
    static float HeightBelow(const Load& load);
    static bool LeaveBehindWhatIsHeld();

    static inline OfLevel<std::vector<Load>> m_Loads{};
    static inline OfLevel<bool> m_LeavesAnchors{false};
};
