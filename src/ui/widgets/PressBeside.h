#pragma once

#include <functional>

// A press beside a window closes it. One of a finger has to be a tap, for another finger may join it.
class PressBeside {
  public:
    bool Closes(const std::function<bool()>& isBeside);

  private:
    bool m_HasBegun = false;
};
