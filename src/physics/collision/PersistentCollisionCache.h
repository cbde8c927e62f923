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

    // Sorts pairs by the larger shape index, then by the smaller one.
    static void SortPairs(FastList<int32_t>& pairIndices);

    // In every step, the broadphase is followed by InvalidateCaches, UpdateCachesForPairs and after the
    // solve, UpdateCachesFromCollisionInfos_Rigidbodies.

    // Ends the contacts of all pairs with one of these shapes, and lets the pairs forget everything.
    void InvalidateCaches(const std::unordered_set<int16_t>& invalidIndices);
    // Brings `caches` into the order of the new list of pairs, which has to be sorted. Pairs that are no
    // longer in the list end their contacts.
    void UpdateCachesForPairs(const FastList<int32_t>& newPairs);
    // Takes over the results of the solver and tells the listeners.
    void UpdateCachesFromCollisionInfos_Rigidbodies(const FastList<CollisionInfo>& collisionInfos,
                                                    FastList<Kelo::Physics::CollisionEvent>& collisionEvents,
                                                    float deltaTimeForVelocity);
    // Replaces the function above for contacts between nodes only, which nobody listens to.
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
