#pragma once

#include <functional>

// Finds out who has signed in, so that windows know the player's own levels, scores and replays.
class WorkshopBootstrap {
  public:
    using OnBootstrapCompleteDelegate = std::function<void(long responseCode)>;

    static constexpr float WORKSHOP_BOOTSTRAP_TIMEOUT_SECONDS = 30.0f;

    static inline bool m_Complete = false, m_Succeeded = false, m_Failed = false;  // none is ever taken back

    static void DownloadAsync(OnBootstrapCompleteDelegate callback);  // past the queue of commands
};
