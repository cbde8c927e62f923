#pragma once

// Replays a submitted bridge, on the server.
class LeaderboardValidate {
  public:
    static inline bool m_IsRunning = false;
    static bool IsRunning() { return m_IsRunning; }
};
