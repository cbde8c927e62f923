#pragma once

#include <vector>

#include "foundation/Singleton.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class World;
}

namespace Kelo::Physics::Gameplay {

struct Trigger;

// Breaks the edges that reach into a trigger. Exact tests take long, so each step only tests some edges of a
// copy of the world's list. When all edges of the copy are done, a new copy is made.
class TriggerManager : public Common::Base2::Singleton<TriggerManager> {
  public:
    std::vector<Trigger*> triggers;  // in the order in which they were enabled
    int edgesPerUpdate = 100;
    bool areNewEdgesBroken = false;  // whether triggers broke a piece of the player's bridge in this step
    std::vector<EdgePtr> edges;      // the copy
    int nextIdx = -1;                // below 0, the next step makes a new copy

    void UpdateOverlapChecks(KeloPhysics::World& world);
    void Clear();

  private:
    bool IsInTrigger(EdgeHandle& edge) const;
};

}  // namespace Kelo::Physics::Gameplay
