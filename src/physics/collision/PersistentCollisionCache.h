#pragma once

#include <unordered_set>

#include "foundation/FastList.h"
#include "foundation/Vec2Short.h"
#include "physics/collision/CollisionCache.h"

namespace Kelo::Physics {
struct CollisionEvent;
}

namespace KeloPhysics {

struct CollisionInfo;

// Remembers the contacts of each pair of shapes from step to step, for as long as the broadphase finds the
// pair. It also tells the bodies' listeners when a contact begins, lasts and ends.
class PersistentCollisionCache {
  public:
    // What each pair remembers, in the order of the current list of pairs.
    FastList<Kelo::Physics::CollisionCache> caches;

    // By the larger shape index, then by the smaller one.
    static void SortPairs(FastList<int32_t>& pairIndices);

    // To be called in this order in every step, after the broadphase. First, pairs with one of these shapes
    // forget everything.
    void InvalidateCaches(const std::unordered_set<int16_t>& invalidIndices);
    // Then the memory is sorted to the new list of pairs. Those that are gone end their contacts.
    void UpdateCachesForPairs(const FastList<int32_t>& newPairs);
    // And after the solve, it takes over the results and tells the listeners.
    void UpdateCachesFromCollisionInfos_Rigidbodies(const FastList<CollisionInfo>& collisionInfos,
                                                    FastList<Kelo::Physics::CollisionEvent>& collisionEvents,
                                                    float deltaTimeForVelocity);
    // Instead of the last one, for contacts between nodes only, which nobody listens to.
    void UpdateCachesFromCollisionInfos_Particles(const FastList<CollisionInfo>& collisionInfos);
    void Clear();

    // Ends the contacts of a pair. Its first shape has to be the one with the smaller index.
    static void Clear_AndTriggerExitCallbacks(Kelo::Physics::CollisionCache& cache,
                                              Common::Math::Vec2Short bpPair);

  private:
    FastList<Kelo::Physics::CollisionCache> cachesSecondBuffer;
    FastList<int32_t> broadphasePairsCopy;  // the pairs to which `caches` belongs
};

}  // namespace KeloPhysics
