#pragma once

namespace KeloPhysics {

// Called by the world before and after each step, once for each frame that is drawn, and between two runs.
class IWorldListener {
  public:
    virtual void BeforeStep() = 0;
    virtual void AfterWorldCleared() = 0;
    virtual void AfterWorldFrameUpdate() = 0;  // in each drawn frame, which may have several steps or none
    virtual void AfterWorldFixedUpdate() = 0;  // after each step

  protected:
    ~IWorldListener() = default;
};

}  // namespace KeloPhysics
