#pragma once

// Phones take their own screenshots, so this edition leaves it to the system.
class Screenshot {
  public:
    static constexpr const char* SCREENSHOTS_DIRECTORY = "Screenshots";

    static void UpdateManual() {}
};
