#pragma once

namespace Kelo::Physics {

class NodeHandle;

// Told of nodes that join and leave the world.
class INodeListener {
  public:
    virtual void OnNodeAdded(NodeHandle& n) = 0;
    virtual void OnNodeRemoved(NodeHandle& n) = 0;  // called before it leaves, while it still has its edges

  protected:
    ~INodeListener() = default;
};

}  // namespace Kelo::Physics
