#pragma once

// Runs the viewers' bridges one after another. It never starts yet.
class KeloTwitchAutoPlay {
  public:
    static inline bool m_Running = false;
    static inline bool m_SimStartedAutomatically = false;

    static void MaybeLoadForSimulation();  // and notes which bridge is about to run
    static void EnterSimulation() {}
    static void StartStuckRetryCountdown() {}
    static void Stop() { m_Running = false; }
    static void TurnOff() { Stop(); }
};
