#pragma once

namespace KeloPhysics {

class Action;

// Told of actions that join and leave the world.
class IActionListener {
  public:
    virtual void OnActionAdded(Action& a) = 0;
    virtual void OnActionRemoved(Action& a) = 0;  // called before it leaves

  protected:
    ~IActionListener() = default;
};

}  // namespace KeloPhysics
