#pragma once

#include <vector>

namespace KeloPhysics {
class Edge;
class Node;
}  // namespace KeloPhysics

namespace Kelo::Physics {

// Told how joints are split for hydraulics, and how the phases go.
class IHydraulicListener {
  public:
    // Before a run: a part of a joint gets a node of its own, and edges move over to it.
    virtual void OnNodeSplit(KeloPhysics::Node& originalNode, KeloPhysics::Node& additionalNewNode) = 0;
    virtual void OnEdgeReattached(KeloPhysics::Edge& edge, KeloPhysics::Node& oldEndpoint,
                                  KeloPhysics::Node& newEndpoint) = 0;
    // The parts are loose, and the pistons begin to move.
    virtual void OnPhaseStart() = 0;
    // With the nodes that met again during this phase.
    virtual void OnPhaseComplete(const std::vector<KeloPhysics::Node*>& mergedNodes) = 0;
    virtual void OnNodesMergedEarly(KeloPhysics::Node& a, KeloPhysics::Node& b) = 0;
    virtual void ClearAndReset() = 0;  // a new run begins

  protected:
    ~IHydraulicListener() = default;
};

}  // namespace Kelo::Physics
