/*
 * Declares the static registry that links physics ropes to their drawn counterparts; all state is
 * shared by the whole program, so DestroyAll must empty it between runs.
 */
#pragma once

#include <memory>
#include <vector>

#include "bridge/edges/BridgeRope.h"

class BridgeEdge;
namespace KeloPhysics {
class Rope;
}

// Draws all ropes of a run as chains of links. BridgeActionListener adds and removes them.
class BridgeRopes {
  public:
    // Held by pointer, so a BridgeRope keeps its address while the list grows.
    static inline std::vector<std::unique_ptr<BridgeRope>> m_BridgeRopes;

    static void Add(KeloPhysics::Rope& rope);
    static void Remove(const KeloPhysics::Rope& rope);
    // Searches the list by address and returns null if the rope is not drawn.
    static BridgeRope* FindBridgeRopeWithPhysicsRope(const KeloPhysics::Rope& rope);
    static void UpdateManual();
    static void FixedUpdateManual();
    static void DestroyAll();
    static void SetStressColorForEdge(const BridgeEdge& edge, float stressNormalized);
    static void DisableRopeForEdge(const BridgeEdge& edge);
    static engine::SceneObject& GetRopesContainerTransform();

  private:
    static inline engine::Ref<engine::SceneObject> m_RopesContainer;
};
