#pragma once

namespace KeloPhysics {

// Told how the world's time goes on.
class IWorldListener {
  public:
    virtual void BeforeStep() = 0;
    virtual void AfterWorldCleared() = 0;
    virtual void AfterWorldFrameUpdate() = 0;  // once for each picture
    virtual void AfterWorldFixedUpdate() = 0;

  protected:
    ~IWorldListener() = default;
};

}  // namespace KeloPhysics
