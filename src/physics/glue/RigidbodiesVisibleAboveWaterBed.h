#pragma once

#include <vector>

#include "physics/glue/listeners/SingleWorldListener.h"

namespace KeloPhysics {
class Rigidbody;
}

namespace Kelo::Physics::Scene {

// A vehicle that sank below the bed of the water is neither seen nor touched any more. The trigger box above
// the bed says in each step what is still up there.
class RigidbodiesVisibleAboveWaterBed : public SingleWorldListener<RigidbodiesVisibleAboveWaterBed> {
  public:
    std::vector<const KeloPhysics::Rigidbody*> overlappingBodies;  // once for each shape

    static void Add(KeloPhysics::Rigidbody& body) { instance().overlappingBodies.push_back(&body); }
    static void Clear() { instance().overlappingBodies.clear(); }
    void UpdateFixed_Manual();

    void BeforeStep() override { Clear(); }
    void AfterWorldCleared() override { Clear(); }
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override { UpdateFixed_Manual(); }
};

}  // namespace Kelo::Physics::Scene
