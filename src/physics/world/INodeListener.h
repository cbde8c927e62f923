#pragma once

namespace Kelo::Physics {

class NodeHandle;

class INodeListener {
  public:
    virtual void OnNodeAdded(NodeHandle& n) = 0;
    virtual void OnNodeRemoved(NodeHandle& n) = 0;  // it is still there, with its edges

  protected:
    ~INodeListener() = default;
};

}  // namespace Kelo::Physics
