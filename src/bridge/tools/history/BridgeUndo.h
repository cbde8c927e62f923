#pragma once

#include <vector>

#include "bridge/tools/history/BridgeActionPacket.h"
#include "foundation/Lives.h"

// The steps that the player can take back. What a step deleted is only hidden and is shown again; after a
// run it is gone, and is made anew from the step's records.
class BridgeUndo {
  public:
    static inline OfLevel<std::vector<BridgeStep>> m_Stack{};  // the newest last

    static void Reset() { m_Stack.clear(); }
    static bool CanUndo();
    static void Undo();

    static void UndoCreateJoint(const BridgeActionPacket& packet);
    static void UndoDeleteJoint(const BridgeActionPacket& packet);
    static void UndoTranslateJoint(const BridgeActionPacket& packet);
    static void UndoCreateEdge(const BridgeActionPacket& packet);
    static void UndoDeleteEdge(const BridgeActionPacket& packet);
    static void UndoMakeAnchor(const BridgeActionPacket& packet);
    static void UndoTranslatePistonSlider(const BridgeActionPacket& packet);
    static void UndoTranslateSpringSlider(const BridgeActionPacket& packet);
    static void UndoSplitJoint(const BridgeActionPacket& packet);
    static void UndoUnSplitJoint(const BridgeActionPacket& packet);
};
