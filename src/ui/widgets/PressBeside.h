#pragma once

#include <functional>

// Detects a press beside a window, which closes the window. With a finger it has to be a tap, because a
// second finger may follow, for example to zoom.
class PressBeside {
  public:
    // Call in every frame. `isBeside` tells whether the pointer is beside the window.
    bool Closes(const std::function<bool()>& isBeside);

  private:
    bool m_HasBegun = false;
};
