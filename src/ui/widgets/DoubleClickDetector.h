#pragma once

#include <optional>

class DoubleClickDetector {
  public:
    [[nodiscard]] bool DetectDoubleClick();  // call on each click; true if it is the second of a double click
    void Reset() { m_TimeOfLastClick.reset(); }

  private:
    std::optional<float> m_TimeOfLastClick;
};
