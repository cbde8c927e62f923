#pragma once

namespace KeloPhysics {

// Has its turn before and after each step of the world, for each picture, and between two runs.
class IWorldListener {
  public:
    virtual void BeforeStep() = 0;
    virtual void AfterWorldCleared() = 0;
    virtual void AfterWorldFrameUpdate() = 0;  // for each picture
    virtual void AfterWorldFixedUpdate() = 0;  // after each step

  protected:
    ~IWorldListener() = default;
};

}  // namespace KeloPhysics
