#pragma once

#include <vector>

#include "bridge/tools/history/BridgeUndo.h"
#include "foundation/ScopedState.h"

// The steps that the player has undone and can redo. A new step clears them.
class BridgeRedo {
  public:
    static inline LevelScoped<std::vector<BridgeUndoStep>> m_Stack{};  // the last undone step comes last

    static void Reset() { m_Stack.clear(); }
    static bool CanRedo();
    static bool Redo();  // false if no step was left that is still possible

    static void RedoTranslateJoint(const BridgeActionPacket& packet);
    static void RedoMakeAnchor(const BridgeActionPacket& packet);
    static void RedoTranslatePistonSlider(const BridgeActionPacket& packet);
    static void RedoTranslateSpringSlider(const BridgeActionPacket& packet);

    // To redo a change is the same as to undo the opposite change.
    static constexpr auto RedoCreateJoint = BridgeUndo::UndoDeleteJoint;
    static constexpr auto RedoDeleteJoint = BridgeUndo::UndoCreateJoint;
    static constexpr auto RedoCreateEdge = BridgeUndo::UndoDeleteEdge;
    static constexpr auto RedoDeleteEdge = BridgeUndo::UndoCreateEdge;
    static constexpr auto RedoSplitJoint = BridgeUndo::UndoUnSplitJoint;
    static constexpr auto RedoUnSplitJoint = BridgeUndo::UndoSplitJoint;
};
