#pragma once

// Drawing a new edge from joint to joint.
class BridgeJointPlacement {
  public:
    static inline int m_CancelCount = 0;

    static void CancelSelection() { m_CancelCount++; }
};
