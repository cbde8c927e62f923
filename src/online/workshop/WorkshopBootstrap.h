#pragma once

#include <functional>

// Asks the web service who is signed in, so that windows can recognise the player's own levels, scores and
// replays.
class WorkshopBootstrap {
  public:
    using OnBootstrapCompleteDelegate = std::function<void(long responseCode)>;

    static constexpr float WORKSHOP_BOOTSTRAP_TIMEOUT_SECONDS = 30.0f;

    static inline bool m_Complete = false, m_Succeeded = false, m_Failed = false;  // never reset

    // Sent at once, without waiting in TnManager's queue.
    static void DownloadAsync(OnBootstrapCompleteDelegate callback);
};
