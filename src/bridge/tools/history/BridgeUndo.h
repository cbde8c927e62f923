#pragma once

#include <vector>

#include "bridge/tools/history/BridgeActionPacket.h"
#include "foundation/ScopedState.h"

// The steps that the player can undo. Deleted joints and edges are only hidden, and undo shows them again. If
// a run has replaced the bridge since then, undo creates them from the step's records.
class BridgeUndo {
  public:
    static inline LevelScoped<std::vector<BridgeUndoStep>> m_Stack{};  // the newest last

    static void Reset() { m_Stack.clear(); }
    static bool CanUndo();
    static bool Undo();  // false if no step was left that is still possible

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
