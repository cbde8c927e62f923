#pragma once

#include <vector>

#include "foundation/Singleton.h"
#include "physics/world/WorldObjectImpl.h"

namespace KeloPhysics {
class World;
}

namespace Kelo::Physics::Gameplay {

struct Trigger;

// Looks for edges in the gameplay triggers and breaks them. Exact tests are dear, so it works through a copy
// of the world's list, some edges in each step.
class TriggerManager : public Common::Base2::Singleton<TriggerManager> {
  public:
    std::vector<Trigger*> triggers;  // in the order in which they were enabled
    int edgesPerUpdate = 100;
    bool areNewEdgesBroken = false;  // a trigger hit a piece of the bridge in this step
    std::vector<EdgePtr> edges;
    int nextIdx = -1;  // below 0: a new copy is due

    void UpdateOverlapChecks(KeloPhysics::World& world);
    void Clear();

  private:
    bool IsInTrigger(EdgeHandle& edge) const;
};

}  // namespace Kelo::Physics::Gameplay
