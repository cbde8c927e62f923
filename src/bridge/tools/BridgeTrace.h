#pragma once

// Fills an arc with edges.
class BridgeTrace {
  public:
    static inline bool m_IsTracing = false;

    static void UpdateManual() {}
    static void CancelFill() {}
    static void ClearTraceLine() {}
    static void TurnOffTracing() { m_IsTracing = false; }
};
