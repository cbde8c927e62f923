#pragma once

#include "foundation/FastList.h"

namespace Kelo::Physics {
class FastAabbTrigger;
struct ShapeHandle;
}  // namespace Kelo::Physics

namespace KeloPhysics {

struct WorldCollisionInput;

// Calls the callbacks of trigger boxes for what is in them, from the pairs that the broadphase has found.
class FastTriggerManager {
  public:
    static void DetectOverlaps(const WorldCollisionInput& input, const FastList<int32_t>& triggerAabbPairs);
    static void HandleOverlap(Kelo::Physics::FastAabbTrigger& trigger,
                              const Kelo::Physics::ShapeHandle& other);
};

}  // namespace KeloPhysics
