#pragma once

enum class LeaderboardValidateResult { PASS, FAIL, CHEATED, ERROR, TIMED_OUT };

// Replays a submitted bridge, on the server. It fetches and reports nothing yet.
class LeaderboardValidate {
  public:
    static constexpr float TIMEOUT_SECONDS = 30.0f;

    static inline bool m_IsRunning = false;

    static bool IsRunning() { return m_IsRunning; }
    static void ProcessDownload() {}
    static void ProcessBuildMode() {}
    static void SendResultsAndQuit(LeaderboardValidateResult) {}
    static void SendResultsAfterSimulation(bool /*pass*/, int /*score*/) {}
};
