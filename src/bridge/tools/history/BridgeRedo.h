#pragma once

#include <vector>

#include "bridge/tools/history/BridgeActionPacket.h"

// The steps that were taken back, until the player makes a new one.
class BridgeRedo {
  public:
    static inline std::vector<BridgeStep> m_Stack;  // the last undone last

    static void Reset() { m_Stack.clear(); }
    static bool CanRedo();
    static void Redo();

    static void RedoCreateJoint(const BridgeActionPacket& packet);
    static void RedoDeleteJoint(const BridgeActionPacket& packet);
    static void RedoTranslateJoint(const BridgeActionPacket& packet);
    static void RedoCreateEdge(const BridgeActionPacket& packet);
    static void RedoDeleteEdge(const BridgeActionPacket& packet);
    static void RedoMakeAnchor(const BridgeActionPacket& packet);
    static void RedoTranslatePistonSlider(const BridgeActionPacket& packet);
    static void RedoTranslateSpringSlider(const BridgeActionPacket& packet);
    static void RedoSplitJoint(const BridgeActionPacket& packet);
    static void RedoUnSplitJoint(const BridgeActionPacket& packet);
};
