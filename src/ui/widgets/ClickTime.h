#pragma once

#include <optional>

// When something was last clicked, in real time.
class ClickTime {
  public:
    [[nodiscard]] bool TakeClick();  // true when it makes a double click with the one before
    void Forget() { m_Seconds.reset(); }

  private:
    std::optional<float> m_Seconds;
};
