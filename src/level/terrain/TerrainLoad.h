#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"

class SandboxItem;
class TerrainIsland;

// What stands on the ground that the level editor changes: it goes up and down with it, as boats do with the
// water beside it. What the ground only meets on its way stays, and so does what was buried before.
class TerrainLoad {
  public:
    static void Note(const std::vector<TerrainIsland*>& grounds);  // before they change
    // As far as the bridge allows: where a piece of it would tear, its anchor stays.
    static void Follow();
    static void Settle(
        const TerrainIsland& ground);  // it has arrived, and takes up what it has newly covered

  private:
    struct Load {
        engine::Ref<SandboxItem> item;
        engine::Ref<TerrainIsland> ground;
        engine::Vector3 place;  // before all that
        float height = 0.0f;    // of what bore it there
        bool isBuried = false;
    };
    static float HeightBelow(const Load& load);
    static bool LeaveBehindWhatIsHeld();

    static inline OfLevel<std::vector<Load>> m_Loads{};
    static inline OfLevel<bool> m_LeavesAnchors{false};
};
