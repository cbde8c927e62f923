#pragma once

// Tells the game whether a console has taken the keyboard. The shipped game has no console; an edition with
// one answers here.
class DeveloperConsole {
  public:
    static bool IsOpen() { return false; }
};
