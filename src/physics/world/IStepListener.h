#pragma once

#include <span>

namespace KeloPhysics {

class OneAxisSweepAndPrune;
struct CollisionInfo;

// Looks into a step while it runs, and changes nothing of its course.
class IStepListener {
  public:
    virtual void AfterBroadphase(const OneAxisSweepAndPrune& broadphase) = 0;
    virtual void AfterSolve(std::span<const CollisionInfo> contacts) = 0;  // before anything breaks

  protected:
    ~IStepListener() = default;
};

}  // namespace KeloPhysics
