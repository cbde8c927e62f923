#pragma once

#include <vector>

#include "bridge/tools/history/BridgeUndo.h"
#include "foundation/Lives.h"

// The steps that were taken back, until the player makes a new one.
class BridgeRedo {
  public:
    static inline OfLevel<std::vector<BridgeStep>> m_Stack{};  // the last undone last

    static void Reset() { m_Stack.clear(); }
    static bool CanRedo();
    static void Redo();

    static void RedoTranslateJoint(const BridgeActionPacket& packet);
    static void RedoMakeAnchor(const BridgeActionPacket& packet);
    static void RedoTranslatePistonSlider(const BridgeActionPacket& packet);
    static void RedoTranslateSpringSlider(const BridgeActionPacket& packet);

    // Doing one of these again is undoing its opposite.
    static constexpr auto RedoCreateJoint = BridgeUndo::UndoDeleteJoint;
    static constexpr auto RedoDeleteJoint = BridgeUndo::UndoCreateJoint;
    static constexpr auto RedoCreateEdge = BridgeUndo::UndoDeleteEdge;
    static constexpr auto RedoDeleteEdge = BridgeUndo::UndoCreateEdge;
    static constexpr auto RedoSplitJoint = BridgeUndo::UndoUnSplitJoint;
    static constexpr auto RedoUnSplitJoint = BridgeUndo::UndoSplitJoint;
};
