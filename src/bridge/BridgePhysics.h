#pragma once

#include "engine/scene/Ref.h"

class BridgeEdge;
class BridgeJoint;
namespace engine {
class SceneObject;
}
namespace KeloPhysics {
class Edge;
}

// Creates the physics nodes and edges of the bridge when a run starts, and steps the physics world.
class BridgePhysics {
  public:
    // Players see weights in Wu (weight units), the physics engine uses kilograms.
    static constexpr float WuToKg = 4.0f;
    static constexpr float KgToWu = 0.25f;

    static inline engine::Ref<engine::SceneObject> m_BridgePhysicsContainer;

    static void Reset();
    static void StartSimulation();
    static void FixedUpdateManual();
    static engine::SceneObject& GetBridgePhysicsContainerTransform();
    static void AddNode(BridgeJoint& bridgeJoint);
    static void AddEdge(BridgeEdge& bridgeEdge);
    static void AddHydraulics(BridgeEdge& bridgeEdge, KeloPhysics::Edge& edge);
    static void AddRope(BridgeEdge& bridgeEdge, KeloPhysics::Edge& edge);
};
