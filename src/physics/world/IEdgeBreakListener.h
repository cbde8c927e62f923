#pragma once

namespace Kelo::Physics {

class EdgeHandle;

// Asked when an edge carried more than it can bear. All listeners are asked, and the edge goes only when all
// of them agree.
class IEdgeBreakListener {
  public:
    virtual bool OnEdgeBroken(EdgeHandle& e) = 0;

  protected:
    ~IEdgeBreakListener() = default;
};

}  // namespace Kelo::Physics
