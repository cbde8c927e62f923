#pragma once

// A console that is attached to the game says here when it takes the keyboard. The shipped game has none.
class DeveloperConsole {
  public:
    static inline bool m_IsOpen = false;

    static bool IsOpen() { return m_IsOpen; }
};
