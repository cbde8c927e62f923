#pragma once

#include <cstdint>
#include <vector>

#include "foundation/FastList.h"
#include "physics/math/Aabb.h"
#include "physics/math/AabbInfo.h"
#include "physics/math/Bounds2.h"

namespace Kelo::Physics {
struct ShapeHandle;
}

namespace KeloPhysics {

class CollisionFilter;

// The broadphase: finds the pairs of shapes whose bounding boxes meet, so that only these have to be looked
// at closely. It goes through the boxes from left to right, and compares each with those that have begun
// before it and not ended yet. Their heights, collision groups and layers have to fit, too. Most shapes are
// pieces of the bridge, which never touch each other, so they are only compared with the rest.
class OneAxisSweepAndPrune {
  public:
    float collisionTolerance = 0.0f;

    // Adds the key of each pair to one of the two lists: the smaller shape index in the low half, the larger
    // one in the high half. Boxes cover the path of their shapes in the step: `velocityToDisplacement` is the
    // number of integrations in a step, which ShapeHandle::fastLinearVel has to be multiplied by.
    void FindPotentialPairs(const Kelo::Physics::ShapeHandle* shapes, int numShapes,
                            const CollisionFilter& filter, const Kelo::Math::Bounds2& bounds,
                            FastList<int32_t>& potentialPairIndices,
                            FastList<int32_t>& potentialPairIndices_WithTriggers,
                            float velocityToDisplacement);
    // For viewers: the rounded boxes of the last search. `bounds` has to be that of the search. Pieces of the
    // bridge that have nothing around them are left out.
    void GetSweptBoxes(const Kelo::Math::Bounds2& bounds, std::vector<Aabb>& boxes) const;

  private:
    struct NonBridgeShape {
        Aabb box;
        Layer layer;
    };

    void Sweep(const CollisionFilter& filter, FastList<int32_t>& potentialPairIndices,
               FastList<int32_t>& potentialPairIndices_WithTriggers);

    std::vector<AabbInfo> aabbs;  // by shape index
    // Where each box begins on the x axis, and which one it is, in a single number that can be sorted.
    std::vector<uint32_t> markers;
    std::vector<NonBridgeShape> nonBridgeShapes;

    // While going from left to right: boxes that have begun and may not have ended yet.
    std::vector<int16_t> activeShapes;  // not of the bridge
    // Those of activeShapes that can move, because fixed shapes never touch each other.
    std::vector<int16_t> activeDynamicShapes;
    std::vector<int16_t> bridgeShapes;  // all of the bridge so far, in the order in which they began
};

}  // namespace KeloPhysics
