#pragma once

#include <vector>

#include "physics/glue/listeners/SingletonWorldListener.h"

namespace KeloPhysics {
class Rigidbody;
}

namespace Kelo::Physics::Scene {

// Hides vehicles that have sunk below the bed of the water, and lets them pass through everything. A trigger
// box above the bed reports in each step which bodies are still up there.
class RigidbodiesVisibleAboveWaterBed : public SingletonWorldListener<RigidbodiesVisibleAboveWaterBed> {
  public:
    // A body is in this list once for each of its shapes.
    std::vector<const KeloPhysics::Rigidbody*> overlappingBodies;

    static void Add(KeloPhysics::Rigidbody& body) { instance().overlappingBodies.push_back(&body); }
    static void Clear() { instance().overlappingBodies.clear(); }
    void UpdateFixed_Manual();

    void BeforeStep() override { Clear(); }
    void AfterWorldCleared() override { Clear(); }
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override { UpdateFixed_Manual(); }
};

}  // namespace Kelo::Physics::Scene
