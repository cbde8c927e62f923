#pragma once

// Does nothing in this edition: players take screenshots with their system.
class Screenshot {
  public:
    static constexpr const char* SCREENSHOTS_DIRECTORY = "Screenshots";

    static void UpdateManual() {}
};
