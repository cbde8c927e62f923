#pragma once

namespace Kelo::Physics {

class EdgeHandle;

// Called when an edge has carried more than it can bear.
class IEdgeBreakListener {
  public:
    // Returns whether the world may remove the edge, which it does only if all listeners agree. False keeps
    // the edge, for example because the listener has turned it into a piece of debris.
    virtual bool OnEdgeBroken(EdgeHandle& e) = 0;

  protected:
    ~IEdgeBreakListener() = default;
};

}  // namespace Kelo::Physics
