#pragma once

#include <vector>

#include "bridge/tools/BridgeActions.h"

// The steps that the player can take back, and those that were taken back.
class BridgeUndo {
  public:
    static inline std::vector<std::vector<BridgeActionPacket>> m_Steps;
    static void Reset() { m_Steps.clear(); }
    static bool CanUndo() { return !m_Steps.empty(); }
};

class BridgeRedo {
  public:
    static inline std::vector<std::vector<BridgeActionPacket>> m_Steps;
    static void Reset() { m_Steps.clear(); }
    static bool CanRedo() { return !m_Steps.empty(); }
};
