#pragma once

#include <vector>

#include "engine/content/Fields.h"
#include "physics/glue/listeners/SingleWorldListener.h"
#include "physics/world/WorldObjectImpl.h"

namespace Kelo::Physics::Scene {

// Slows what is in the water. The trigger boxes of the water say in each step what that is.
class BridgeUnderWater : public SingleWorldListener<BridgeUnderWater> {
  public:
    FIELDS(BridgeUnderWater)
    // The share of its speed that each loses in a second.
    float linearDrag = 0.97f;
    float bodyLinearDrag = 0.999f;
    float bodyAngularDrag = 0.999f;

    std::vector<NodePtr> overlappingNodes;  // once for each report: two waters slow a node twice
    std::vector<KeloPhysics::Rigidbody*> overlappingBodies;  // each once

    static void Add(NodeHandle& n);
    static void Add(KeloPhysics::Rigidbody& body);
    static void Clear();
    void UpdateFixed_Manual();

    void BeforeStep() override { Clear(); }
    void AfterWorldCleared() override { Clear(); }
    void AfterWorldFrameUpdate() override {}
    void AfterWorldFixedUpdate() override { UpdateFixed_Manual(); }
};

}  // namespace Kelo::Physics::Scene
