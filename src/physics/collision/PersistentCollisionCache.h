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

// Carries the contact memory of each pair of shapes from step to step, for as long as the broadphase reports
// the pair, and tells the bodies' listeners when a contact begins, lasts and ends.
class PersistentCollisionCache {
  public:
    // One for each pair of the current list, in its order.
    FastList<Kelo::Physics::CollisionCache> caches;

    // By the larger shape index, then by the smaller.
    static void SortPairs(FastList<int32_t>& pairIndices);

    // These three come in this order, once the broadphase has run: pairs of shapes that were removed or moved
    // forget everything; the memory moves onto the new, sorted pairs; the solver's results come back.
    void InvalidateCaches(const std::unordered_set<int16_t>& invalidIndices);
    void UpdateCachesForPairs(const FastList<int32_t>& newPairs);
    void UpdateCachesFromCollisionInfos_Rigidbodies(const FastList<CollisionInfo>& collisionInfos,
                                                    FastList<Kelo::Physics::CollisionEvent>& collisionEvents,
                                                    float deltaTimeForVelocity);
    // For contacts of nodes alone, which keep their whole memory in the record and have no listeners.
    void UpdateCachesFromCollisionInfos_Particles(const FastList<CollisionInfo>& collisionInfos);
    void Clear();

    // Ends the contact of a pair, whose first shape has the smaller index.
    static void Clear_AndTriggerExitCallbacks(Kelo::Physics::CollisionCache& cache,
                                              Common::Math::Vec2Short bpPair);

  private:
    FastList<Kelo::Physics::CollisionCache> cachesSecondBuffer;
    FastList<int32_t> broadphasePairsCopy;  // what `caches` belongs to
};

}  // namespace KeloPhysics
