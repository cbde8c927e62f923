#pragma once

#include <memory>

#include "foundation/Lives.h"
#include "records/bridge/BridgeSaveData.h"

struct BridgeHistory;  // the undo and redo steps of the build mode

// The bridge in the editor's undo history. Pieces that don't fit into the level at the moment, because they
// would be too long or have lost their anchor, are left out of the level but not forgotten.
class SandboxUndoBridge {
  public:
    struct State {
        BridgeSaveData bridge;
        std::shared_ptr<const BridgeHistory> history;
        bool isMixed = false;  // contains pieces that were built after the step, and may overlap older ones
    };
    // The bridge before and after one step.
    struct Change {
        State before, after;
    };

    static void NoteBuilding();  // takes over what the player has built in the build mode
    static void NoteLoss();      // takes note of which pieces are in the level now
    // Whether the level has lost pieces since NoteBuilding, NoteLoss or FinishEdit was called last.
    static bool HasShedPieces();
    static std::unique_ptr<Change> FinishEdit();  // null if the edit has not changed the bridge
    // Pieces that were built after the step stay, and are added to the bridges of the step.
    static void Undo(Change& change) { Pass(change.after, change.before); }
    static void Redo(Change& change) { Pass(change.before, change.after); }
    static void Rebuild();  // puts the bridge into the level, whose anchors must be in place

  private:
    static void Pass(State& from, State& to);

    static inline OfLevel<State> m_Whole{};
    // The pieces of m_Whole that were in the level when they were last noted.
    static inline OfLevel<BridgeSaveData> m_Standing{};
};
