#pragma once

#include <vector>

#include "engine/math/Vector3.h"
#include "engine/scene/Ref.h"
#include "foundation/Lives.h"

class SandboxItem;
class TerrainIsland;

// While the editor raises, lowers or moves terrain, TerrainLoad moves the vehicles, flags, checkpoints and
// anchors that stand on it up and down. Everything else stays, also if the ground covers it, and also if the
// ground has risen just to its height: that brings nothing along on the way down.
class TerrainLoad {
  public:
    // To be called before a change. While a button is held, all its changes count as one.
    static void Note(const std::vector<TerrainIsland*>& grounds);
    // To be called after each change. An anchor stays behind if the bridge holds it back.
    static void Follow();
    static bool Carries(const SandboxItem* item);  // up and down, since the last change

  private:
    // An item beside or on a piece of ground. Whether it stands there is decided anew only after one of them
    // has been put elsewhere.
    struct Load {
        engine::Ref<SandboxItem> item;
        engine::Ref<TerrainIsland> ground;
        bool stands = false;
        float height = 0.0f;          // of the ground before the last change
        engine::Vector3 before, now;  // the item's places before and after the last change
        float groundX = 0.0f;
    };
    static void NoteItem(TerrainIsland& ground, SandboxItem& item);
    static bool IsCarried(const Load& load);
    static bool LeaveBehindWhatIsHeld();

    static inline OfLevel<std::vector<engine::Ref<TerrainIsland>>> m_Grounds{};
    static inline OfLevel<std::vector<Load>> m_Loads{};
};
