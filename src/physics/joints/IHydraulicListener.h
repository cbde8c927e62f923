#pragma once

#include <vector>

namespace KeloPhysics {
class Edge;
class Node;
}  // namespace KeloPhysics

namespace Kelo::Physics {

// Told when joints are split, when a phase of the hydraulics begins and ends, and which parts meet again.
class IHydraulicListener {
  public:
    // At the start of a run: a part of a joint gets a node of its own, and its edges move there.
    virtual void OnNodeSplit(KeloPhysics::Node& originalNode, KeloPhysics::Node& additionalNewNode) = 0;
    virtual void OnEdgeReattached(KeloPhysics::Edge& edge, KeloPhysics::Node& oldEndpoint,
                                  KeloPhysics::Node& newEndpoint) = 0;
    // The parts of the phase have come loose, and its pistons begin to move.
    virtual void OnPhaseStart() = 0;
    // Names the nodes that were joined again during this phase.
    virtual void OnPhaseComplete(const std::vector<KeloPhysics::Node*>& mergedNodes) = 0;
    // Two parts have just been joined. Called for every such pair, before OnPhaseComplete.
    virtual void OnNodesMergedEarly(KeloPhysics::Node& a, KeloPhysics::Node& b) = 0;
    virtual void ClearAndReset() = 0;  // a new run begins

  protected:
    ~IHydraulicListener() = default;
};

}  // namespace Kelo::Physics
