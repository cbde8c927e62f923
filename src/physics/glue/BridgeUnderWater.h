#pragma once

#include <vector>

#include "engine/content/Fields.h"
#include "physics/glue/listeners/SingletonWorldListener.h"
#include "physics/world/WorldObjectImpl.h"

namespace Kelo::Physics::Scene {

// Slows nodes and bodies that are under water. There is no buoyancy: everything sinks, only more slowly. In
// each step, the trigger boxes of the water call Add for what is in them.
class BridgeUnderWater : public SingletonWorldListener<BridgeUnderWater> {
  public:
    FIELDS(BridgeUnderWater)
    // The share of its speed that something loses in a second: a node, a body, and a body that turns.
    float linearDrag = 0.97f;
    float bodyLinearDrag = 0.999f;
    float bodyAngularDrag = 0.999f;

    // A node in two trigger boxes is in this list twice, and is slowed twice.
    std::vector<NodePtr> overlappingNodes;
    std::vector<KeloPhysics::Rigidbody*> overlappingBodies;  // each body only once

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
