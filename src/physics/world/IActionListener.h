#pragma once

namespace KeloPhysics {

class Action;

class IActionListener {
  public:
    virtual void OnActionAdded(Action& a) = 0;
    virtual void OnActionRemoved(Action& a) = 0;  // it is still there

  protected:
    ~IActionListener() = default;
};

}  // namespace KeloPhysics
