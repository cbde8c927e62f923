#pragma once

// Tells the game whether a console has taken the keyboard. The shipped game has no console; one that is
// attached to it sets `m_IsOpen`.
class DeveloperConsole {
  public:
    static inline bool m_IsOpen = false;

    static bool IsOpen() { return m_IsOpen; }
};
