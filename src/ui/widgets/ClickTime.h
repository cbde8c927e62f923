#pragma once

#include <optional>

// Remembers the time of the last click, to detect double clicks.
class ClickTime {
  public:
    [[nodiscard]] bool TakeClick();  // call on each click; true if it is the second of a double click
    void Forget() { m_Seconds.reset(); }

  private:
    std::optional<float> m_Seconds;
};
