#pragma once

// Replays a submitted bridge, on the server.
class LeaderboardValidate {
  public:
    static bool IsRunning() { return false; }
};
