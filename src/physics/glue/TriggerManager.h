#pragma once

#include <vector>

#include "foundation/Singleton.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class World;
}

namespace Kelo::Physics::Gameplay {

struct Trigger;

// Breaks the edges that reach into a trigger. Exact tests take long, so each step only looks at some edges,
// from a copy of the world's list that is made whenever the last one is done.
class TriggerManager : public Common::Base2::Singleton<TriggerManager> {
  public:
    std::vector<Trigger*> triggers;  // in the order in which they were enabled
    int edgesPerUpdate = 100;
    bool areNewEdgesBroken = false;  // whether that happened to a piece of the bridge in this step
    std::vector<EdgePtr> edges;      // the copy
    int nextIdx = -1;                // below 0, the next step makes a new copy

    void UpdateOverlapChecks(KeloPhysics::World& world);
    void Clear();

  private:
    bool IsInTrigger(EdgeHandle& edge) const;
};

}  // namespace Kelo::Physics::Gameplay
