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

// The broadphase: finds the pairs of shapes whose boxes meet. The boxes are rounded to whole steps and swept
// along x; what is open at the same time is compared by y, collision group and layer. Most shapes are pieces
// of the bridge, which never meet each other.
class OneAxisSweepAndPrune {
  public:
    float collisionTolerance = 0.0f;

    // Adds the key of each pair to one of the lists: the smaller shape index in the low half, the larger in
    // the high half. The boxes cover the way that a shape goes in the step.
    void FindPotentialPairs(const Kelo::Physics::ShapeHandle* shapes, int numShapes,
                            const CollisionFilter& filter, const Kelo::Math::Bounds2& bounds,
                            FastList<int32_t>& potentialPairIndices,
                            FastList<int32_t>& potentialPairIndices_WithTriggers,
                            float velocityToDisplacement);
    // For viewers: the boxes that the last search swept within these bounds, as it rounded them. Pieces of
    // the bridge that can meet nothing around them have none.
    void GetSweptBoxes(const Kelo::Math::Bounds2& bounds, std::vector<Aabb>& boxes) const;

  private:
    struct Other {
        Aabb box;
        Layer layer;
    };

    void Sweep(const CollisionFilter& filter, FastList<int32_t>& potentialPairIndices,
               FastList<int32_t>& potentialPairIndices_WithTriggers);

    std::vector<AabbInfo> aabbs;  // by shape index
    // The left end of each box on the x axis, as numbers that sort the way the sweep takes them.
    std::vector<uint32_t> markers;
    std::vector<Other> others;        // all that is not of the bridge
    std::vector<int16_t> openShapes;  // none of the bridge either
    std::vector<int16_t> openMovers;  // of these, what isn't fixed: fixed shapes never meet each other
    std::vector<int16_t> bridgeShapes;
};

}  // namespace KeloPhysics
