#pragma once

class Command;

// The client of the web service. It doesn't connect yet, so there is no instance.
class TnManager {
  public:
    static inline TnManager* m_Instance = nullptr;
    static inline bool m_ForceOffline = false;

    bool IsAuthenticated() const { return false; }
    void EnqueueCommand(Command&&) {}
};
