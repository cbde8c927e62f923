#pragma once

#include <span>

namespace KeloPhysics {

class OneAxisSweepAndPrune;
struct CollisionInfo;

// For viewers: gets to see what a step has worked out so far, and may not change it.
class IStepListener {
  public:
    virtual void AfterBroadphase(const OneAxisSweepAndPrune& broadphase) = 0;
    virtual void AfterSolve(std::span<const CollisionInfo> contacts) = 0;  // before anything breaks

  protected:
    ~IStepListener() = default;
};

}  // namespace KeloPhysics
