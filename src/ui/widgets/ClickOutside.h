#pragma once

#include <functional>

// Detects a press outside a window, which closes the window. With a finger it has to be a tap, because a
// second finger may follow, for example to zoom.
class ClickOutside {
  public:
    // Call in every frame. `isOutside` looks at the pointer.
    bool ShouldClose(const std::function<bool()>& isOutside);

  private:
    bool m_HasBegun = false;
};
