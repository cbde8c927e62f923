#pragma once

namespace Kelo::Physics {

class EdgeHandle;
class NodeHandle;

class IEdgeListener {
  public:
    virtual void OnEdgeAdded(EdgeHandle& e) = 0;
    virtual void OnEdgeRemoved(EdgeHandle& e) = 0;  // it is still there
    // An edge that stays in the world gets another end: told with the old node before, with the new one
    // after.
    virtual void OnEdgeDetachedFromNode(EdgeHandle& e, NodeHandle& oldNode) = 0;
    virtual void OnEdgeAttachedToNode(EdgeHandle& e, NodeHandle& newNode) = 0;

  protected:
    ~IEdgeListener() = default;
};

}  // namespace Kelo::Physics
