#pragma once

namespace Kelo::Physics {

class EdgeHandle;
class NodeHandle;

// Told of edges that join and leave the world, or move to another node.
class IEdgeListener {
  public:
    virtual void OnEdgeAdded(EdgeHandle& e) = 0;
    virtual void OnEdgeRemoved(EdgeHandle& e) = 0;  // called before it leaves
    // A broken edge may stay in the world as a piece of debris, with another second node. "Detached" is
    // called before that change, "Attached" after it.
    virtual void OnEdgeDetachedFromNode(EdgeHandle& e, NodeHandle& oldNode) = 0;
    virtual void OnEdgeAttachedToNode(EdgeHandle& e, NodeHandle& newNode) = 0;

  protected:
    ~IEdgeListener() = default;
};

}  // namespace Kelo::Physics
